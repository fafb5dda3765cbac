/*
 * Moves a number over time and uncovers a child by a share of its width. A Movement refreshes its
 * view at each new value, so the view's next build can read at() and hand it on as a share.
 * SlideNode then measures itself as that part of the child and shifts the child left inside its
 * own canvas.
 */
#include "ui/kit/slide.h"
#include "ui/kit/canvas.h"
#include "ui/kit/theme.h"

#include <cmath>

Movement::Movement(View& view, double at)
    : view(view)
    , now(at) {
    QObject::connect(&animation, &QVariantAnimation::valueChanged, [this](const QVariant& value) {
        now = value.toDouble();
        this->view.refresh();
    });
}

void Movement::jump(double to) {
    animation.stop();
    now = to;
    view.refresh();
}

void Movement::to(double end, int ms) {
    // Asking again for the end it is moving to, or already rests at, changes nothing, so a view
    // may call this in each build without starting over.
    if (animation.state() == QVariantAnimation::Running ? animation.endValue() == end : now == end) return;
    const int time = theme::duration(ms);
    if (time == 0) return jump(end);
    animation.stop();
    animation.setEasingCurve(end > now ? QEasingCurve::OutCubic : QEasingCurve::Linear);
    animation.setDuration(time);
    // Starts from where the value is: turned back at 0.4 on the way to 1, it runs from 0.4 to 0
    // without a leap.
    animation.setStartValue(now);
    animation.setEndValue(end);
    animation.start();
}

namespace {

class SlideNode : public Node {
public:
    ~SlideNode() override {
        // The child goes first, while the canvas that its widgets may sit in still exists.
        child.reset();
        Canvas::release(canvas);
    }

private:
    const SlideSpec& own() const { return static_cast<const SlideSpec&>(spec()); }
    QWidget* widget() const override { return canvas; }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void apply(const Spec& now, const Spec* before) override {
        if (!canvas) canvas = new Canvas(*this, parent()->canvas());
        if (before && static_cast<const SlideSpec*>(before)->share != own().share) relayout();
        update(child, static_cast<const SlideSpec&>(now).child, this);
    }
    QSize doMeasure(int maxWidth) override {
        const QSize whole = child->measure(maxWidth);
        // Only the width shrinks: a child 200 wide with a share of 0.25 takes up 50, at its full
        // height.
        return {int(std::lround(whole.width() * own().share)), whole.height()};
    }
    void doPlace() override {
        canvas->setGeometry(rect());
        canvas->setVisible(own().share > 0);
        const int whole = child->measure(QWIDGETSIZE_MAX).width();
        // The child keeps its whole width and its right edge meets that of the canvas. With 50 of
        // 200 shown it starts at -150, and its last 50 are seen.
        child->place(QRect(rect().width() - whole, 0, whole, rect().height()));
    }
    std::unique_ptr<Node> child;
    Canvas* canvas = nullptr;
};

} // namespace

std::unique_ptr<Node> SlideSpec::create() const { return std::make_unique<SlideNode>(); }
