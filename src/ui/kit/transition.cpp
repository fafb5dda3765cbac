#include "ui/kit/transition.h"
#include "ui/kit/theme.h"
#include "ui/kit/window.h"
#include "util/memory.h"

#include <QPainter>
#include <QPointer>
#include <QVariantAnimation>

namespace {

#ifdef Q_OS_MACOS
constexpr bool slides = true;
#else
constexpr bool slides = false;
#endif

QImage pictureOf(Window& window) {
    QImage image(window.size() * window.devicePixelRatio(), QImage::Format_RGB32);
    useLargePages(image.bits(), size_t(image.sizeInBytes()));
    image.setDevicePixelRatio(window.devicePixelRatio());
    window.render(&image);
    return image;
}

// Lies over the window while the pages move; the new page beneath already works.
class Curtain : public QWidget {
public:
    Curtain(Window& window, QImage before, QImage after, bool opening)
        : QWidget(&window)
        , window(window)
        , before(std::move(before))
        , after(std::move(after))
        , opening(opening) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        setAttribute(Qt::WA_OpaquePaintEvent);
        setGeometry(window.rect());
        movement.setEasingCurve(QEasingCurve::OutCubic);
        movement.setStartValue(0.0);
        movement.setEndValue(1.0);
        movement.setDuration(theme::duration(slides ? 260 : 180));
        connect(&movement, &QVariantAnimation::valueChanged, this, [this] { update(); });
        connect(&movement, &QVariantAnimation::finished, this, [this] {
            hide();
            deleteLater();
        });
        movement.start();
        show();
    }

private:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        slides ? paintSlide(painter) : paintZoom(painter);
    }
    // The page that lies on top crosses the whole width, the one beneath a third of it.
    void paintSlide(QPainter& painter) const {
        const double at = movement.currentValue().toDouble(), out = opening ? 1 - at : at;
        const QImage &top = opening ? after : before, &beneath = opening ? before : after;
        painter.drawImage(QPointF(-(1 - out) * width() / 3, 0), beneath);
        painter.drawImage(QPointF(out * width(), 0), top);
    }
    void paintZoom(QPainter& painter) {
        const double at = movement.currentValue().toDouble(), from = opening ? 0.95 : 1.04;
        window.paintGlass(painter, rect());
        painter.setOpacity(at);
        painter.translate(width() / 2.0, height() / 2.0);
        painter.scale(from + (1 - from) * at, from + (1 - from) * at);
        painter.drawImage(QPointF(-width() / 2.0, -height() / 2.0), after);
    }
    Window& window;
    const QImage before, after;
    const bool opening;
    QVariantAnimation movement;
};

QPointer<Curtain>& present() {
    static QPointer<Curtain> curtain;
    return curtain;
}

} // namespace

PageTransition::PageTransition(Window& window, LayerKind changed, bool opening)
    : window(window)
    , wanted(changed == LayerKind::page && window.isVisible() && theme::duration(1) > 0)
    , opening(opening) {
    if (!wanted) return;
    delete present();
    if (slides) before = pictureOf(window);
}

void PageTransition::start() {
    if (wanted) present() = new Curtain(window, std::move(before), pictureOf(window), opening);
}
