/*
 * Times refreshing, opening, scrolling and resizing, each in windows of its own that are shown and
 * given a turn of the event loop before they are measured or as part of it. The sample page's
 * number of jobs is a static that longLists sets and that stays set, so scrolling and resizing
 * depend on running after it.
 */
#include "support/figure.h"
#include "support/measure_screens.h"
#include "support/sample_page.h"
#include "ui/kit/window.h"

#include <QApplication>

// 290 tiles of 7 elements that are the same again at each refresh.
class ManyElements : public View {
public:
    // Points to the view made last, and is good only while the window that holds it lives.
    static inline ManyElements* one = nullptr;
    static inline int built = 0;
    ManyElements() { one = this; }

private:
    Element build() override {
        ++built;
        Elements tiles;
        // A tile is a press, a row, an icon, a column, a text and two captions: 290 times 7 makes
        // 2030 elements.
        for (int i = 0; i < 290; ++i)
            tiles.push_back(
                press(row({icon("smartphone"),
                           column({text(QString("J-2026-%1").arg(i)), caption("Mette Holm · Cracked screen")})
                               .grow(),
                           caption("4 min ago")}))
                    .onTap([] {}));
        return scroll(column(tiles));
    }
};

static void refreshes() {
    Window window(view<ManyElements>());
    window.resize(1440, 900);
    window.show();
    turn();
    const int before = ManyElements::built;
    figure("refresh_2000_elements_ms",
           milliseconds(30,
                        [] {
                            ManyElements::one->refresh();
                            turn();
                            return 0;
                        }),
           "ms");
    // The 30 refreshes must have built the page exactly 30 times. Fewer would mean that some were
    // skipped or merged, and the figure would be too good.
    if (ManyElements::built != before + 30) std::abort();
}

static void longLists() {
    SamplePage::jobs = 20000;
    figure("open_20000_rows_ms",
           milliseconds(7,
                        [] {
                            auto window = std::make_unique<Window>(view<SamplePage>());
                            window->resize(1440, 900);
                            window->show();
                            turn();
                            // Renders the window at once, so that painting is part of the time.
                            window->grab();
                            return window;
                        }),
           "ms");
}

// The slowest of many frames while the list moves, each painted whole.
static void scrolling() {
    Window window(view<SamplePage>());
    window.resize(1440, 900);
    window.show();
    turn();
    double worst = 0, sum = 0;
    constexpr int frames = 300;
    for (int i = 1; i <= frames; ++i) {
        // A frame counts as slow only when it is slow again: what else the machine does isn't ours.
        const double time = milliseconds(3, [&, round = 0]() mutable {
            SamplePage::scroller.to(i * 37 + 11 * round++);
            turn();
            return 0;
        });
        worst = std::max(worst, time), sum += time;
    }
    figure("scroll_frame_worst_ms", worst, "ms");
    figure("scroll_frame_mean_ms", sum / frames, "ms");
}

// A page that is built, laid out and painted anew while its window is pulled wider.
static void resizing() {
    Window window(view<SamplePage>());
    window.resize(1440, 900);
    window.show();
    turn();
    double worst = 0;
    for (int width = 1000; width < 1400; width += 40) {
        // Here too each run needs a new size, as an equal one would lay out nothing: from 1000 the
        // widths are 1001, 1002 and 1003.
        const double time = milliseconds(3, [&, round = 0]() mutable {
            window.resize(width + ++round, 900);
            turn();
            return 0;
        });
        worst = std::max(worst, time);
    }
    figure("resize_frame_worst_ms", worst, "ms");
}

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    refreshes();
    longLists();
    scrolling();
    resizing();
}
