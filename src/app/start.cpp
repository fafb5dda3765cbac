#include "app/start.h"
#include "ui/frame/root.h"
#include "ui/kit/window.h"

#include <QApplication>

int startQuelmo(int argc, char** argv) {
    QApplication app(argc, argv);
    QCoreApplication::setApplicationName("Quelmo");
    Window window(view<Root>());
    window.setWindowTitle("Quelmo");
    window.setMinimumSize(700, 560);
    window.resize(1440, 900);
    window.show();
    return app.exec();
}
