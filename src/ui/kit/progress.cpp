#include "ui/kit/progress.h"
#include "ui/kit/box.h"
#include "ui/kit/node.h"

#include <QPainter>
#include <QVariantAnimation>
#include <QWidget>

namespace {

class ProgressNode : public Node {
public:
    ProgressNode() {
        turning.setStartValue(0.0);
        turning.setEndValue(1.0);
        turning.setLoopCount(-1);
        QObject::connect(&turning, &QVariantAnimation::valueChanged, [this] {
            if (canvas()->isVisible() && theme::duration(1)) repaint();
        });
    }

private:
    const ProgressSpec& own() const { return static_cast<const ProgressSpec&>(spec()); }
    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const ProgressSpec&>(now);
        const auto* b = static_cast<const ProgressSpec*>(before);
        if (!b || a.share != b->share || a.color != b->color) repaint();
        turning.setDuration(a.round ? 1100 : 1600);
        if (a.share)
            turning.stop();
        else if (turning.state() != QVariantAnimation::Running)
            turning.start();
    }
    QSize doMeasure(int maxWidth) override { return {maxWidth, 4}; }

    void paint(QPainter& painter, const QRect&) override {
        const bool still = !own().share && !theme::duration(1); // who wants no movement sees it whole
        const double at = still ? 0 : turning.currentValue().toDouble();
        const QRectF in = rect();
        if (own().round) {
            const double stroke = std::max(2.0, in.width() / 10);
            painter.setBrush(Qt::NoBrush);
            painter.setPen(QPen(theme::color(own().color), stroke, Qt::SolidLine, Qt::RoundCap));
            const double grown = 0.5 - 0.5 * std::cos(at * 2 * M_PI); // the arc grows and shrinks as it turns
            painter.drawArc(in.adjusted(stroke / 2, stroke / 2, -stroke / 2, -stroke / 2),
                            int((90 - at * 720) * 16), still ? 360 * 16 : -int((50 + 200 * grown) * 16));
            return;
        }
        const double radius = in.height() / 2;
        paintLook(painter, in, {.fill = theme::line, .radius = radius});
        const double from = own().share || still ? 0 : at * 1.4 - 0.4;
        const double to = own().share ? std::clamp(*own().share, 0.0, 1.0) : still ? 1 : from + 0.4;
        const double left = std::max(0.0, from) * in.width(), right = std::min(1.0, to) * in.width();
        if (right > left)
            paintLook(painter, QRectF(in.x() + left, in.y(), right - left, in.height()),
                      {.fill = own().color, .radius = radius});
    }
    QVariantAnimation turning;
};

} // namespace

std::unique_ptr<Node> ProgressSpec::create() const { return std::make_unique<ProgressNode>(); }
