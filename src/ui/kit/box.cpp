#include "ui/kit/box.h"
#include "ui/kit/canvas.h"
#include "ui/kit/frame_label.h"
#include "ui/kit/press_widget.h"

#include <QCache>
#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>
#include <cmath>

void paintLook(QPainter& painter, const QRectF& rect, const Look& look) {
    const double edge = qAlpha(look.border) ? look.borderWidth : 0;
    const QRectF in = rect.adjusted(edge / 2, edge / 2, -edge / 2, -edge / 2);
    const double radius = std::min({look.radius, in.width() / 2, in.height() / 2});
    painter.setPen(edge > 0 ? QPen(theme::color(look.border), edge) : QPen(Qt::NoPen));
    if (look.fillTo) {
        QLinearGradient gradient(rect.topLeft(), rect.bottomLeft());
        gradient.setColorAt(0, theme::color(look.fill));
        gradient.setColorAt(1, theme::color(look.fillTo));
        painter.setBrush(gradient);
    } else {
        painter.setBrush(qAlpha(look.fill) ? QBrush(theme::color(look.fill)) : QBrush(Qt::NoBrush));
    }
    if (radius > 0)
        painter.drawRoundedRect(in, radius, radius);
    else
        painter.drawRect(in);
}

namespace {

// The shadow that lies around a panel: 28 down, blurred by 56, 32 smaller than the panel on every side. It is
// drawn once for each size, small, since it has no detail, and never under the translucent panel itself.
constexpr int shadowReach = 120, shadowStep = 8;

const QImage& shadowOf(QSize panel) {
    static QCache<quint64, QImage> known(200);
    const quint64 key = quint64(panel.width()) << 32 | quint64(panel.height());
    if (const QImage* image = known.object(key)) return *image;

    constexpr double sigma = 28, spread = 32, down = 28;
    const auto profile = [](int length, double shift) {
        std::vector<double> values;
        const double from = spread + shift, to = length - spread + shift, soft = sigma * std::sqrt(2.0);
        for (int at = -shadowReach; at < length + shadowReach + shadowStep; at += shadowStep)
            values.push_back((std::erf((at + shadowStep / 2.0 - from) / soft) -
                              std::erf((at + shadowStep / 2.0 - to) / soft)) /
                             2);
        return values;
    };
    const auto across = profile(panel.width(), 0), along = profile(panel.height(), down);
    auto* image = new QImage(int(across.size()), int(along.size()), QImage::Format_ARGB32_Premultiplied);
    for (size_t y = 0; y < along.size(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(image->scanLine(int(y)));
        for (size_t x = 0; x < across.size(); ++x)
            line[x] = QRgb(0xF2 * std::max(0.0, along[y] * across[x]) + 0.5) << 24;
    }
    known.insert(key, image);
    return *image;
}

void paintShadow(QPainter& painter, const QRect& panel, double radius) {
    if (std::min(panel.width(), panel.height()) <= 64) return;
    QPainterPath around;
    around.addRect(panel.adjusted(-shadowReach, -shadowReach, shadowReach, shadowReach));
    around.addRoundedRect(panel, radius, radius);
    QBrush shadow(shadowOf(panel.size()));
    shadow.setTransform(
        QTransform(shadowStep, 0, 0, shadowStep, panel.x() - shadowReach, panel.y() - shadowReach));
    painter.fillPath(around, shadow);
}

class BoxNode : public Node {
    const BoxSpec& own() const { return static_cast<const BoxSpec&>(spec()); }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const BoxSpec&>(now);
        const auto* b = static_cast<const BoxSpec*>(before);
        if (b && a.padding != b->padding) relayout();
        if (!b || a.look != b->look || a.shadow != b->shadow) repaint();
        update(child, a.child, this);
    }
    QSize doMeasure(int maxWidth) override {
        const QMargins pad = own().padding;
        const QSize inner = child ? child->measure(maxWidth - pad.left() - pad.right()) : QSize(0, 0);
        return inner.grownBy(pad);
    }
    void doPlace() override {
        if (child) child->place(rect().marginsRemoved(own().padding));
    }
    void paint(QPainter& painter, const QRect& clip) override {
        if (own().shadow) paintShadow(painter, rect(), own().look.radius);
        paintLook(painter, rect(), own().look);
        paintChildren(*this, painter, clip);
    }
    std::unique_ptr<Node> child;
};

class PressNode : public Node {
public:
    ~PressNode() override {
        child.reset();
        release();
    }

private:
    const PressSpec& own() const { return static_cast<const PressSpec&>(spec()); }
    QWidget* widget() const override { return surface; }
    QString shownText() const override { return own().label; }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void release() {
        Canvas* canvas = surface;
        surface = nullptr;
        Canvas::release(canvas);
    }
    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const PressSpec&>(now);
        const auto* b = static_cast<const PressSpec*>(before);
        if (!surface) surface = new PressWidget(*this, parent()->canvas());
        if (b && (a.padding != b->padding || a.frameLabel.isEmpty() != b->frameLabel.isEmpty())) relayout();
        surface->take(a);
        if (a.focus) a.focus->standsAt(surface);
        update(child, a.child, this);
    }
    QSize doMeasure(int maxWidth) override {
        const QMargins pad = own().padding;
        const QSize inner = child ? child->measure(maxWidth - pad.left() - pad.right()) : QSize(0, 0);
        return inner.grownBy(pad);
    }
    void doPlace() override {
        const int above = own().frameLabel.isEmpty() ? 0 : labelRise;
        surface->setGeometry(rect().adjusted(0, -above, 0, 0));
        surface->show();
        if (child) child->place(within(*surface).adjusted(0, above, 0, 0).marginsRemoved(own().padding));
        if (own().focus) own().focus->standsAt(surface);
    }
    void paint(QPainter& painter, const QRect&) override {
        if (own().shadow) paintShadow(painter, rect(), own().look.radius);
    }
    std::unique_ptr<Node> child;
    PressWidget* surface = nullptr;
};

} // namespace

std::unique_ptr<Node> BoxSpec::create() const { return std::make_unique<BoxNode>(); }
std::unique_ptr<Node> PressSpec::create() const { return std::make_unique<PressNode>(); }
