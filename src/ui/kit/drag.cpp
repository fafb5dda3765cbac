#include "ui/kit/drag.h"
#include "l10n/l10n.h"
#include "ui/kit/in_place.h"
#include "ui/kit/layout.h"
#include "ui/kit/menu.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/scroll_node.h"
#include "ui/kit/text.h"
#include "ui/kit/theme.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QTimer>

namespace {

class DropNode : public Wrapper {
public:
    static std::vector<DropNode*>& all() {
        static std::vector<DropNode*> all;
        return all;
    }
    DropNode() { all().push_back(this); }
    ~DropNode() override { std::erase(all(), this); }

    const DropSpec& own() const { return static_cast<const DropSpec&>(spec()); }
    void light(bool on) {
        if (std::exchange(lit, on) == on) return;
        wrap(own().content(lit));
    }
    bool liesUnder(QPoint global) const {
        const QWidget* on = canvas();
        const QPoint at = on->mapFromGlobal(global);
        return on->isVisible() && rect().contains(at) && on->visibleRegion().contains(at);
    }

private:
    void apply(const Spec&, const Spec*) override { wrap(own().content(lit)); }
    bool lit = false;
};

// One thing on its way, from being picked up until it is dropped.
class Drag : public QObject {
public:
    Drag(PressWidget& control, const Draggable& wanted, QPoint pointer)
        : QObject(control.window())
        , source(&control)
        , what(wanted.what)
        , start(pointer) {
        picture = new QWidget(control.window());
        picture->setAttribute(Qt::WA_TransparentForMouseEvents);
        picture->installEventFilter(this);
        take(control, wanted, pointer);
        picture->show();
        picture->raise();
        control.setDragged(true);
        QApplication::setOverrideCursor(Qt::ClosedHandCursor);
        qApp->installEventFilter(this);
        connect(&scrolling, &QTimer::timeout, this, [this] { scrollAtEdge(); });
        scrolling.start(16);
        moveTo(pointer);
    }
    ~Drag() override {
        QApplication::restoreOverrideCursor();
        delete picture;
    }

private:
    // What it looks like, at its own width or laid out at another.
    void take(PressWidget& control, const Draggable& wanted, QPoint pointer) {
        Node* node = control.node;
        if (wanted.wholeRow)
            if (auto* row = node->ancestor<DropNode>()) node = row;
        QWidget* on = node->parent()->canvas();
        const QRect stands = node->rect();
        if (wanted.pictureWidth > 0) {
            const QSize size(wanted.pictureWidth, node->measure(wanted.pictureWidth).height());
            node->place(QRect(stands.topLeft(), size));
            shown = control.grab();
            node->place(stands);
        } else {
            shown = wanted.wholeRow ? on->grab(stands) : control.grab();
        }
        const QPoint pressed = on->mapFromGlobal(pointer) - stands.topLeft();
        const QSizeF size = shown.deviceIndependentSize();
        grip = QPoint(int(pressed.x() * size.width() / std::max(1, stands.width())), pressed.y());
        picture->resize(size.toSize());
    }

    void moveTo(QPoint global) {
        pointer = global;
        moved |= (global - start).manhattanLength() > 6;
        picture->move(picture->parentWidget()->mapFromGlobal(global) - grip);
        DropNode* under = nullptr;
        for (DropNode* node : DropNode::all()) {
            if (!node->liesUnder(global) || !node->own().accepts || !node->own().accepts(what)) continue;
            const auto area = [](Node* n) { return qint64(n->rect().width()) * n->rect().height(); };
            if (!under || area(node) < area(under)) under = node;
        }
        for (DropNode* node : std::vector(DropNode::all())) node->light(node == under);
        target = under;
    }

    // A board that is wider than the window moves along when something is held at its edge.
    void scrollAtEdge() {
        if (!source) return end(false);
        for (Node* node = source->node; node; node = node->parent()) {
            auto* scroll = dynamic_cast<ScrollNode*>(node);
            if (!scroll) continue;
            const QWidget* page = static_cast<Node*>(scroll)->canvas();
            const QRect seen = scroll->seen();
            const QPoint at = page->mapFromGlobal(pointer);
            const bool sideways = scroll->isSideways();
            const int from = sideways ? at.x() - seen.left() : at.y() - seen.top();
            const int to = sideways ? seen.right() - at.x() : seen.bottom() - at.y();
            constexpr int edge = 48;
            const int by = from < edge ? -(edge - from) / 4 : to < edge ? (edge - to) / 4 : 0;
            if (by == 0 || std::min(from, to) < -edge) continue;
            scroll->moveTo(scroll->offset() + by);
            moveTo(pointer);
        }
    }

    bool eventFilter(QObject* object, QEvent* event) override {
        if (object == picture && event->type() == QEvent::Paint) {
            QPainter painter(picture);
            painter.setOpacity(0.92);
            painter.setRenderHint(QPainter::Antialiasing);
            painter.setPen(Qt::NoPen);
            painter.setBrush(theme::color(theme::raised));
            painter.drawRoundedRect(picture->rect(), 18, 18);
            painter.drawPixmap(0, 0, shown);
            return true;
        }
        // The window itself needs its events, to know which buttons are down.
        if (!object->isWidgetType()) return false;
        switch (event->type()) {
        case QEvent::MouseMove:
            moveTo(static_cast<QMouseEvent*>(event)->globalPosition().toPoint());
            return true;
        case QEvent::MouseButtonRelease:
            moveTo(static_cast<QMouseEvent*>(event)->globalPosition().toPoint());
            end(true);
            return true;
        case QEvent::KeyPress:
        case QEvent::ShortcutOverride:
            if (static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape) end(false);
            return true;
        default: return false;
        }
    }

    void end(bool drop) {
        qApp->removeEventFilter(this);
        scrolling.stop();
        picture->hide();
        if (source) source->setDragged(false);
        const auto dropped = drop && target ? target->own().dropped : nullptr;
        for (DropNode* node : std::vector(DropNode::all())) node->light(false);
        deleteLater();
        if (!moved && drop && source) return source->activate(); // just a slow click
        if (dropped) perform([dropped, what = what] { dropped(what); });
    }

    QPointer<PressWidget> source;
    QWidget* picture = nullptr;
    QPixmap shown;
    QString what;
    QPoint start, grip, pointer;
    bool moved = false;
    DropNode* target = nullptr;
    QTimer scrolling;
};

} // namespace

bool startDrag(PressWidget& control, const Draggable& what, QPoint pointer) {
    if (!control.node || !control.isVisible()) return false;
    new Drag(control, what, pointer);
    return true;
}

Element reorderable(const QString& name, int count, std::function<Element(int, Element)> row,
                    std::function<void(int, int)> moved, int gap) {
    const auto placeIn = [name](const QString& what) {
        return what.startsWith(name + ":") ? what.mid(name.size() + 1).toInt() : -1;
    };
    Elements rows;
    for (int i = 0; i < count; ++i) {
        const auto menu = [=] {
            showMenu({MenuItem(
                          tr("Move up"), [=] { moved(i, i - 1); }, "arrow_upward")
                          .enabled(i > 0),
                      MenuItem(
                          tr("Move down"), [=] { moved(i, i + 1); }, "arrow_downward")
                          .enabled(i < count - 1)});
        };
        const Press handle = press(icon("drag_indicator", 20, theme::secondary))
                                 .look({.radius = 8})
                                 .padding(4)
                                 .tip(tr("Move"))
                                 .draggable({.what = QString("%1:%2").arg(name).arg(i), .wholeRow = true})
                                 .onTap(menu);
        const auto content = [=](bool lit) {
            const Look look{.fill = lit ? theme::at(0.14, theme::lavender) : 0, .radius = 10};
            return box(row(i, handle)).look(look);
        };
        rows.push_back(
            dropTarget(content)
                .accepts([=](const QString& what) { return placeIn(what) >= 0 && placeIn(what) != i; })
                .onDrop([=](const QString& what) { moved(placeIn(what), i); }));
    }
    return column(std::move(rows)).gap(gap);
}

std::unique_ptr<Node> DropSpec::create() const { return std::make_unique<DropNode>(); }
