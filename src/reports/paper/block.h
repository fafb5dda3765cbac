#pragma once

#include <memory>
#include <utility>
#include <vector>

typedef struct _cairo cairo_t;

// Paper is built from blocks: each knows how high it is at a given width, draws itself, and can be broken
// over two pages. All lengths are PDF points (1/72 inch), measured from the top left.
namespace paper {

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;
};

// The height that is left on this page, and the height that a fresh page offers.
struct Room {
    double left = 0, page = 0;
};

class Block;
using BlockPtr = std::shared_ptr<const Block>;
using Blocks = std::vector<BlockPtr>;

// `fits` is empty when nothing fits here; `rest` is empty when nothing is left over.
struct Broken {
    BlockPtr fits, rest;
};

class Block : public std::enable_shared_from_this<Block> {
public:
    virtual ~Block() = default;

    // The width it takes when nothing limits it.
    virtual double width() const = 0;
    virtual double height(double width) const = 0;
    // From the top down to where its first line of text stands.
    virtual double baseline(double width) const { return height(width); }
    virtual void draw(cairo_t* canvas, const Rect& place) const = 0;

    // Asked only of a block that is higher than the room left.
    virtual Broken breakAt(double width, Room room) const;

    // A heading never stands alone at the foot of a page.
    virtual bool staysWithNext() const { return false; }
    // Empty space is dropped where a new page begins.
    virtual bool isSpace() const { return false; }
    // Left out where a page would hold nothing else.
    virtual bool isExtra() const { return false; }
    // Takes the height that its column has to spare.
    virtual bool isSpring() const { return false; }
};

template <class T, class... Arguments> BlockPtr make(Arguments&&... arguments) {
    return std::make_shared<const T>(std::forward<Arguments>(arguments)...);
}

} // namespace paper
