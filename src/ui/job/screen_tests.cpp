#include "ui/job/screen_tests.h"
#include "l10n/in_sentence.h"
#include "ui/job/job_view.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/drawing.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/pointer.h"
#include "ui/kit/window.h"
#include "ui/shared/looks.h"

#include <QCoreApplication>
#include <QPointer>
#include <QSet>
#include <QTimer>

namespace {

// The window fills the screen for as long as this stands.
class WholeScreen {
public:
    WholeScreen()
        : window(Window::current())
        , before(window ? window->windowState() : Qt::WindowNoState) {
        turn(before | Qt::WindowFullScreen);
    }
    ~WholeScreen() { turn(before); }
    WholeScreen(const WholeScreen&) = delete;

private:
    // Not while the page is being built or taken down: the window builds everything anew at its new size.
    void turn(Qt::WindowStates to) const {
        if (!window) return;
        QTimer::singleShot(0, window, [window = window.data(), to] { window->setWindowState(to); });
    }
    const QPointer<Window> window;
    const Qt::WindowStates before;
};

// --- Colours ---

struct TestColor {
    QRgb color;
    const char* name;
    bool isLight = false;
};
constexpr TestColor colors[]{{0xFFFFFFFF, trLater("White"), true}, {0xFF000000, trLater("Black")},
                             {0xFFFF0000, trLater("Red")},         {0xFF00FF00, trLater("Green"), true},
                             {0xFF0000FF, trLater("Blue")},        {0xFF808080, trLater("Grey")}};

class ColorTest : public View {
public:
    explicit ColorTest(LeaveWith<bool> leave)
        : leave(std::move(leave)) {}

private:
    Element build() override {
        const TestColor& now = colors[shown];
        const QString place = QString("%1/%2").arg(shown + 1).arg(std::size(colors));
        const auto words = text(QStringList{tr(now.name), place, tr("tap for next")}.join("  ·  "))
                               .font(12)
                               .color(theme::at(0.54, now.isLight ? theme::black : theme::white));
        const auto next = [this] {
            if (++shown == std::size(colors)) return --shown, leave(true);
            refresh();
        };
        return press(column({fill(), words}).across(Across::center).padding({0, 0, 0, 28}))
            .look({.fill = now.color})
            .onTap(next);
    }
    const LeaveWith<bool> leave;
    size_t shown = 0;
    WholeScreen wholeScreen;
};

// --- Touch ---

constexpr int columns = 8, barHeight = 56;

struct TouchGrid {
    int rows;
    QSet<int> touched;
    bool operator==(const TouchGrid&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        painter.fillRect(in, Qt::black);
        const double width = in.width() / columns, height = in.height() / rows;
        for (int cell = 0; cell < rows * columns; ++cell)
            painter.fillRect(
                QRectF(in.x() + cell % columns * width, in.y() + cell / columns * height, width, height)
                    .adjusted(1, 1, -1, -1),
                theme::color(touched.contains(cell) ? theme::good : theme::surface));
    }
};

class TouchTest : public View {
public:
    explicit TouchTest(LeaveWith<bool> leave)
        : leave(std::move(leave)) {}

private:
    Element build() override {
        const double cell = double(windowWidth()) / columns;
        rows = cell > 0 ? std::clamp(int((windowHeight() - barHeight) / cell), 1, 40) : 1;
        touched.removeIf([this](int one) { return one >= rows * columns; });
        // A smaller window may have all that is left touched already.
        const int total = rows * columns;
        if (touched.size() == total) finish();
        const QString title =
            tr("Touch test  {done}/{total}", {{"done", int(touched.size())}, {"total", total}});
        const auto touch = [this](const PointerAt& pointer) { mark(pointer); };
        return fullPage({.title = title,
                         .close = [this] { leave(); },
                         .actions = {outlinedButton(tr("Mark failed"), [this] { leave(false); })},
                         .body = pointerArea(drawing(TouchGrid{rows, touched}))
                                     .onDown(touch)
                                     .onMove(touch)
                                     .label(tr("Touch every cell"))});
    }
    void mark(const PointerAt& pointer) {
        if (done || pointer.area.isEmpty()) return;
        const int column = int(std::floor(pointer.at.x() * columns / pointer.area.width()));
        const int row = int(std::floor(pointer.at.y() * rows / pointer.area.height()));
        if (column < 0 || column >= columns || row < 0 || row >= rows) return;
        touched.insert(column + row * columns);
        refresh();
    }
    // When the last cell has been seen green.
    void finish() {
        if (std::exchange(done, true)) return;
        QTimer::singleShot(150, qApp, [leave = leave] { leave(true); });
    }
    const LeaveWith<bool> leave;
    int rows = 1;
    QSet<int> touched; // column + row * columns
    bool done = false;
    WholeScreen wholeScreen;
};

// --- What becomes of it ---

Element resultDialog(const LeaveWith<CheckStatus>& leave) {
    Elements rows;
    for (const CheckStatus status : {CheckStatus::pass, CheckStatus::warn, CheckStatus::fail})
        rows.push_back(
            listRow({.leading = box({}).look({.fill = checkColor(status), .radius = 5}).size(10, 10),
                     .title = labelOf(status),
                     .subtitle = {},
                     .trailing = {}})
                .minHeight(44)
                .onTap([leave, status] { leave(status); }));
    return dialogPanel({.title = tr("Display result"),
                        .body = column(std::move(rows)),
                        .actions = {textButton(tr("Cancel"), [leave] { leave(); })},
                        .width = 340});
}

// On the first check that one of these rules finds, else on a new one.
using Fits = bool (*)(const CheckResult&);
void record(const QString& jobId, std::initializer_list<Fits> rules, const CheckResult& result) {
    changeJob(jobId, [&](Job& job) {
        for (const Fits fits : rules)
            for (CheckResult& check : job.checks)
                if (!check.automated && fits(check)) {
                    check.status = result.status, check.detail = result.detail;
                    return;
                }
        job.checks << result;
    });
}

CheckResult displayCheck(const QString& label, CheckStatus status, const QString& detail) {
    return {.key = "c." + newId(),
            .category = "Display",
            .label = label,
            .status = status,
            .detail = detail,
            .weight = 3};
}

} // namespace

Task<> testColors(QString jobId) {
    co_await ask<bool>([](const LeaveWith<bool>& leave) { return view<ColorTest>(leave); },
                       {.kind = LayerKind::page});
    const auto looked = co_await ask<CheckStatus>(resultDialog);
    if (!looked) co_return;
    const QString detail =
        tr("Colour test (white/black/RGB/grey) {result}", {{"result", inSentence(labelOf(*looked))}});
    record(jobId,
           {[](const CheckResult& check) {
                return check.category == "Display" && check.label.startsWith("display", Qt::CaseInsensitive);
            },
            [](const CheckResult& check) { return check.category == "Display"; }},
           displayCheck(trLater("Display colour test"), *looked, detail));
}

Task<> testTouch(QString jobId) {
    const auto passed = co_await ask<bool>(
        [](const LeaveWith<bool>& leave) { return view<TouchTest>(leave); }, {.kind = LayerKind::page});
    if (!passed) co_return;
    record(jobId,
           {[](const CheckResult& check) { return check.label.contains("touch", Qt::CaseInsensitive); }},
           displayCheck(trLater("Touchscreen grid test"), *passed ? CheckStatus::pass : CheckStatus::fail,
                        *passed ? tr("Touch grid test completed, every zone responded")
                                : tr("Touch grid test failed")));
}
