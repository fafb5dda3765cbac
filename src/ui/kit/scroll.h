#pragma once

#include "ui/kit/element.h"

#include <functional>
#include <optional>

class QWidget;
class ScrollNode;

// What a screen holds to move a scrolling area, and to know where it stands.
class Scroller {
public:
    Scroller();
    int offset() const;
    void to(int offset, bool smoothly = false);
    // Moves as little as needed for the element with this name to be seen.
    void reveal(const QString& name);
    // The same for a row of the list with this name, also for one that doesn't exist yet.
    void revealRow(const QString& list, int row);
    // Leaves it where it is seen, although something above it is about to grow or to shrink.
    void hold(const QString& name);
    // To what is first called so, or holds these words.
    void toWords(const QString& words);

private:
    friend class ScrollNode;
    struct Link {
        ScrollNode* node = nullptr;
    };
    std::shared_ptr<Link> link;
};

// Scrolls as little as needed for a control to be seen, for somebody who moves there by keyboard.
void bringIntoView(QWidget& control);

struct ScrollSpec : Spec {
    Element child;
    bool sideways = false, lined = false;
    std::optional<Scroller> scroller;
    std::unique_ptr<Node> create() const override;
};

class Scroll : public Made<Scroll, ScrollSpec> {
public:
    explicit Scroll(Element child) {
        data().child = std::move(child);
        grow(); // otherwise it would be as long as its content
    }
    Scroll& sideways() {
        return set([&] { data().sideways = true, data().room.grow = 0; });
    }
    // A thin line at its upper and lower edge while there is more beyond.
    Scroll& lined() {
        return set([&] { data().lined = true; });
    }
    Scroll& with(const Scroller& v) {
        return set([&] { data().scroller = v; });
    }
};
inline Scroll scroll(Element child) { return Scroll(std::move(child)); }

struct ListSpec : Spec {
    int count = 0, gap = 12, usualHeight = 70;
    std::function<Element(int)> row;
    std::unique_ptr<Node> create() const override;
};

// Rows below one another of which only those in view exist, inside a scrolling area. Give rows that can move
// a key. Their heights may differ; those not seen yet count as usual.
class List : public Made<List, ListSpec> {
public:
    List(int count, std::function<Element(int)> row) { data().count = count, data().row = std::move(row); }
    List& gap(int v) {
        return set([&] { data().gap = v; });
    }
    List& usualHeight(int v) {
        return set([&] { data().usualHeight = v; });
    }
};
inline List list(int count, std::function<Element(int)> row) { return List(count, std::move(row)); }
