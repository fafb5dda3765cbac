#pragma once

#include "ui/kit/element.h"

#include <QPoint>

// Things that are picked up with the mouse and dropped on others. What is dragged is named by a text, such as
// a record's id. Give the same change another way too, for those who don't use a mouse.

// How something is dragged: press(...).draggable({.what = job->id, .pictureWidth = 250})
struct Draggable {
    QString what;
    int pictureWidth = 0;  // of what follows the pointer; 0: as it stands
    bool wholeRow = false; // takes along the row of a reorderable list that it stands in
    bool operator==(const Draggable&) const = default;
};

struct DropSpec : Spec {
    std::function<bool(const QString& what)> accepts;
    std::function<void(const QString& what)> dropped;
    std::function<Element(bool lit)> content;
    std::unique_ptr<Node> create() const override;
};

// Something that things can be dropped on. The content is lit while one that it accepts hovers over it.
class DropTarget : public Made<DropTarget, DropSpec> {
public:
    explicit DropTarget(std::function<Element(bool lit)> content) { data().content = std::move(content); }
    DropTarget& accepts(std::function<bool(const QString&)> v) {
        return set([&] { data().accepts = std::move(v); });
    }
    DropTarget& onDrop(std::function<void(const QString&)> v) {
        return set([&] { data().dropped = std::move(v); });
    }
};
inline DropTarget dropTarget(std::function<Element(bool lit)> content) {
    return DropTarget(std::move(content));
}

// Rows that can be put into another order: each has a handle to drag, which also opens a menu to move it.
//     reorderable("steps", count, [](int i, Element handle) { return row({handle, …}); },
//                 [this](int from, int to) { move(from, to); })
Element reorderable(const QString& name, int count, std::function<Element(int, Element handle)> row,
                    std::function<void(int from, int to)> moved, int gap = 0);

// For the kit: the control was held or pulled long enough. False when nothing could be picked up.
class PressWidget;
bool startDrag(PressWidget& control, const Draggable& what, QPoint pointer);
