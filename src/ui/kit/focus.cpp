#include "ui/kit/focus.h"
#include "ui/kit/canvas.h"
#include "ui/kit/scroll.h"
#include "ui/kit/window.h"

#include <QPointer>

struct Focus::State {
    QPointer<QWidget> widget;
    bool wanted = false;
};

Focus::Focus()
    : state(std::make_shared<State>()) {}

void Focus::take() const {
    state->wanted = true;
    standsAt(state->widget);
}
bool Focus::isHere() const { return state->widget && state->widget->hasFocus(); }

void Focus::standsAt(QWidget* widget) const {
    if (state->widget != widget && isHere()) state->wanted = true; // moves along
    state->widget = widget;
    if (!widget || !widget->isVisible() || !std::exchange(state->wanted, false)) return;
    if (auto* window = dynamic_cast<Window*>(widget->window())) window->giveFocus(*widget);
    bringIntoView(*widget);
}

namespace {

class FocusAreaNode : public Node {
public:
    ~FocusAreaNode() override {
        child.reset();
        Canvas::release(area);
    }

private:
    const FocusAreaSpec& own() const { return static_cast<const FocusAreaSpec&>(spec()); }
    QWidget* widget() const override { return area; }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void apply(const Spec& now, const Spec*) override {
        const auto& wanted = static_cast<const FocusAreaSpec&>(now);
        if (!area) {
            area = new Canvas(*this, parent()->canvas());
            area->setFocusPolicy(Qt::StrongFocus);
        }
        area->setObjectName(wanted.name);
        wanted.focus.standsAt(area);
        update(child, wanted.child, this);
    }
    QSize doMeasure(int maxWidth) override { return child ? child->measure(maxWidth) : QSize(0, 0); }
    void doPlace() override {
        area->setGeometry(rect());
        area->show();
        if (child) child->place(within(*area));
        own().focus.standsAt(area);
    }
    std::unique_ptr<Node> child;
    Canvas* area = nullptr;
};

} // namespace

std::unique_ptr<Node> FocusAreaSpec::create() const { return std::make_unique<FocusAreaNode>(); }
