#pragma once

#include "ui/kit/node.h"

#include <QPointer>
#include <QWidget>

// The widget of a node that has one: it paints the node's light children. A node can go while an event is
// still on its way to the widget; `node` is none then.
class Canvas : public QWidget {
public:
    Canvas(Node& node, QWidget* parent);
    Node* node;

    // The node that stands here; its widget stays until the present event is over.
    static void release(Canvas*& canvas);

protected:
    void paintEvent(QPaintEvent* event) override;
};

// For something that goes or is covered: otherwise Qt would give its focus to whatever stands next.
void letGoOfFocus(const QWidget& widget);

// A light child's place in a widget of its own starts at 0, 0.
inline QRect within(const QWidget& widget) { return QRect(QPoint(0, 0), widget.size()); }
