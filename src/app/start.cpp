#include "app/start.h"
#include "app/one_program.h"
#include "app/program.h"

#include <QApplication>

int startQuelmo(int argc, char** argv) {
    QApplication app(argc, argv);
    QCoreApplication::setApplicationName("Quelmo");
    QGuiApplication::setQuitOnLastWindowClosed(false);
    if (OneProgram::showRunning()) return 0;
    Program program;
    const OneProgram running([&program] { program.showWindow(); });
    return app.exec();
}
