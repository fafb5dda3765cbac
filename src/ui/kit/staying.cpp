#include "ui/kit/staying.h"
#include "ui/kit/canvas.h"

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
        if (!before || static_cast<const StayingSpec*>(before)->shown != wanted.shown) relayout();
        if (wanted.shown) return update(child, wanted.make(), this);
        letGoOfFocus(*canvas);
        canvas->hide(); // now, so that nothing in it is built any more
    }
    QSize doMeasure(int maxWidth) override {
        return child && isShown() ? child->measure(maxWidth) : QSize(0, 0);
    }
    void doPlace() override {
        canvas->setGeometry(rect());
        canvas->setVisible(isShown());
        if (child && isShown()) child->place(within(*canvas));
    }

    std::unique_ptr<Node> child;
    Canvas* canvas = nullptr;
};

} // namespace

std::unique_ptr<Node> StayingSpec::create() const { return std::make_unique<StayingNode>(); }
