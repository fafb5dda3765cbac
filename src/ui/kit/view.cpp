#include "ui/kit/view.h"
#include "ui/kit/box.h"
#include "ui/kit/messages.h"
#include "ui/kit/node.h"
#include "ui/kit/window.h"

#include <QCoreApplication>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <vector>

// Collects the views that want to be built again and does so once, at the end of the turn.
class Refresher {
public:
    static Refresher& one() {
        static Refresher refresher;
        return refresher;
    }
    void add(View* view) {
        if (std::find(waiting.begin(), waiting.end(), view) != waiting.end()) return;
        if (waiting.empty()) QTimer::singleShot(0, QCoreApplication::instance(), [this] { run(); });
        waiting.push_back(view);
    }
    // It was just built, or it goes.
    void forget(View* view) {
        std::erase(building, view);
        if (const auto at = std::find(waiting.begin(), waiting.end(), view); at != waiting.end())
            *at = nullptr;
    }

private:
    void run();
    std::vector<View*> waiting, building;
};

class ViewNode : public Node {
public:
    ~ViewNode() override {
        child.reset(); // while the state that its callbacks use still stands
        if (view) view->node = nullptr;
    }
    void rebuild() {
        Refresher::one().forget(view.get());
        Element built;
        try {
            built = view->build();
        } catch (...) {
            friendlyError(std::current_exception());
            if (child) return; // better what stood there than nothing
        }
        update(child, built, this);
    }
    int depth() const {
        int depth = 0;
        for (const Node* n = this; n; n = n->parent()) ++depth;
        return depth;
    }

private:
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void paint(QPainter& painter, const QRect& clip) override { paintChildren(*this, painter, clip); }
    void apply(const Spec& now, const Spec* before) override {
        const auto& wanted = static_cast<const ViewSpec&>(now);
        if (before && static_cast<const ViewSpec*>(before)->type != wanted.type) {
            child.reset();
            view->node = nullptr;
            view.reset();
        }
        if (!view) {
            view = wanted.make();
            view->node = this;
        } else if (wanted.renew) {
            wanted.renew(*view);
        }
        rebuild();
    }
    QSize doMeasure(int maxWidth) override { return child ? child->measure(maxWidth) : QSize(0, 0); }
    void doPlace() override {
        if (child) child->place(rect());
    }

    std::unique_ptr<View> view;
    std::unique_ptr<Node> child;
};

void Refresher::run() {
    building.swap(waiting);
    waiting.clear();
    std::erase_if(building, [](View* v) { return !v || !v->node; });
    // Outer views first: they build the inner ones along, which are then no longer in `building`.
    std::vector<std::pair<int, View*>> order;
    for (View* view : building) order.emplace_back(view->node->depth(), view);
    std::sort(order.begin(), order.end());
    for (const auto& [depth, view] : order) {
        if (std::find(building.begin(), building.end(), view) == building.end()) continue;
        // A page that is covered is built again when it is seen again.
        if (view->node->canvas()->isVisible()) view->node->rebuild();
    }
    building.clear();
    Window::layOutAll();
}

std::unique_ptr<Node> ViewSpec::create() const { return std::make_unique<ViewNode>(); }

View::~View() { Refresher::one().forget(this); }

void View::refresh() {
    if (node) Refresher::one().add(this);
}

bool View::isSeen() const { return node && node->canvas() && node->canvas()->isVisible(); }

int View::windowWidth() const {
    const QWidget* canvas = node ? node->canvas() : nullptr;
    return canvas ? canvas->window()->width() : 0;
}

int View::windowHeight() const {
    const QWidget* canvas = node ? node->canvas() : nullptr;
    return canvas ? canvas->window()->height() : 0;
}

void View::start(Task<> flow) { startFlow(std::move(flow)); }

void View::tellProblem() {
    perform([] { throw; });
}

static Task<> watched(Task<> flow) {
    QString problem;
    try {
        co_await flow;
    } catch (const Gone&) {
    } catch (...) {
        problem = friendlyError(std::current_exception());
    }
    if (!problem.isEmpty()) snack(problem);
}
void startFlow(Task<> flow) { watched(std::move(flow)); }

void perform(const Action& wanted) {
    const Action act = wanted; // it may replace the screen that it stands on
    try {
        if (act) act();
    } catch (const Gone&) {
    } catch (...) {
        snack(friendlyError(std::current_exception()));
    }
}
