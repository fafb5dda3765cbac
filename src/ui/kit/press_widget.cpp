#include "ui/kit/press_widget.h"
#include "ui/kit/accessible.h"
#include "ui/kit/focus_ring.h"
#include "ui/kit/frame_label.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/neighbours.h"
#include "ui/kit/scroll.h"
#include "ui/kit/tooltip.h"

#include <QContextMenuEvent>
#include <QHelpEvent>
#include <QPainter>

Acting& Acting::now() {
    static Acting acting;
    return acting;
}
void actFor(const Acting& who, const Action& wanted) {
    const Acting before = std::exchange(Acting::now(), Acting(who));
    perform(wanted);
    Acting::now() = before;
}

PressWidget::PressWidget(Node& node, QWidget* parent)
    : Canvas(node, parent) {
    heldLong.setSingleShot(true);
    QObject::connect(&heldLong, &QTimer::timeout, this, [this] { pickUp(); });
    movement.setEasingCurve(QEasingCurve::OutCubic);
    QObject::connect(&movement, &QVariantAnimation::valueChanged, this, [this](const QVariant& value) {
        over = value.toDouble();
        update();
    });
}

void PressWidget::take(const PressSpec& spec) {
    const bool sameLooks = data.look == spec.look && data.hovered == spec.hovered && data.down == spec.down &&
                           data.enabled == spec.enabled && data.checked == spec.checked &&
                           data.frameLabel == spec.frameLabel && data.room == spec.room;
    const bool turned = data.checked != spec.checked;
    data = {spec.look,       spec.hovered, spec.down, spec.enabled,   spec.checked,     spec.role, spec.tip,
            spec.frameLabel, spec.drag,    spec.tap,  spec.doubleTap, spec.contextMenu, spec.room};
    if (objectName() != spec.name) setObjectName(spec.name);
    const auto focus = spec.focusable && works() ? Qt::StrongFocus : Qt::NoFocus;
    if (focusPolicy() != focus) setFocusPolicy(focus);
    const auto pointer = works() ? Qt::PointingHandCursor : Qt::ArrowCursor;
    if (cursor().shape() != pointer) setCursor(pointer);
    if (!sameLooks) update();
    if (turned) accessible::turned(*this);
}

Look PressWidget::lookNow() const {
    if (!works() && !data.doubleTap) return data.look;
    if (held && data.down != data.hovered) return data.down;
    Look look = data.look;
    look.fill = mix(data.look.fill, data.hovered.fill, over);
    if (look.fillTo || data.hovered.fillTo) look.fillTo = mix(data.look.fillTo, data.hovered.fillTo, over);
    look.border = mix(data.look.border, data.hovered.border, over);
    return look;
}

void PressWidget::paintEvent(QPaintEvent* event) {
    if (!node) return;
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    if (!data.enabled) painter.setOpacity(0.38);
    if (dragged) painter.setOpacity(0.3);
    const Look look = lookNow();
    paintLook(painter, frame(), look);
    const auto veil = [&](QRgb color) {
        paintLook(painter, frame(), {.fill = color, .radius = look.radius});
    };
    if (works() && data.hovered == data.look && over > 0) veil(theme::at(0.03 * over, theme::white));
    if (works() && held) veil(0x0AFFFFFF);
    paintChildren(*node, painter, event->rect());
    if (ringed) paintFocusRing(painter, frame(), look.radius);
    if (!data.frameLabel.isEmpty()) paintFrameLabel(painter, data.frameLabel, width());
}

QRect PressWidget::frame() const {
    return rect()
        .adjusted(data.room, data.room, -data.room, -data.room)
        .adjusted(0, data.frameLabel.isEmpty() ? 0 : labelRise(), 0, 0);
}

void PressWidget::hover(bool in) {
    movement.stop();
    const int time = theme::duration(160);
    if (time == 0) {
        over = in;
        return update();
    }
    movement.setDuration(time);
    movement.setStartValue(over);
    movement.setEndValue(in ? 1.0 : 0.0);
    movement.start();
}

void PressWidget::enterEvent(QEnterEvent*) {
    hover(true);
    // In a menu the mouse and the arrows move the same thing, unless the menu opened under a resting mouse.
    const bool walked = data.role == Role::menuItem && focusPolicy() != Qt::NoFocus;
    if (walked && !keyboardInUse()) setFocus(Qt::MouseFocusReason);
}
void PressWidget::leaveEvent(QEvent*) {
    hover(false);
    hideTip();
}

void PressWidget::hideEvent(QHideEvent*) { hideTip(this); }

void PressWidget::mousePressEvent(QMouseEvent* event) {
    hideTip();
    if (!data.enabled) return; // not for the tile that it stands on, either
    if (event->button() != Qt::LeftButton || !(works() || data.drag)) return event->ignore();
    held = true;
    heldAt = event->globalPosition().toPoint();
    if (data.drag) heldLong.start(150);
    update();
}
void PressWidget::mouseMoveEvent(QMouseEvent* event) {
    if (!held) return event->ignore();
    const QPoint now = event->globalPosition().toPoint();
    if (heldLong.isActive() && (now - heldAt).manhattanLength() >= 10) pickUp();
}
void PressWidget::mouseReleaseEvent(QMouseEvent* event) {
    if (!held) return event->ignore();
    held = false;
    heldLong.stop();
    update();
    if (rect().contains(event->position().toPoint())) activate();
}
void PressWidget::mouseDoubleClickEvent(QMouseEvent* event) {
    if (!data.doubleTap) return mousePressEvent(event);
    actFor({this, {}}, data.doubleTap);
}
void PressWidget::contextMenuEvent(QContextMenuEvent* event) {
    if (!data.contextMenu) return event->ignore();
    actFor({this, mapTo(window(), event->pos())}, data.contextMenu);
}
void PressWidget::showContextMenu() { actFor({this, {}}, data.contextMenu); }

void PressWidget::pickUp() {
    heldLong.stop();
    if (data.drag && startDrag(*this, *data.drag, heldAt)) held = false;
}
void PressWidget::setDragged(bool v) {
    dragged = v;
    update();
}

void PressWidget::activate() {
    if (works() && node && !isLeaving(*node)) actFor({this, {}}, data.tap);
}

// By the arrows, while the focus stays with the field or the area to which the rows belong.
bool PressWidget::isPointedAt() const {
    if (!node || !data.checked) return false;
    const QWidget* focused = window()->focusWidget();
    if (focusPolicy() == Qt::NoFocus) return data.role == Role::listItem && focused;
    return isWalkedRow(*node) && focused && focused->isAncestorOf(this);
}

void PressWidget::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_F10 && event->modifiers() == Qt::ShiftModifier && data.contextMenu)
        return showContextMenu(); // for keyboards without a key for it
    if (QWidget* next = node ? neighbourOf(*node, event->key()) : nullptr) {
        next->setFocus(Qt::TabFocusReason);
        return bringIntoView(*next);
    }
    const bool chosen = event->key() == Qt::Key_Space || event->key() == Qt::Key_Return ||
                        event->key() == Qt::Key_Enter ||
                        (data.role == Role::picker && event->key() == Qt::Key_Down);
    if (!chosen || !works() || event->modifiers() & ~Qt::KeypadModifier) return event->ignore();
    if (!event->isAutoRepeat()) activate();
}

// Only somebody who moves by keyboard needs to see where the focus is.
void PressWidget::focusInEvent(QFocusEvent* event) {
    ringed = event->reason() != Qt::MouseFocusReason && keyboardInUse();
    update();
}
void PressWidget::focusOutEvent(QFocusEvent*) {
    ringed = false;
    update();
}

bool PressWidget::event(QEvent* event) {
    if (event->type() == QEvent::ToolTip) {
        if (!data.tip.isEmpty()) showTip(data.tip, *this);
        return true;
    }
    return Canvas::event(event);
}
