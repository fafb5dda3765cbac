#pragma once

#include "ui/kit/element.h"

#include <QMargins>
#include <functional>

// Where children stand across the direction of their row or column, and along it.
enum class Across { start, center, end, stretch };
enum class Along { start, center, end, between };

struct LineSpec : Spec {
    Elements children;
    bool vertical = false;
    int gap = 0;
    Across across = Across::center;
    Along along = Along::start;
    QMargins padding;
    std::unique_ptr<Node> create() const override;
};

// Children beside or below one another. Those that grow share what the others leave.
class Line : public Made<Line, LineSpec> {
public:
    Line(bool vertical, Elements children);
    Line& gap(int v) {
        return set([&] { data().gap = v; });
    }
    Line& across(Across v) {
        return set([&] { data().across = v; });
    }
    Line& along(Along v) {
        return set([&] { data().along = v; });
    }
    Line& padding(int all) { return padding(all, all); }
    Line& padding(int horizontal, int vertical) {
        return padding({horizontal, vertical, horizontal, vertical});
    }
    Line& padding(QMargins v) {
        return set([&] { data().padding = v; });
    }
};
Line row(Elements children);    // centred vertically, 12 apart
Line column(Elements children); // as wide as the column, 0 apart

struct WrapSpec : Spec {
    Elements children;
    int gap = 8, lineGap = 8;
    Along along = Along::start;
    std::unique_ptr<Node> create() const override;
};

// Like words in a text: what doesn't fit starts a new line. A child that grows takes what its line leaves.
class Wrap : public Made<Wrap, WrapSpec> {
public:
    explicit Wrap(Elements children) { data().children = std::move(children); }
    Wrap& gap(int between, int lines) {
        return set([&] { data().gap = between, data().lineGap = lines; });
    }
    Wrap& along(Along v) {
        return set([&] { data().along = v; });
    }
};
inline Wrap wrap(Elements children) { return Wrap(std::move(children)); }

struct GridSpec : Spec {
    Elements children;
    int minTile = 150, gap = 12;
    std::unique_ptr<Node> create() const override;
};

// Tiles of equal width, as many beside one another as fit; one fewer rather than one alone in the last row.
class Grid : public Made<Grid, GridSpec> {
public:
    Grid(int minTile, Elements children) { data().minTile = minTile, data().children = std::move(children); }
    Grid& gap(int v) {
        return set([&] { data().gap = v; });
    }
};
inline Grid grid(int minTile, Elements children) { return Grid(minTile, std::move(children)); }

struct StackSpec : Spec {
    Elements children;
    std::unique_ptr<Node> create() const override;
};

// Children over one another, each filling the whole. Controls lie above everything that is painted, so put
// them in the last child.
class Stack : public Made<Stack, StackSpec> {
public:
    explicit Stack(Elements children) { data().children = std::move(children); }
};
inline Stack stack(Elements children) { return Stack(std::move(children)); }

struct SpaceSpec : Spec {
    std::unique_ptr<Node> create() const override;
};
class Space : public Made<Space, SpaceSpec> {};
inline Space space(int size) { return Space().size(size, size); }
inline Space fill() { return Space().grow(); }

// Takes all the room that its row or column leaves, and fills it with the child.
inline Stack filling(Element child) { return stack({std::move(child)}).grow(); }

// Around one child.
inline Line padded(QMargins margins, Element child) { return column({std::move(child)}).padding(margins); }
inline Line centered(Element child) {
    return column({std::move(child)}).across(Across::center).along(Along::center);
}

struct ByWidthSpec : Spec {
    std::function<Element(int width)> make;
    std::unique_ptr<Node> create() const override;
};

// An element that is built anew for each width it is given.
class ByWidth : public Made<ByWidth, ByWidthSpec> {
public:
    explicit ByWidth(std::function<Element(int)> make) { data().make = std::move(make); }
};
inline ByWidth byWidth(std::function<Element(int)> make) { return ByWidth(std::move(make)); }
