/*
 * Opens one window with a row of tabs and, under it, the section whose tab is chosen. main reads
 * the command line and hands the section's name to Gallery, which keeps it in shown. A press on a
 * tab changes shown and refreshes, so build works out the chosen page anew.
 */
#include "gallery/sections.h"
#include "ui/kit/choices.h"
#include "ui/kit/page_header.h"
#include "ui/kit/scroll.h"
#include "ui/kit/staying.h"
#include "ui/kit/window.h"

#include <QApplication>

// Shows what screens are made of: gallery [WIDTHxHEIGHT] [section] [text scale]
class Gallery : public View {
public:
    explicit Gallery(QString first)
        : shown(std::move(first)) {}

private:
    Element build() override {
        const std::vector<Section> all{{"Reading", "text_fields", readingSection},
                                       {"Choosing", "check_box", choosingSection},
                                       {"Waiting", "hourglass_empty", waitingSection},
                                       {"Jobs", "assignment", jobsSection},
                                       {"Board", "view_column", boardSection},
                                       {"Check-in", "add", checkInSection},
                                       {"List", "list", listSection}};
        Choices<QString> names;
        for (const Section& s : all) names.push_back({s.name, s.name, s.icon});
        // A negative place becomes 0, so names[chosen] stays in range and Reading opens.
        const int chosen = std::max(0, placeOf(names, shown));
        Elements pages;
        // Each page is keyed by its section's name and copies the make pointer, so its lambda does
        // not refer to all, which ends with build.
        for (const Section& s : all)
            pages.push_back(staying(s.name == names[size_t(chosen)].value, [this, make = s.make] {
                                return scroll(padded({pagePadding(), 20, pagePadding(), 40}, make()));
                            }).key(s.name));
        return column({padded({pagePadding(), 8, pagePadding(), 0},
                              tabs(names, names[size_t(chosen)].value,
                                   [this](const QString& name) { shown = name, refresh(); })),
                       stack(std::move(pages)).grow()});
    }
    QString shown;
};

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    // The program itself is at 0, so size, section and scale are at 1, 2 and 3; value() steps in
    // where one is left out.
    const QStringList wanted = app.arguments();
    theme::setTextScale(wanted.value(3, "1").toDouble());
    Window window(view<Gallery>(wanted.value(2)));
    const QStringList size = wanted.value(1, "1440x900").split('x');
    window.resize(size[0].toInt(), size[1].toInt());
    window.show();
    return app.exec();
}
