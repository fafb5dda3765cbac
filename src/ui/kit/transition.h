#pragma once

#include "ui/kit/layer.h"

#include <QImage>

class Window;

// The movement from one page to another, as the platform's own: sliding on the Mac, else growing into place.
// Every page brings its glass along, so that none shows through another. Made before the change, started
// after.
class PageTransition {
public:
    PageTransition(Window& window, LayerKind changed, bool opening);
    void start();

private:
    Window& window;
    bool wanted, opening;
    QImage before;
};
