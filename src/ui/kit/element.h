#pragma once

#include <QString>
#include <memory>
#include <type_traits>
#include <vector>

class Node;

// How much room an element asks for, whatever its kind. Sizes are logical pixels; -1 leaves it to the
// content.
struct Room {
    int width = -1, minWidth = 0, maxWidth = -1;
    int height = -1, minHeight = 0, maxHeight = -1;
    double grow = 0; // its share of what the others in its row or column leave

    bool operator==(const Room&) const = default;
};

// What should stand on the screen, of one kind. Light: made anew at every build and compared with the node
// that stands there.
struct Spec {
    QString key;  // tells elements of one kind apart among their siblings
    QString name; // identifier for tests and assistive technology
    Room room;

    virtual ~Spec() = default;
    virtual int kind() const { return 0; } // of another kind, it needs another node
    virtual std::unique_ptr<Node> create() const = 0;
};

// The handle that screens pass around. An empty element takes no room.
class Element {
public:
    Element() = default;
    explicit Element(std::shared_ptr<Spec> spec)
        : spec(std::move(spec)) {}
    explicit operator bool() const { return bool(spec); }
    const std::shared_ptr<Spec>& get() const { return spec; }

protected:
    std::shared_ptr<Spec> spec;
};
using Elements = std::vector<Element>;

// Gives each kind of element the settings that all have, returning its own type so that calls can be chained.
template <class Self, class S> class Made : public Element {
public:
    Made()
        : Element(std::make_shared<S>()) {}

    Self& key(const QString& v) {
        return set([&] { spec->key = v; });
    }
    Self& name(const QString& v) {
        return set([&] { spec->name = v; });
    }
    Self& width(int v) {
        return set([&] { spec->room.width = v; });
    }
    Self& minWidth(int v) {
        return set([&] { spec->room.minWidth = v; });
    }
    Self& maxWidth(int v) {
        return set([&] { spec->room.maxWidth = v; });
    }
    Self& upTo(int v) { return minWidth(v).maxWidth(v); } // as wide as there is room, but no wider than this
    Self& height(int v) {
        return set([&] { spec->room.height = v; });
    }
    Self& minHeight(int v) {
        return set([&] { spec->room.minHeight = v; });
    }
    Self& maxHeight(int v) {
        return set([&] { spec->room.maxHeight = v; });
    }
    Self& size(int w, int h) { return width(w), height(h); }
    Self& grow(double share = 1) {
        return set([&] { spec->room.grow = share; });
    }

protected:
    S& data() { return static_cast<S&>(*spec); }
    template <class F> Self& set(F change) {
        change();
        return static_cast<Self&>(*this);
    }
};

// when(job, [&] { return text(job->number); }): the element, or none.
template <class Condition, class F> Element when(const Condition& condition, F make) {
    if constexpr (std::is_invocable_v<F>)
        return condition ? Element(make()) : Element();
    else
        return condition ? Element(make) : Element();
}

// each(jobs, [](const Job& j) { return tile(j); })
template <class List, class F> Elements each(const List& list, F make) {
    Elements all;
    all.reserve(std::size(list));
    for (const auto& item : list) all.push_back(make(item));
    return all;
}
