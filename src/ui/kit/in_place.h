#pragma once

#include "ui/kit/node.h"

// Where an element stands, for those that look different by it.
class Place {
public:
    explicit Place(const Node& node)
        : node(node) {}
    int windowWidth() const;
    bool isWide() const { return windowWidth() >= 900; }
    template <class T> T* inside() const { return node.ancestor<T>(); } // the nearest such node around it

private:
    const Node& node;
};

struct InPlaceSpec : Spec {
    std::function<Element(const Place&)> make;
    std::unique_ptr<Node> create() const override;
};

// An element that is made for the place where it stands.
class InPlace : public Made<InPlace, InPlaceSpec> {
public:
    explicit InPlace(std::function<Element(const Place&)> make) { data().make = std::move(make); }
};
inline InPlace inPlace(std::function<Element(const Place&)> make) { return InPlace(std::move(make)); }

// A node that stands for one other element, which it makes.
class Wrapper : public Node {
protected:
    void wrap(const Element& element) { update(child, element, this); }

private:
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void paint(QPainter& painter, const QRect& clip) override { paintChildren(*this, painter, clip); }
    QSize doMeasure(int maxWidth) override { return child ? child->measure(maxWidth) : QSize(0, 0); }
    void doPlace() override {
        if (child) child->place(rect());
    }
    std::unique_ptr<Node> child;
};
