/*
 * Keeps a child node alive while it is hidden, so that its state is there when it returns.
 * Applying a spec builds the child only when it is shown; otherwise the canvas is hidden and the
 * node measures as nothing, can't be reached and isn't visited. A titled page also takes the
 * keyboard focus, once, when it is placed after having come into view.
 */
#include "ui/kit/staying.h"
#include "ui/kit/accessible.h"
#include "ui/kit/canvas.h"
#include "ui/kit/window.h"

namespace {

class StayingNode : public Node {
public:
    ~StayingNode() override {
        child.reset();
        Canvas::release(canvas);
    }

private:
    bool isShown() const { return static_cast<const StayingSpec&>(spec()).shown; }
    QWidget* widget() const override { return canvas; }
    bool isReachable() const override { return isShown(); }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child && isShown()) see(*child);
    }
    void apply(const Spec& now, const Spec* before) override {
        const auto& wanted = static_cast<const StayingSpec&>(now);
        if (!canvas) canvas = new Canvas(*this, parent()->canvas());
        // A titled page can hold the focus itself, but Tab doesn't stop at it.
        canvas->setFocusPolicy(wanted.title.isEmpty() ? Qt::NoFocus : Qt::ClickFocus);
        canvas->setAccessibleName(wanted.title);
        const bool wasShown = before && static_cast<const StayingSpec*>(before)->shown;
        // Only the change from hidden to shown counts as arriving; a rebuild while shown must not
        // pull the focus away from where somebody works.
        if (wanted.shown && !wasShown) arrives = !wanted.title.isEmpty();
        if (!before || wasShown != wanted.shown) relayout();
        if (wanted.shown) return update(child, wanted.make(), this);
        // Focus is given up before hiding, since Qt would otherwise pass it on to another widget
        // by itself.
        letGoOfFocus(*canvas);
        canvas->hide(); // now, so that nothing in it is built any more
    }
    QSize doMeasure(int maxWidth) override {
        return child && isShown() ? child->measure(maxWidth) : QSize(0, 0);
    }
    void doPlace() override {
        canvas->setGeometry(rect());
        canvas->setVisible(isShown());
        if (!child || !isShown()) return;
        child->place(within(*canvas));
        // Waits until the canvas is visible and the child has its place, and clears the mark so
        // that later placings leave the focus alone.
        if (std::exchange(arrives, false)) takeFocus();
    }
    void takeFocus() {
        auto* window = dynamic_cast<Window*>(canvas->window());
        const bool isWithin = canvas->isAncestorOf(canvas->window()->focusWidget()); // a field asked for it
        if (isWithin)
            accessible::openedAtField(*canvas);
        else if (window)
            window->giveFocus(*canvas);
    }

    std::unique_ptr<Node> child;
    Canvas* canvas = nullptr;
    bool arrives = false;
};

} // namespace

std::unique_ptr<Node> StayingSpec::create() const { return std::make_unique<StayingNode>(); }
