#include "app/start.h"
#include "app/program.h"

#include <QApplication>

int startQuelmo(int argc, char** argv) {
    QApplication app(argc, argv);
    QCoreApplication::setApplicationName("Quelmo");
    QGuiApplication::setQuitOnLastWindowClosed(false);
    Program program;
    return app.exec();
}
