#include "ui/kit/scroll.h"
#include "ui/kit/box.h"
#include "ui/kit/scroll_node.h"
#include "ui/kit/theme.h"
#include "ui/kit/tooltip.h"
#include "ui/kit/window.h"

#include <QLineEdit>
#include <QPainter>
#include <QWheelEvent>
#include <algorithm>

class Hairline : public QWidget {
public:
    using QWidget::QWidget;

private:
    void paintEvent(QPaintEvent*) override { QPainter(this).fillRect(rect(), theme::color(theme::line)); }
};

// Shows what part is seen, and moves it when dragged.
class ScrollNode::Bar : public QWidget {
public:
    Bar(ScrollNode& scroll, QWidget* parent)
        : QWidget(parent)
        , scroll(scroll) {
        setCursor(Qt::ArrowCursor);
    }

private:
    bool sideways() const { return scroll.own().sideways; }
    int track() const { return sideways() ? width() : height(); }
    double along(const QPointF& p) const { return sideways() ? p.x() : p.y(); }
    QRectF thumb() const {
        const double share = double(track()) / std::max(1, scroll.length);
        const double size = std::max(32.0, track() * share);
        const double from = scroll.furthest() ? (track() - size) * scroll.at / scroll.furthest() : 0;
        return sideways() ? QRectF(from, 3, size, 6) : QRectF(3, from, 6, size);
    }
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(theme::color(theme::at(held || underMouse() ? 0.45 : 0.2, theme::white)));
        painter.drawRoundedRect(thumb(), 3, 3);
    }
    void enterEvent(QEnterEvent*) override { update(); }
    void leaveEvent(QEvent*) override { update(); }
    void mousePressEvent(QMouseEvent* event) override {
        const QRectF knob = thumb();
        const double pos = along(event->position()), from = sideways() ? knob.x() : knob.y(),
                     size = sideways() ? knob.width() : knob.height();
        held = true;
        grip = pos >= from && pos <= from + size ? pos - from : size / 2;
        mouseMoveEvent(event);
    }
    void mouseMoveEvent(QMouseEvent* event) override {
        if (!held) return;
        const QRectF knob = thumb();
        const double room = track() - (sideways() ? knob.width() : knob.height());
        if (room > 0) scroll.moveTo(int((along(event->position()) - grip) / room * scroll.furthest()));
    }
    void mouseReleaseEvent(QMouseEvent*) override {
        held = false;
        update();
    }
    ScrollNode& scroll;
    double grip = 0;
    bool held = false;
};

class ScrollNode::Viewport : public Canvas {
public:
    Viewport(ScrollNode& scroll, QWidget* parent)
        : Canvas(scroll, parent)
        , scroll(scroll) {}

private:
    void paintEvent(QPaintEvent*) override {}
    void wheelEvent(QWheelEvent* event) override {
        if (!node || scroll.furthest() == 0) return event->ignore();
        const bool sideways = scroll.own().sideways;
        const bool across = event->modifiers() & Qt::ShiftModifier; // how an ordinary mouse moves sideways
        const auto part = [&](QPoint p) { return sideways && p.x() ? p.x() : p.y(); };
        const bool isSideways = across || event->pixelDelta().x() || event->angleDelta().x();
        if (sideways ? !isSideways : across) return event->ignore();
        const int exact = part(event->pixelDelta()), notch = part(event->angleDelta());
        const int from = exact ? scroll.at : scroll.target(), to = from - (exact ? exact : notch);
        // At its end it leaves the wheel to the area around it.
        if (std::clamp(to, 0, scroll.furthest()) == from) return event->ignore();
        scroll.moveTo(to, !exact);
    }
    ScrollNode& scroll;
};

ScrollNode::ScrollNode() {
    glide.setEasingCurve(QEasingCurve::OutCubic);
    QObject::connect(&glide, &QVariantAnimation::valueChanged, [this](const QVariant& value) {
        at = std::clamp(value.toInt(), 0, furthest());
        shift();
        Window::layOutAll(); // rows that came into view may be higher than thought
    });
}

ScrollNode::~ScrollNode() {
    if (link && link->node == this) link->node = nullptr;
    glide.stop();
    child.reset();
    delete bar;
    page->node = nullptr;
    Canvas::release(viewport);
}

QWidget* ScrollNode::widget() const { return page; }
void ScrollNode::visit(const std::function<void(Node&)>& see) const {
    if (child) see(*child);
}
int ScrollNode::furthest() const {
    return std::max(0, length - (own().sideways ? viewport->width() : viewport->height()));
}
QRect ScrollNode::seen() const {
    return own().sideways ? QRect(QPoint(at, 0), viewport->size()) : QRect(QPoint(0, at), viewport->size());
}

void ScrollNode::apply(const Spec& now, const Spec*) {
    const auto& wanted = static_cast<const ScrollSpec&>(now);
    if (!viewport) {
        viewport = new Viewport(*this, parent()->canvas());
        page = new Canvas(*this, viewport);
        bar = new Bar(*this, viewport);
        if (wanted.lined) above = new Hairline(viewport), below = new Hairline(viewport);
    }
    viewport->setObjectName(wanted.name);
    if (wanted.scroller && wanted.scroller->link != link) {
        if (link && link->node == this) link->node = nullptr;
        link = wanted.scroller->link;
        link->node = this;
    }
    update(child, wanted.child, this);
}

QSize ScrollNode::doMeasure(int maxWidth) {
    if (!child) return {0, 0};
    const QSize all = child->measure(own().sideways ? QWIDGETSIZE_MAX / 2 : maxWidth);
    return {own().sideways ? std::min(all.width(), maxWidth) : maxWidth, all.height()};
}

static QPoint placeOf(const Node& node, const QWidget& page) {
    return node.parent()->canvas()->mapTo(&page, node.rect().topLeft());
}

void ScrollNode::hold(const QString& name) {
    if (const Node* node = findNamed(*this, name)) held = {name, placeOf(*node, *page).y()};
}

void ScrollNode::doPlace() {
    viewport->setGeometry(rect());
    viewport->show();
    const QSize all = child ? child->measure(own().sideways ? QWIDGETSIZE_MAX / 2 : rect().width()) : QSize();
    const QSize size = own().sideways ? QSize(std::max(all.width(), rect().width()), rect().height())
                                      : QSize(rect().width(), std::max(all.height(), rect().height()));
    length = own().sideways ? all.width() : all.height();
    at = std::clamp(at, 0, furthest() + beyond);
    page->resize(size);
    page->show();
    if (child) child->place(QRect(QPoint(0, 0), size));
    if (const auto was = std::exchange(held, std::nullopt))
        if (const Node* node = findNamed(*this, was->first))
            keepInPlace(std::max(-at, placeOf(*node, *page).y() - was->second));
    beyond = std::max(0, at - furthest());
    if (beyond) length = at + rect().height();
    bar->setGeometry(own().sideways ? QRect(0, rect().height() - 12, rect().width(), 12)
                                    : QRect(rect().width() - 12, 0, 12, rect().height()));
    bar->setVisible(furthest() > 0);
    if (above) {
        above->setGeometry(0, 0, rect().width(), 1);
        below->setGeometry(0, rect().height() - 1, rect().width(), 1);
        above->raise(), below->raise();
    }
    bar->raise();
    shift();
}

void ScrollNode::shift() {
    page->move(own().sideways ? QPoint(-at, 0) : QPoint(0, -at));
    if (above) above->setVisible(at > 0), below->setVisible(at < furthest());
    viewport->update(); // whole: a region of many parts is painted slowly
    for (const auto& [list, moved] : std::vector(lists)) moved();
    if (auto* window = dynamic_cast<Window*>(page->window())) window->followAnchors();
}

int ScrollNode::target() const {
    return glide.state() == QVariantAnimation::Running ? glide.endValue().toInt() : at;
}

void ScrollNode::moveTo(int offset, bool smoothly) {
    offset = std::clamp(offset, 0, furthest());
    if (offset != at) hideTip();
    glide.stop();
    const int time = theme::duration(160);
    if (smoothly && time) {
        glide.setDuration(time);
        glide.setStartValue(at);
        glide.setEndValue(offset);
        return glide.start();
    }
    at = offset;
    shift();
    Window::layOutAll();
}

void ScrollNode::keepInPlace(int grownAbove) {
    at += grownAbove;
    if (glide.state() == QVariantAnimation::Running) {
        glide.setStartValue(glide.startValue().toInt() + grownAbove);
        glide.setEndValue(glide.endValue().toInt() + grownAbove);
    }
}

void ScrollNode::reveal(const QRect& part) {
    const int from = own().sideways ? part.left() : part.top(),
              size = own().sideways ? part.width() : part.height();
    const int room = own().sideways ? viewport->width() : viewport->height();
    constexpr int margin = 16;
    // Something longer than the view, such as a whole list, is seen already when it fills half of it.
    const int seen = std::min(from + size, at + room) - std::max(from, at);
    if (size > room && 2 * seen >= room) return;
    if (from - margin < at || size > room)
        moveTo(from - margin, true);
    else if (from + size + margin > at + room)
        moveTo(from + size + margin - room, true);
}

void ScrollNode::attach(Node* list, std::function<void()> moved) {
    lists.emplace_back(list, std::move(moved));
}
void ScrollNode::detach(Node* list) {
    std::erase_if(lists, [list](const auto& l) { return l.first == list; });
}

std::unique_ptr<Node> ScrollSpec::create() const { return std::make_unique<ScrollNode>(); }

Scroller::Scroller()
    : link(std::make_shared<Link>()) {}
int Scroller::offset() const { return link->node ? link->node->offset() : 0; }
void Scroller::to(int offset, bool smoothly) {
    if (link->node) link->node->moveTo(offset, smoothly);
}

static void revealIn(ScrollNode& scroll, const Node& node, const QRect& part) {
    const QPoint at = node.parent()->canvas()->mapTo(scroll.canvas(), part.topLeft());
    scroll.reveal(QRect(at, part.size()));
}
void Scroller::reveal(const QString& name) {
    if (!link->node) return;
    if (const Node* node = findNamed(*link->node, name)) revealIn(*link->node, *node, node->rect());
}
void Scroller::hold(const QString& name) {
    if (link->node) link->node->hold(name);
}
static const Node* findSaying(const Node& in, const QString& words) {
    const Node* found = nullptr;
    in.visit([&](Node& child) {
        if (found) return;
        const auto* press = dynamic_cast<const PressSpec*>(&child.spec());
        const QString text = press ? press->frameLabel : child.shownText();
        found = text.contains(words, Qt::CaseInsensitive) ? &child : findSaying(child, words);
    });
    return found;
}
void Scroller::toWords(const QString& words) {
    const Node* node = link->node ? findSaying(*link->node, words) : nullptr;
    if (!node) return;
    constexpr int above = 40; // a field's label, and the edge of its panel
    const QPoint at = node->parent()->canvas()->mapTo(link->node->canvas(), node->rect().topLeft());
    link->node->moveTo(at.y() - above, true);
}
void Scroller::revealRow(const QString& list, int row) {
    if (!link->node) return;
    const Node* node = findNamed(*link->node, list);
    if (const auto* rows = dynamic_cast<const RowPlaces*>(node))
        revealIn(*link->node, *node, rows->placeOf(row));
}

void bringIntoView(QWidget& control) {
    QWidget* widget = &control;
    while (widget && !dynamic_cast<Canvas*>(widget)) widget = widget->parentWidget();
    const auto* canvas = static_cast<Canvas*>(widget);
    if (!canvas || !canvas->node) return;
    // What answers to the typing, such as the change, stands below the field.
    const QSize size = canvas->size() + QSize(0, qobject_cast<QLineEdit*>(&control) ? theme::scaled(24) : 0);
    for (auto* scroll = canvas->node->ancestor<ScrollNode>(); scroll; scroll = scroll->ancestor<ScrollNode>())
        scroll->reveal(QRect(canvas->mapTo(scroll->canvas(), QPoint(0, 0)), size));
}
