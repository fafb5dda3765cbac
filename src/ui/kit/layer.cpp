#include "ui/kit/keys.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/neighbours.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/scroll_node.h"
#include "ui/kit/staying.h"
#include "ui/kit/theme.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QPainter>
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <QTimer>
#include <algorithm>

// Takes no focus and covers no more than itself.
static bool floats(LayerKind kind) {
    return kind == LayerKind::note || kind == LayerKind::tip || kind == LayerKind::list;
}

// What stays free beside a dialog, on both sides together.
static constexpr int besideDialog = 40;

// Covers the window, so that nothing beneath can be pressed; notes and tips cover no more than themselves.
class Layer::Surface : public Canvas {
public:
    Surface(Layer& layer, Window& window)
        : Canvas(layer, &window)
        , window(window)
        , options(layer.options) {
        if (!floats(options.kind)) setFocusPolicy(Qt::ClickFocus);
        if (options.kind == LayerKind::tip) setAttribute(Qt::WA_TransparentForMouseEvents);
        if (opaque()) setAttribute(Qt::WA_OpaquePaintEvent);
    }
    bool opaque() const { return options.kind == LayerKind::page || options.kind == LayerKind::cover; }
    bool veils() const { return options.kind == LayerKind::dialog || options.kind == LayerKind::drawer; }

private:
    Layer* layer() const { return static_cast<Layer*>(node); }
    void paintEvent(QPaintEvent* event) override {
        {
            QPainter painter(this);
            if (opaque()) window.paintGlass(painter, event->rect());
            if (veils()) painter.fillRect(event->rect(), QColor(0, 0, 0, 138));
        }
        Canvas::paintEvent(event);
    }
    void mousePressEvent(QMouseEvent* event) override {
        const bool beside =
            layer() && layer()->child && !layer()->child->rect().contains(event->position().toPoint());
        if (!beside || !(veils() || options.kind == LayerKind::menu)) return;
        layer()->askToLeave();
        if (options.inBar) pressNeighbour(event->position().toPoint());
    }
    // Once this menu has gone.
    void pressNeighbour(QPoint at) {
        setAttribute(Qt::WA_TransparentForMouseEvents); // to see what lies beneath
        auto* other = dynamic_cast<PressWidget*>(window.childAt(at));
        if (!other || !options.anchor || other == options.anchor) return;
        if (other->parentWidget() == options.anchor->parentWidget())
            QTimer::singleShot(0, other, [other] { other->activate(); });
    }
    Window& window;
    const LayerOptions options;
};

Layer::Layer(Window& window, LayerOptions wanted, const std::function<Element(Leave)>& content)
    : options(std::move(wanted))
    , window(window)
    , self(std::make_shared<Layer*>(this)) {
    if (!floats(options.kind)) focusBefore = window.focusWidget();
    surface = new Surface(*this, window);
    element = content(Leave(self));
    update(child, element, this);
}

Layer::~Layer() {
    self.reset();
    child.reset();
    Canvas::release(surface);
}

void Layer::visit(const std::function<void(Node&)>& see) const {
    if (child) see(*child);
}

void Layer::followAnchor() {
    if (options.kind == LayerKind::list) arrange();
}

void Layer::renew() { update(child, element, this); }

void Layer::layoutWanted() {
    if (std::exchange(layoutPending, true)) return;
    QTimer::singleShot(0, surface, [this, alive = std::weak_ptr(self)] {
        if (!alive.expired()) layOutIfStale();
    });
}

void Layer::layOutIfStale() {
    if (!child || !surface || arranging) return; // what is wanted meanwhile comes afterwards
    // Building while laying out can change a size once more.
    for (int round = 0; round < 4 && layoutPending; ++round) {
        layoutPending = false;
        arrange();
    }
    if (std::exchange(layoutPending, false)) layoutWanted();
}

void Layer::arrange() {
    const QRect all = within(window);
    // Before the window is shown for the first time nobody knows its size.
    if (!child || !window.testAttribute(Qt::WA_WState_Created)) return;
    const QScopedValueRollback whole(arranging, true);
    if (floats(options.kind)) {
        const QSize size = child->measure(all.width() - besideDialog);
        surface->setGeometry(placeFor(size));
        child->place(QRect(QPoint(0, 0), surface->size()));
    } else {
        surface->setGeometry(all);
        const bool fills = options.kind == LayerKind::page || options.kind == LayerKind::cover;
        child->place(fills ? all : placeFor(child->measure(all.width() - besideDialog)));
    }
    place(all);
}

QRect Layer::placeFor(QSize size) const {
    const QRect all = within(window);
    if (options.kind == LayerKind::drawer) return QRect(0, 0, size.width(), all.height());
    if (options.high)
        return QRect(QPoint((all.width() - size.width()) / 2, 60),
                     size.boundedTo({all.width() - besideDialog, std::min(620, all.height() - 80)}));
    size = size.boundedTo(all.size() - QSize(besideDialog, besideDialog));
    if (options.kind == LayerKind::note)
        return QRect(QPoint((all.width() - size.width()) / 2,
                            all.height() - size.height() - 24 - window.bottomBarHeight()),
                     size);
    if (options.at)
        return QRect(QPoint(std::clamp(options.at->x(), 8, std::max(8, all.width() - size.width() - 8)),
                            std::clamp(options.at->y(), 8, std::max(8, all.height() - size.height() - 8))),
                     size);
    if (!options.anchor || !options.anchor->isVisible())
        return QRect(QPoint((all.width() - size.width()) / 2, (all.height() - size.height()) / 2), size);
    // Below what it hangs from, or above it where there is no room.
    const QRect from(options.anchor->mapTo(&window, QPoint(0, 0)), options.anchor->size());
    const bool below =
        from.bottom() + 6 + size.height() <= all.bottom() - 8 || from.top() < size.height() + 14;
    const int y = below ? from.bottom() + 6 : from.top() - 6 - size.height();
    const int x = options.kind == LayerKind::tip ? from.center().x() - size.width() / 2 : from.left();
    return QRect(QPoint(std::clamp(x, 8, std::max(8, all.width() - size.width() - 8)),
                        std::clamp(y, 8, std::max(8, all.height() - size.height() - 8))),
                 size);
}

int Layer::bottomBarHeight() const {
    const Node* bar = findNamed(*this, bottomBarName);
    return bar ? bar->rect().height() : 0;
}

void Layer::setShown(bool shown) {
    if (surface->isVisibleTo(&window) == shown) return;
    if (shown)
        renew(); // nothing is built for a page that nobody sees
    else
        letGoOfFocus(*surface);
    surface->setVisible(shown);
}

void Layer::leave() {
    if (std::exchange(leaving, true)) return;
    // Not within the event that closes it: what was pressed stands on this layer.
    QTimer::singleShot(0, &window, [this, alive = std::weak_ptr(self), &window = window] {
        if (!alive.expired()) window.close(*this);
    });
}

bool isLeaving(const Node& node) {
    const Layer* layer = node.ancestor<Layer>();
    return layer && layer->isLeaving();
}

void Layer::askToLeave() {
    if (!mayLeave) return leave();
    if (!std::exchange(asking, true)) startFlow(question());
}
Task<> Layer::question() {
    const std::weak_ptr alive = self;
    const auto answered = qScopeGuard([this, alive] {
        if (!alive.expired()) asking = false;
    });
    const bool yes = co_await mayLeave();
    if (yes && !alive.expired()) leave();
}

std::vector<QWidget*> Layer::focusable() const {
    std::vector<QWidget*> found;
    collectStops(*this, found);
    return found;
}

// The page that stands there among others, if there are any.
static QWidget* pageWithin(const Node& in) {
    QWidget* found = nullptr;
    in.visit([&](Node& child) {
        if (found) return;
        const auto* page = dynamic_cast<const StayingSpec*>(&child.spec());
        found = page && page->shown && !page->title.isEmpty() ? child.widget() : pageWithin(child);
    });
    return found;
}

void Layer::focusFirst() {
    QWidget* now = window.focusWidget();
    if (now && now != surface && surface->isAncestorOf(now)) return; // a field that asked for it
    QWidget* page = pageWithin(*this);
    (page ? page : surface)->setFocus(Qt::OtherFocusReason);
}
void Layer::restoreFocus() {
    Layer* top = window.top();
    if (focusBefore && focusBefore->isVisible() && top &&
        (top->surface == focusBefore || top->surface->isAncestorOf(focusBefore)))
        focusBefore->setFocus(Qt::OtherFocusReason);
    else if (top)
        top->focusFirst();
}

static bool offer(const Node& to, QKeyEvent& event) {
    if (!to.isReachable()) return false;
    bool taken = false;
    to.visit([&](Node& child) { taken = taken || offer(child, event); });
    if (taken) return true;
    const auto* keys = dynamic_cast<const KeysNode*>(&to);
    return keys && keys->handle(event);
}

// The area that the keys scroll: the one around what has the focus, else the largest.
static void findScrolling(const Node& in, const QWidget* focused, ScrollNode*& best) {
    const auto size = [](const ScrollNode& area) { return area.rect().width() * area.rect().height(); };
    in.visit([&](Node& child) {
        auto* area = dynamic_cast<ScrollNode*>(&child);
        if (area && !area->isSideways() && area->furthest() > 0) {
            const bool around = focused && area->canvas()->isAncestorOf(focused);
            const bool bestIsAround = best && focused && best->canvas()->isAncestorOf(focused);
            if (!best || around || (!bestIsAround && size(*area) > size(*best))) best = area;
        }
        findScrolling(child, focused, best);
    });
}
bool Layer::scrollBy(const QKeyEvent& event) {
    ScrollNode* area = nullptr;
    findScrolling(*this, window.focusWidget(), area);
    if (!area || event.modifiers() & ~Qt::KeypadModifier) return false;
    const int page = area->seen().height() - 60;
    const auto move = [&](int to) { return area->moveTo(to, true), true; };
    switch (event.key()) {
    case Qt::Key_PageDown: return move(area->target() + page);
    case Qt::Key_PageUp: return move(area->target() - page);
    case Qt::Key_Down: return move(area->target() + 60);
    case Qt::Key_Up: return move(area->target() - 60);
    case Qt::Key_Home: return move(0);
    case Qt::Key_End: return move(area->furthest());
    default: return false;
    }
}

static void findLists(const Node& in, const QWidget& from, std::vector<const QWidget*>& found) {
    in.visit([&](Node& child) {
        const auto* area = dynamic_cast<const ScrollNode*>(&child);
        if (area && !area->isSideways() && !area->canvas()->isAncestorOf(&from))
            return found.push_back(area->canvas());
        findLists(child, from, found);
    });
}
// Down in a search field leads to what was found, in the list below it.
bool Layer::goToList(const QKeyEvent& event) {
    const auto* field = qobject_cast<QLineEdit*>(window.focusWidget());
    if (!field || event.key() != Qt::Key_Down || event.modifiers() & ~Qt::KeypadModifier) return false;
    std::vector<const QWidget*> lists;
    findLists(*this, *field, lists);
    const auto stops = focusable();
    const auto isFound = [&](const QWidget* stop) {
        const auto holds = [stop](const QWidget* list) { return list->isAncestorOf(stop); };
        return std::ranges::any_of(lists, holds);
    };
    const auto first = std::find_if(std::ranges::find(stops, field), stops.end(), isFound);
    if (first == stops.end()) return false;
    (*first)->setFocus(Qt::TabFocusReason);
    bringIntoView(**first);
    return true;
}

bool Layer::takes(QKeyCombination keys) const {
    QKeyEvent event(QEvent::ShortcutOverride, keys.key(), keys.keyboardModifiers());
    return offer(*this, event);
}

bool Layer::handleKey(QKeyEvent& event) {
    if (leaving) return true;
    // Whoever holds Return down answers one question, not the next one too.
    if (event.isAutoRepeat() && (event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter)) return true;
    if (offer(*this, event) || goToList(event) || scrollBy(event)) return true;
    if (event.key() != Qt::Key_Escape || !options.escapeLeaves || options.kind == LayerKind::cover)
        return false;
    askToLeave();
    return true;
}

void Leave::operator()() const {
    if (const auto open = layer.lock()) (*open)->leave();
}
void Leave::ask(std::function<Task<bool>()> mayLeave) const {
    if (const auto open = layer.lock()) (*open)->mayLeave = std::move(mayLeave);
}
Leave openLayer(std::function<Element(Leave)> content, LayerOptions options) {
    return Window::current()->open(std::move(content), std::move(options));
}
