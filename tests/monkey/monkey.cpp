// Random people at the real program, with another computer of the shop that changes the data under their
// hands.
//     monkey SEED [STEPS]
// The same seed plays the same again, as far as waiting allows. The last lines before a crash tell the way to
// it. Everything happens in a temporary folder. A few short ones are among the tests; after a larger change
// of the screens, let many play under the sanitizers:
//     seq 100 | xargs -P4 -I{} sh -c 'monkey {} 4000 >{}.log 2>&1 || echo seed {}'
#include "app/program.h"
#include "monkey/person.h"
#include "support/own_home.h"
#include "ui/kit/theme.h"
#include "ui/shared/picking.h"

#include <QDir>
#include <QElapsedTimer>
#include <QImage>
#include <QTimer>
#include <csignal>

static QString picture; // what a file dialog gives
static Task<QStringList> chooseFiles(FileQuestion) {
    co_return play.chance(50) ? QStringList{picture} : QStringList();
}

int main(int argc, char** argv) {
    const unsigned seed = argc > 1 ? unsigned(atoi(argv[1])) : 1;
    play.steps = argc > 2 ? atoi(argv[2]) : 3600;
    play.dice.seed(seed);
    signal(SIGALRM, [](int) { abort(); });

    const OwnHome home;
    qputenv("PATH", QDir::home().filePath("bin").toUtf8()); // no other program is found
    qputenv("CUPS_SERVER", "/nowhere");
    qputenv("TZ", "Europe/Copenhagen");
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");

    QApplication app(argc, argv);
    QCoreApplication::setApplicationName("Quelmo");
    QGuiApplication::setQuitOnLastWindowClosed(false);
    picture = QDir::home().filePath("photo.png");
    QImage(60, 40, QImage::Format_RGB32).save(picture);
    askForFiles = chooseFiles;
    QAccessible::installUpdateHandler([](QAccessibleEvent* event) { event->accessibleInterface(); });
    const ClockOverride clock([] { return play.now; });
    theme::setReducedMotion(seed % 2);

    Program program;
    std::unique_ptr<Person> person;
    QTimer next;
    QObject::connect(&next, &QTimer::timeout, &next, [&] {
        alarm(120); // a hang ends in a report of where it hangs
        if (!store) return;
        if (!person) {
            if (seed % 8) prepareShop(); // the others set up a new shop
            person = std::make_unique<Person>();
        }
        play.now = play.now + std::chrono::seconds(2);
        if (++play.step > play.steps) return next.stop(), person->quit();
        if (play.step % 1000 == 0 || (play.step == 1 && play.steps > 1000 && seed % 8)) return person->rest();
        QElapsedTimer time;
        time.start();
        person->act();
        settle();
        if (time.elapsed() > 2000) play.say(QString("took %1 ms").arg(time.elapsed()));
        person->check();
    });
    next.start(1);
    return QApplication::exec();
}
