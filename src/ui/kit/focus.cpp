#include "ui/kit/focus.h"
#include "ui/kit/canvas.h"
#include "ui/kit/focus_ring.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/scroll.h"
#include "ui/kit/window.h"

#include <QFocusEvent>
#include <QPainter>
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

void Focus::press() const {
    if (auto* control = dynamic_cast<PressWidget*>(state->widget.get())) control->activate();
}

bool keyboardIsOnPage() {
    const QWidget* window = Window::current();
    const QWidget* now = window ? window->focusWidget() : nullptr;
    return !now || now->focusPolicy() == Qt::ClickFocus;
}

void Focus::standsAt(QWidget* widget) const {
    if (state->widget != widget && isHere()) state->wanted = true; // moves along
    state->widget = widget;
    if (!widget || !widget->isVisible() || !std::exchange(state->wanted, false)) return;
    if (auto* window = dynamic_cast<Window*>(widget->window())) window->giveFocus(*widget);
    if (keyboardInUse()) bringIntoView(*widget); // under a mouse, things stay where they are
}

namespace {

constexpr int besideRing = 4; // the ring stands so far outside

bool hasChosenRow(const Node& in) {
    bool found = false;
    in.visit([&](Node& child) {
        const auto* press = dynamic_cast<const PressWidget*>(child.widget());
        found = found || (press && press->isPointedAt()) || hasChosenRow(child);
    });
    return found;
}

class FocusAreaNode : public Node {
    class Area;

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
        if (!area) makeArea();
        area->setObjectName(wanted.name);
        wanted.focus.standsAt(area);
        update(child, wanted.child, this);
    }
    void makeArea();
    QSize doMeasure(int maxWidth) override { return child ? child->measure(maxWidth) : QSize(0, 0); }
    void doPlace() override {
        const QMargins around(besideRing, besideRing, besideRing, besideRing);
        area->setGeometry(rect().marginsAdded(around));
        area->show();
        if (child) child->place(within(*area).marginsRemoved(around));
        own().focus.standsAt(area);
    }
    std::unique_ptr<Node> child;
    Canvas* area = nullptr;
};

class FocusAreaNode::Area : public Canvas {
public:
    Area(FocusAreaNode& node, QWidget* parent)
        : Canvas(node, parent) {
        setFocusPolicy(Qt::StrongFocus);
    }

private:
    void show(bool toBeSeen) {
        ringed = toBeSeen;
        update();
        const auto tell = node ? static_cast<FocusAreaNode*>(node)->own().shown : nullptr;
        if (tell) tell(toBeSeen);
    }
    void focusInEvent(QFocusEvent* event) override {
        show(event->reason() != Qt::MouseFocusReason && keyboardInUse());
    }
    void focusOutEvent(QFocusEvent*) override { show(false); }
    void paintEvent(QPaintEvent* event) override {
        Canvas::paintEvent(event);
        if (!ringed || !node || static_cast<FocusAreaNode*>(node)->own().shown || hasChosenRow(*node)) return;
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        paintLook(painter, rect(), {.border = theme::lavender, .radius = 24 + besideRing, .borderWidth = 2});
    }
    bool ringed = false;
};

void FocusAreaNode::makeArea() { area = new Area(*this, parent()->canvas()); }

} // namespace

std::unique_ptr<Node> FocusAreaSpec::create() const { return std::make_unique<FocusAreaNode>(); }
