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
    paintLook(painter, around,
              {.fill = theme::at(0.24, theme::lavender),
               .border = theme::lavender,
               .radius = radius,
               .borderWidth = 2});
}
