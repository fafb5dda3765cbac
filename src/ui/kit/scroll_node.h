#pragma once

#include "ui/kit/canvas.h"
#include "ui/kit/scroll.h"

#include <QVariantAnimation>

// A list that knows all of its rows, also those that don't exist now.
class RowPlaces {
public:
    virtual ~RowPlaces() = default;
    virtual QRect placeOf(int row) const = 0;        // in the canvas's coordinates
    virtual int numberOf(const Node& row) const = 0; // from 0
    virtual int count() const = 0;
};

// A window onto content that is longer than its place.
class ScrollNode : public Node {
public:
    ScrollNode();
    ~ScrollNode() override;

    bool isSideways() const { return own().sideways; }
    int offset() const { return at; }
    int furthest() const;
    int target() const; // where a movement under way will end
    void moveTo(int offset, bool smoothly = false);
    // The part of the content that is seen, in the content's coordinates.
    QRect seen() const;
    // Rows above what is seen turned out taller: what is seen stays where it is.
    void keepInPlace(int grownAbove);
    void reveal(const QRect& part);
    void hold(const QString& name); // until the next layout
    Node* content() const { return child.get(); }

    // Lists follow the movement.
    void attach(Node* list, std::function<void()> moved);
    void detach(Node* list);

private:
    class Viewport;
    class Bar;
    friend class Viewport;

    const ScrollSpec& own() const { return static_cast<const ScrollSpec&>(spec()); }
    QWidget* widget() const override;
    void visit(const std::function<void(Node&)>&) const override;
    void apply(const Spec& now, const Spec* before) override;
    QSize doMeasure(int maxWidth) override;
    void doPlace() override;
    void shift();

    std::unique_ptr<Node> child;
    Canvas *viewport = nullptr, *page = nullptr;
    QWidget* bar = nullptr;
    QWidget *above = nullptr, *below = nullptr; // the lines at the edges
    QVariantAnimation glide;
    std::shared_ptr<Scroller::Link> link;
    std::vector<std::pair<Node*, std::function<void()>>> lists;
    int at = 0, length = 0;
    int beyond = 0;                              // empty room below the content, while what is held needs it
    std::optional<std::pair<QString, int>> held; // and where it was
};
