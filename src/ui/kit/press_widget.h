#pragma once

#include "ui/kit/box.h"
#include "ui/kit/canvas.h"

#include <QPointer>
#include <QTimer>
#include <QVariantAnimation>

// The control whose action runs at this moment, and where it was clicked for its context menu: a menu that
// the action opens hangs from there.
struct Acting {
    QPointer<QWidget> control;
    std::optional<QPoint> at; // in the window
    static Acting& now();
};
// Runs an action on behalf of a control.
void actFor(const Acting& who, const Action& act);

// The widget of a Press: it knows whether it is hovered, held down or focused, and moves between those looks.
class PressWidget : public Canvas {
public:
    PressWidget(Node& node, QWidget* parent);
    void take(const PressSpec& spec);

    Role role() const { return data.role; }
    bool isChecked() const { return data.checked; }
    void activate();
    void showContextMenu();
    bool isPointedAt() const;
    void setDragged(bool); // it is on its way; its place stays

protected:
    void paintEvent(QPaintEvent*) override;
    void enterEvent(QEnterEvent*) override;
    void leaveEvent(QEvent*) override;
    void hideEvent(QHideEvent*) override;
    void mousePressEvent(QMouseEvent*) override;
    void mouseMoveEvent(QMouseEvent*) override;
    void mouseReleaseEvent(QMouseEvent*) override;
    void mouseDoubleClickEvent(QMouseEvent*) override;
    void contextMenuEvent(QContextMenuEvent*) override;
    void keyPressEvent(QKeyEvent*) override;
    void focusInEvent(QFocusEvent*) override;
    void focusOutEvent(QFocusEvent*) override;
    bool event(QEvent*) override;

private:
    void hover(bool over);
    void pickUp();
    bool works() const { return data.enabled && data.tap; }
    Look lookNow() const;
    QRect frame() const; // without the label above and the room around

    struct {
        Look look, hovered, down;
        bool enabled = true, checked = false;
        Role role = Role::button;
        QString tip, frameLabel;
        std::optional<Draggable> drag;
        Action tap, doubleTap, contextMenu;
        int room = 0;
    } data;
    QVariantAnimation movement;
    double over = 0; // 0 to 1, how far the hovered look has come in
    bool held = false, ringed = false, dragged = false;
    QTimer heldLong; // then it is picked up, if it can be
    QPoint heldAt;
};
