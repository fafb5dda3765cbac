#pragma once

#include "ui/kit/element.h"

#include <QMargins>
#include <QRect>
#include <QSize>
#include <functional>

class QPainter;
class QWidget;

// What stands on the screen for an element. Most nodes are light: they have no widget of their own and are
// painted on the canvas, the nearest widget around them. Only what is pressed, typed into or scrolled is a
// widget, so that a list's tile costs one.
class Node {
public:
    Node() = default;
    virtual ~Node();
    Node(const Node&) = delete;

    // Makes or keeps what the element asks for, in place of what stands there.
    static void update(std::unique_ptr<Node>& standing, const Element& wanted, Node* parent);
    static void update(std::vector<std::unique_ptr<Node>>& standing, const Elements& wanted, Node* parent);

    // The size it takes when at most this much width is there.
    QSize measure(int maxWidth);
    void place(QRect rect); // in the canvas's coordinates
    QRect rect() const { return placed; }

    Node* parent() const { return above; }
    template <class T> T* ancestor() const {
        for (Node* n = above; n; n = n->above)
            if (auto* found = dynamic_cast<T*>(n)) return found;
        return nullptr;
    }
    const Spec& spec() const { return *current; }

    virtual QWidget* widget() const { return nullptr; } // its own, if it has one
    QWidget* canvas() const;                            // what its children are painted on and stand in
    virtual void visit(const std::function<void(Node&)>&) const {} // its direct children
    virtual QString shownText() const { return {}; }
    virtual bool isCut() const { return false; } // not all of its text can be read
    // Whether a label stands on its upper edge, half above it, as that of a text field does.
    virtual bool hasRaisedLabel() const;
    virtual bool isReachable() const { return true; } // by the keyboard, with all that stands in it

    virtual QMargins overhang() const { return {4, 4, 4, 4}; } // how far it paints beyond its place

    // Paints itself and its light children; a node with a widget paints only what lies around the widget.
    virtual void paint(QPainter&, const QRect& /*clip*/) {}

    void relayout(); // its size or its children's places may have changed
    void repaint();  // it looks different in the same place

protected:
    // Takes over a new description of its own kind; `before` is none the first time.
    virtual void apply(const Spec& now, const Spec* before) = 0;
    virtual QSize doMeasure(int maxWidth) = 0;
    virtual void doPlace() {}
    // Called where the chain of parents ends: whoever holds the tree lays it out soon.
    virtual void layoutWanted() {}

private:
    void take(const std::shared_ptr<Spec>& wanted);

    Node* above = nullptr;
    std::shared_ptr<Spec> current;
    QRect placed;
    bool stale = true;
    struct {
        int maxWidth = -1;
        QSize size;
    } measured[2];
};

// What has this name inside; none when there is nothing.
Node* findNamed(const Node& in, const QString& name);

// All words that stand inside, in reading order.
QString wordsIn(const Node& node);

// The usual painting of a node that has children: those within the clip.
void paintChildren(const Node& node, QPainter& painter, const QRect& clip);
