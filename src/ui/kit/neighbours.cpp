#include "ui/kit/neighbours.h"
#include "ui/kit/box.h"
#include "ui/kit/node.h"
#include "ui/kit/scroll_node.h"

#include <QWidget>
#include <cmath>
#include <limits>

static bool takesKeys(const QWidget* widget) {
    return widget && widget->isVisible() && widget->isEnabled() && (widget->focusPolicy() & Qt::TabFocus);
}
static const PressSpec* neighbour(const Node& node) {
    const auto* press = dynamic_cast<const PressSpec*>(&node.spec());
    return press && press->oneStop ? press : nullptr;
}

RowOf rowOf(const Node& control) {
    for (const Node *row = &control, *around = row->parent(); around; row = around, around = row->parent()) {
        if (const auto* list = dynamic_cast<const RowPlaces*>(around)) return {list, row};
        int inside = 0;
        around->visit([&](Node&) { ++inside; });
        if (inside > 1 || around->widget()) break;
    }
    return {};
}
bool isWalkedRow(const Node& control) {
    if (!dynamic_cast<const PressSpec*>(&control.spec()) || !rowOf(control).list) return false;
    for (const Node* n = control.parent(); n->parent(); n = n->parent())
        if (dynamic_cast<const FocusAreaSpec*>(&n->spec())) return true;
    return false;
}

void collectStops(const Node& in, std::vector<QWidget*>& found) {
    size_t place = 0; // of the neighbours' one stop
    int best = -1;    // where the keyboard is, else what is chosen, else the first
    in.visit([&](Node& child) {
        if (!child.isReachable()) return;
        QWidget* widget = child.widget();
        if (widget && widget->focusProxy()) widget = widget->focusProxy(); // a field's own editor
        if (isWalkedRow(child)) return collectStops(child, found);         // the controls on it
        if (const auto* press = takesKeys(widget) ? neighbour(child) : nullptr) {
            const int rank = widget->hasFocus() ? 2 : press->checked ? 1 : 0;
            if (best < 0) place = found.size(), found.push_back(nullptr);
            if (rank > best) best = rank, found[place] = widget;
        } else if (takesKeys(widget)) {
            found.push_back(widget);
        }
        collectStops(child, found);
    });
}

QWidget* neighbourOf(const Node& node, int arrow) {
    if (!neighbour(node) || !node.parent()) return nullptr;
    const bool sideways = arrow == Qt::Key_Left || arrow == Qt::Key_Right;
    const bool back = arrow == Qt::Key_Left || arrow == Qt::Key_Up;
    if (!sideways && arrow != Qt::Key_Up && arrow != Qt::Key_Down) return nullptr;

    QWidget *before = nullptr, *after = nullptr, *nearest = nullptr;
    double least = std::numeric_limits<double>::max();
    bool passed = false;
    const QPoint here = node.rect().center();
    node.parent()->visit([&](Node& other) {
        if (&other == &node) {
            passed = true;
            return;
        }
        if (!neighbour(other) || !takesKeys(other.widget())) return;
        if (!passed) before = other.widget();
        if (passed && !after) after = other.widget();
        const QPoint way = other.rect().center() - here;
        const int along = back ? -way.y() : way.y();
        const double far =
            along * 10.0 + std::abs(way.x()); // the next line first, then what is nearest on it
        if (along > other.rect().height() / 2 && far < least) least = far, nearest = other.widget();
    });
    return !sideways ? nearest : back ? before : after;
}
