#include "ui/kit/window.h"
#include "ui/kit/accessible.h"
#include "ui/kit/focus_ring.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/look.h"
#include "ui/kit/scroll.h"
#include "ui/kit/transition.h"

#include <QApplication>
#include <QCloseEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPointer>
#include <QStyleHints>
#include <QTimer>
#include <QWindow>
#include <algorithm>

static std::vector<Window*>& windows() {
    static std::vector<Window*> all;
    return all;
}

namespace {
// What follows a click in haste, such as the second half of a double click, is for what had the first.
// Whatever lies there by then, such as a field of the page that opened, isn't meant and gets no focus either.
class DoubleClicks : public QObject {
public:
    explicit DoubleClicks(Window& window)
        : QObject(&window)
        , window(window) {
        window.windowHandle()->installEventFilter(this);
    }

private:
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseButtonDblClick)
            return false;
        const auto* click = static_cast<QMouseEvent*>(event);
        QWidget* there = window.childAt(click->position().toPoint());
        if (!followsInHaste(*click)) pressed = there;
        last = {click->timestamp(), click->position()};
        return pressed != there;
    }
    bool followsInHaste(const QMouseEvent& click) const {
        const QStyleHints& hints = *QGuiApplication::styleHints();
        return last && click.timestamp() - last->time < quint64(hints.mouseDoubleClickInterval()) &&
               (click.position() - last->at).manhattanLength() <= hints.mouseDoubleClickDistance();
    }

    struct Click {
        quint64 time;
        QPointF at;
    };
    Window& window;
    QPointer<QWidget> pressed;
    std::optional<Click> last;
};
} // namespace

Window::Window(Element root) {
    theme::load();
    installAccessibility();
    keyboardInUse(); // watched from now on
    windows().push_back(this);
    setAttribute(Qt::WA_OpaquePaintEvent);
    setFocusPolicy(Qt::NoFocus);
    open([root](Leave) { return root; }, {.kind = LayerKind::page, .escapeLeaves = false});
    winId(); // makes the system's window
    new DoubleClicks(*this);
}

Window::~Window() {
    while (!layers.empty()) layers.pop_back();
    std::erase(windows(), this);
}

Window* Window::current() {
    for (Window* window : windows())
        if (window->isActiveWindow()) return window;
    return windows().empty() ? nullptr : windows().back();
}

// Notes and tips lie over the rest, and a cover over all.
static int rank(const Layer& layer) {
    if (layer.options.aboveCover) return 3;
    switch (layer.options.kind) {
    case LayerKind::cover: return 2;
    case LayerKind::note:
    case LayerKind::list:
    case LayerKind::tip: return 1;
    default: return 0;
    }
}

Leave Window::open(std::function<Element(Leave)> content, LayerOptions options) {
    Leave leave;
    PageTransition transition(*this, options.kind, true);
    auto layer = std::make_unique<Layer>(*this, std::move(options), [&](Leave own) {
        leave = own;
        return content(own);
    });
    Layer& opened = *layer;
    const auto place = std::find_if(layers.begin(), layers.end(), [&](const auto& other) {
        return rank(*other) > rank(opened) && !other->options.lasting;
    });
    layers.insert(place, std::move(layer));
    if (top() != &opened && rank(opened) != 1) giveFocus(*opened.widget());
    arrange();
    opened.layOutIfStale();
    if (top() == &opened) opened.focusFirst();
    const bool atField = focusWidget() && focusWidget()->focusPolicy() != Qt::ClickFocus;
    if (top() == &opened && opened.options.kind == LayerKind::page && atField)
        accessible::openedAtField(*opened.widget());
    transition.start();
    return leave;
}

void Window::close(Layer& layer) {
    const auto at =
        std::find_if(layers.begin(), layers.end(), [&](const auto& l) { return l.get() == &layer; });
    if (at == layers.end()) return;
    const bool wasTop = top() == &layer;
    const bool hadFocus = layer.widget()->isAncestorOf(focusWidget());
    PageTransition transition(*this, wasTop ? layer.options.kind : LayerKind::note, false);
    const auto gone = std::move(*at); // its flows end after the window is whole again
    layers.erase(at);
    // What it led to, such as the next question, gives the focus back to where it all began.
    for (const auto& next : layers)
        if (next && (next->focusBefore == gone->widget() || gone->widget()->isAncestorOf(next->focusBefore)))
            next->focusBefore = gone->focusBefore;
    arrange();
    if (wasTop || hadFocus) gone->restoreFocus();
    transition.start();
    if (gone->options.closed) gone->options.closed();
}

void Window::closeDialogs() {
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        if (!*layer || (*layer)->options.aboveCover) continue;
        const LayerKind kind = (*layer)->options.kind;
        if (kind == LayerKind::page) return;
        const bool isDialog = kind == LayerKind::dialog || kind == LayerKind::menu;
        if (isDialog && !(*layer)->mayLeave) (*layer)->leave();
    }
}

void Window::giveFocus(QWidget& to) {
    Layer* above = nullptr;
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        if (!*layer || rank(**layer) == 1) continue;
        QWidget* surface = (*layer)->widget();
        if (surface != &to && !surface->isAncestorOf(&to)) {
            above = layer->get();
            continue;
        }
        if (above)
            above->focusBefore = &to;
        else
            to.setFocus(Qt::OtherFocusReason);
        return;
    }
    to.setFocus(Qt::OtherFocusReason);
}

Layer* Window::top() const {
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer)
        if (*layer && rank(**layer) != 1) return layer->get();
    return nullptr;
}

int Window::bottomBarHeight() const {
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer)
        if (*layer && (*layer)->options.kind == LayerKind::page) return (*layer)->bottomBarHeight();
    return 0;
}

void Window::followAnchors() {
    for (const auto& layer : layers) layer->followAnchor();
}

void Window::layOutAll() {
    for (Window* window : windows())
        for (const auto& layer : window->layers) layer->layOutIfStale();
}

// What lies under a page or a cover isn't shown, and so neither painted nor built.
void Window::arrange() {
    // A layer that hides gives up the focus; who gets it is decided afterwards.
    const bool already = std::exchange(arranging, true);
    bool seen = true;
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        (*layer)->setShown(seen);
        if (seen) (*layer)->arrange();
        const LayerKind kind = (*layer)->options.kind;
        if (kind == LayerKind::page || kind == LayerKind::cover) seen = false;
    }
    for (const auto& layer : layers) layer->widget()->raise();
    arranging = already;
}

void Window::renewAll() {
    for (Window* window : windows()) window->renew();
}

void Window::renew() {
    for (const auto& layer : layers)
        if (layer->widget()->isVisibleTo(this)) layer->renew();
    arrange();
}

void Window::resizeEvent(QResizeEvent*) {
    QTimer::singleShot(200, this, [this, now = size()] { // not while somebody pulls at the window
        if (now == size()) glass.keep(now, devicePixelRatio());
    });
    if (isVisible()) renew(); // screens choose their arrangement by the width
}
void Window::showEvent(QShowEvent*) { renew(); }

void Window::paintGlass(QPainter& painter, const QRect& part) { glass.paint(painter, part, size()); }
void Window::closeEvent(QCloseEvent* event) {
    if (!mayClose || mayClose()) return event->accept();
    event->ignore();
}

void Window::paintEvent(QPaintEvent*) {} // the lowest page fills it

bool Window::takes(QKeyCombination keys) const {
    const Layer* layer = top();
    return layer && layer->takes(keys);
}

// A menu bar of the system leaves to the page or dialog on top what that has a use for.
bool Window::event(QEvent* event) {
    if (event->type() == QEvent::ShortcutOverride &&
        takes(static_cast<QKeyEvent*>(event)->keyCombination())) {
        event->accept();
        return true;
    }
    return QWidget::event(event);
}

void Window::keyPressEvent(QKeyEvent* event) {
    if (Layer* layer = top(); layer && layer->handleKey(*event)) return;
    // Whatever is open, the program can be quit.
    if (event->key() == Qt::Key_Q && event->modifiers() == Qt::ControlModifier)
        return QCoreApplication::postEvent(qApp, new QEvent(QEvent::Quit));
    QWidget::keyPressEvent(event);
}

static QPoint middleOf(const QWidget& widget) {
    return widget.mapTo(widget.window(), widget.rect().center());
}
void Window::rememberPlaceOf(const QWidget& focused) { focusWasAt = middleOf(focused); }

// In the order in which things stand on the screen, then to what a short message offers, and never to a layer
// beneath.
bool Window::focusNextPrevChild(bool next) {
    if (arranging) return false;
    Layer* layer = top();
    auto all = layer ? layer->focusable() : std::vector<QWidget*>();
    for (auto note = layers.rbegin(); note != layers.rend() && note->get() != layer; ++note) {
        if (!*note || (*note)->options.kind != LayerKind::note) continue;
        std::ranges::copy((*note)->focusable(), std::back_inserter(all));
        if (!(*note)->widget()->isAncestorOf(focusWidget())) (*note)->focusBefore = focusWidget();
    }
    if (all.empty()) return false;
    const int count = int(all.size());
    // From a page that has the focus as a whole, to the first control on it.
    const auto now = std::ranges::find_if(all, [here = focusWidget()](const QWidget* stop) {
        return here && (stop == here || here->isAncestorOf(stop));
    });
    const bool isOnStop = now != all.end() && *now == focusWidget();
    const int from = int(now - all.begin()) - (next && !isOnStop ? 1 : 0);
    QWidget* to = all[size_t((from + (next ? 1 : -1) + count) % count)];
    if (!focusWidget() && !focusWasAt.isNull())
        to = *std::ranges::min_element(all, {}, [this](const QWidget* stop) {
            return (middleOf(*stop) - focusWasAt).manhattanLength();
        });
    to->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    bringIntoView(*to);
    return true;
}
