/*
 * Turns the specs of boxes and presses into nodes. A box paints its shadow, its look and its child
 * on whatever canvas it lies on. A press has a PressWidget of its own, which takes the spec in
 * apply() and its geometry in doPlace(), so that only the shadow is left for paint(). In both,
 * apply() compares the new spec with the one before, and the one child is measured and placed
 * inside the padding. Without a child the inside counts as 0 by 0.
 */
#include "ui/kit/box.h"
#include "ui/kit/canvas.h"
#include "ui/kit/frame_label.h"
#include "ui/kit/press_widget.h"

namespace {

class BoxNode : public Node {
    const BoxSpec& own() const { return static_cast<const BoxSpec&>(spec()); }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const BoxSpec&>(now);
        // There is no spec before on the first call: nothing can be compared then, so it repaints
        // but doesn't ask for a new layout.
        const auto* b = static_cast<const BoxSpec*>(before);
        if (b && a.padding != b->padding) relayout();
        if (!b || a.look != b->look || a.shadow != b->shadow) repaint();
        update(child, a.child, this);
    }
    QSize doMeasure(int maxWidth) override {
        const QMargins pad = own().padding;
        // With a maxWidth of 200 and a padding of 13 at each side, the child is measured for 174;
        // the padding is then added to what it answers.
        const QSize inner = child ? child->measure(maxWidth - pad.left() - pad.right()) : QSize(0, 0);
        return inner.grownBy(pad);
    }
    void doPlace() override {
        if (child) child->place(rect().marginsRemoved(own().padding));
    }
    bool hasRaisedLabel() const override { return false; }
    QMargins overhang() const override { return own().shadow ? shadowMargins : Node::overhang(); }
    void paint(QPainter& painter, const QRect& clip) override {
        // Not tested against the clip: the shadow reaches beyond rect(), so it can be in view when
        // the rest isn't.
        if (own().shadow) paintShadow(painter, rect(), own().look.radius);
        if (rect().intersects(clip)) paintLook(painter, rect(), own().look);
        paintChildren(*this, painter, clip);
    }
    std::unique_ptr<Node> child;
};

class PressNode : public Node {
public:
    // The child goes first, while the surface still stands and points to this node; release() then
    // cuts that link.
    ~PressNode() override {
        child.reset();
        release();
    }

private:
    const PressSpec& own() const { return static_cast<const PressSpec&>(spec()); }
    QWidget* widget() const override { return surface; }
    QString shownText() const override { return own().label; }
    bool hasRaisedLabel() const override { return own().role == Role::picker; }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    // The copy is needed because Canvas::release takes a reference to a Canvas pointer, which a
    // PressWidget pointer can't bind to. With `surface` cleared beforehand, widget() answers none
    // to whatever asks during the release.
    void release() {
        Canvas* canvas = surface;
        surface = nullptr;
        Canvas::release(canvas);
    }
    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const PressSpec&>(now);
        const auto* b = static_cast<const PressSpec*>(before);
        // Made once and kept for later specs. It needs the parent's canvas, so the node must have
        // its parent by now.
        if (!surface) surface = new PressWidget(*this, parent()->canvas());
        // Only whether there is a frame label counts, as doPlace() adds the same rise for any
        // wording.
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
        const int above = own().frameLabel.isEmpty() ? 0 : labelRise();
        const int room = own().room;
        const QMargins beyond(own().reach + room, above + room, own().reach + room, room);
        // The surface is larger than the node: with a reach of 8 and a room of 4, one 100 wide
        // gets a surface 124 wide.
        surface->setGeometry(rect().marginsAdded(beyond));
        surface->show();
        // Here in the surface's own coordinates: taking `beyond` off again leads back to the
        // node's rect, and the padding to the child's.
        if (child) child->place(within(*surface).marginsRemoved(beyond + own().padding));
        if (own().focus) own().focus->standsAt(surface);
    }
    QMargins overhang() const override { return own().shadow ? shadowMargins : Node::overhang(); }
    void paint(QPainter& painter, const QRect&) override {
        if (own().shadow) paintShadow(painter, rect(), own().look.radius);
    }
    std::unique_ptr<Node> child;
    PressWidget* surface = nullptr;
};

} // namespace

std::unique_ptr<Node> BoxSpec::create() const { return std::make_unique<BoxNode>(); }
std::unique_ptr<Node> PressSpec::create() const { return std::make_unique<PressNode>(); }
