#include "ui/kit/pointer.h"
#include "ui/kit/canvas.h"

#include <QMouseEvent>

namespace {

class PointerSurface : public Canvas {
public:
    PointerSurface(Node& node, QWidget* parent)
        : Canvas(node, parent) {
        setCursor(Qt::CrossCursor);
    }
    void followHovering(bool wanted) {
        setMouseTracking(wanted);
        if (wanted) setCursor(Qt::ArrowCursor); // nothing is drawn there
    }

private:
    const PointerAreaSpec* own() const {
        return node ? &static_cast<const PointerAreaSpec&>(node->spec()) : nullptr;
    }
    void tell(PointerArea::Told PointerAreaSpec::*whom, const QMouseEvent& event) {
        if (!own()) return;
        // A copy: who is told may build the page anew.
        if (const PointerArea::Told told = own()->*whom) told({event.position(), size()});
    }
    void hover(std::optional<PointerAt> where) {
        if (!own()) return;
        if (const auto told = own()->hovered) told(where);
    }
    void leaveEvent(QEvent*) override { hover(std::nullopt); }
    void mousePressEvent(QMouseEvent* event) override {
        if (event->button() != Qt::LeftButton) return event->ignore();
        isDown = true;
        tell(&PointerAreaSpec::down, *event);
    }
    void mouseMoveEvent(QMouseEvent* event) override {
        hover(PointerAt{event->position(), size()});
        if (isDown) tell(&PointerAreaSpec::moved, *event);
    }
    void mouseReleaseEvent(QMouseEvent* event) override {
        if (event->button() == Qt::LeftButton && std::exchange(isDown, false))
            tell(&PointerAreaSpec::up, *event);
    }
    void wheelEvent(QWheelEvent* event) override {
        if (!own() || !own()->turned) return event->ignore();
        const auto told = own()->turned;
        told({event->position(), size()}, event->angleDelta().y() / 120.0);
    }
    bool isDown = false;
};

class PointerAreaNode : public Node {
public:
    ~PointerAreaNode() override {
        child.reset();
        Canvas* canvas = std::exchange(surface, nullptr);
        Canvas::release(canvas);
    }

private:
    QWidget* widget() const override { return surface; }
    QString shownText() const override { return static_cast<const PointerAreaSpec&>(spec()).label; }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void apply(const Spec& now, const Spec*) override {
        const auto& wanted = static_cast<const PointerAreaSpec&>(now);
        if (!surface) surface = new PointerSurface(*this, parent()->canvas());
        if (bool(wanted.hovered) != surface->hasMouseTracking())
            surface->followHovering(bool(wanted.hovered));
        surface->setObjectName(wanted.name);
        surface->setAccessibleName(wanted.label);
        update(child, wanted.child, this);
    }
    QSize doMeasure(int maxWidth) override { return child ? child->measure(maxWidth) : QSize(0, 0); }
    void doPlace() override {
        surface->setGeometry(rect());
        surface->show();
        if (child) child->place(within(*surface));
    }
    std::unique_ptr<Node> child;
    PointerSurface* surface = nullptr;
};

} // namespace

std::unique_ptr<Node> PointerAreaSpec::create() const { return std::make_unique<PointerAreaNode>(); }
