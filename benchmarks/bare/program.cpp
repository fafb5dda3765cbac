#include "support/first_frame.h"

// The least that a program with a window can do. It links Qt's widgets and nothing of Quelmo.
int main(int argc, char** argv) {
    QApplication app(argc, argv);
    BareWindow window;
    return showFirstFrame(window);
}
