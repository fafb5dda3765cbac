// Shows every screen, dialog and paper in a language, for who reads its texts and looks for what is cut:
//     walk LANGUAGE [WIDTHxHEIGHT] [FOLDER] [large]
// The last word is for large letters.
// The pictures' names say the screen; report.txt beside them lists what is cut, overlaps or is still English.
// Everything happens in a temporary folder.
#include "app/program.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "support/own_home.h"
#include "support/wait.h"
#include "ui/kit/theme.h"
#include "ui/kit/window.h"
#include "walk/full_shop.h"
#include "walk/walk.h"

#include <QApplication>
#include <unistd.h>

int main(int argc, char** argv) {
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("TZ", "Europe/Copenhagen");
    qputenv("CUPS_SERVER", "/nowhere");
    const OwnHome home;
    QApplication app(argc, argv);
    QCoreApplication::setApplicationName("Quelmo");
    QGuiApplication::setQuitOnLastWindowClosed(false);
    const QString language = app.arguments().value(1), folder = app.arguments().value(3, "walk-" + language);
    const bool large = app.arguments().value(4) == "large";
    const QStringList size = app.arguments().value(2, "1440x900").split('x');
    if (!isAppLanguage(language) || size.size() != 2) {
        fprintf(stderr, "walk LANGUAGE [WIDTHxHEIGHT] [FOLDER] [large]\n");
        return 2;
    }
    const ClockOverride clock([] { return Time::local(2026, 3, 5, 10, 20); });
    theme::setReducedMotion(true);

    Program program;
    if (!comesTrue([] { return store != nullptr; })) return 1;
    Window& window = *Window::current();
    window.mayClose = [] { return false; };
    window.resize(size[0].toInt(), size[1].toInt());
    edit([&](AppStore& shop) { shop.settings.language = language, shop.settings.largeText = large; });

    Walk walk(window, language, folder);
    walk.meetSetup();
    fillShop(language);
    walk.meetScreens();
    walk.makePapers();
    printf("%s: %d faults\n", qPrintable(folder), walk.writeReport());
    fflush(stdout);
    _exit(0); // the shop is thrown away: there is nothing to save
}
