#include "ui/kit/focus_ring.h"
#include "ui/kit/look.h"

#include <QCoreApplication>
#include <QEvent>

namespace {

class Watch : public QObject {
public:
    static Watch& one() {
        static auto* watch = new Watch;
        return *watch;
    }
    bool keyboard = false;

private:
    Watch()
        : QObject(QCoreApplication::instance()) {
        QCoreApplication::instance()->installEventFilter(this);
    }
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::KeyPress) keyboard = true;
        if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseMove) keyboard = false;
        return false;
    }
};

} // namespace

bool keyboardInUse() { return Watch::one().keyboard; }
void countAsKeyboard() { Watch::one().keyboard = true; }

void paintFocusRing(QPainter& painter, const QRectF& around, double radius) {
    // The dark line inside shows the ring on surfaces that are as light as itself.
    paintLook(painter, around, {.border = theme::lavender, .radius = radius, .borderWidth = 2});
    paintLook(painter, around.adjusted(2, 2, -2, -2),
              {.border = theme::page, .radius = std::max(0.0, radius - 2), .borderWidth = 1.5});
}
