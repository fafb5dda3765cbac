#include "ui/kit/drawing.h"

namespace {

class DrawingNode : public Node {
    const DrawingSpec& own() const { return static_cast<const DrawingSpec&>(spec()); }
    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const DrawingSpec&>(now);
        if (!before || !a.same(a.state, static_cast<const DrawingSpec*>(before)->state)) repaint();
    }
    QSize doMeasure(int maxWidth) override { return {maxWidth, 0}; }
    void paint(QPainter& painter, const QRect&) override {
        painter.save();
        own().paint(own().state, painter, rect());
        painter.restore();
    }
};

} // namespace

std::unique_ptr<Node> DrawingSpec::create() const { return std::make_unique<DrawingNode>(); }
