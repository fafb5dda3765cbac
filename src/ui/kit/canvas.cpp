/*
 * Lets a node go before its widget does: a canvas paints the children of its node while it has
 * one, and release() cuts that link and hides the widget before Qt deletes it.
 */
#include "ui/kit/canvas.h"
#include "ui/kit/window.h"

#include <QPaintEvent>
#include <QPainter>

Canvas::Canvas(Node& node, QWidget* parent)
    : QWidget(parent)
    , node(&node) {
    setFocusPolicy(Qt::NoFocus);
    setAttribute(Qt::WA_NoSystemBackground);
    setGeometry(0, 0, 0, 0); // it can be shown before it is laid out, and must not lie under the mouse then
}

void letGoOfFocus(const QWidget& widget) {
    QWidget* focused = widget.window()->focusWidget();
    // Focus that is neither on the widget nor inside it stays where it is.
    if (!focused || (focused != &widget && !widget.isAncestorOf(focused))) return;
    if (auto* window = dynamic_cast<Window*>(widget.window())) window->rememberPlaceOf(*focused);
    focused->clearFocus();
}

void Canvas::release(Canvas*& canvas) {
    if (!canvas) return;
    letGoOfFocus(*canvas);
    canvas->node = nullptr;
    canvas->hide();
    canvas->deleteLater();
    canvas = nullptr;
}

void Canvas::paintEvent(QPaintEvent* event) {
    if (!node) return;
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    paintChildren(*node, painter, event->rect());
}
