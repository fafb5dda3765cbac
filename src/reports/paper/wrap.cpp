/*
 * Sets blocks side by side and starts a new line where the next one doesn't fit, with the same gap
 * between blocks and between lines. linesAt works out the lines anew for each width, and height,
 * draw and breakAt all build on it, so they agree as long as they are given the same width. A
 * break falls between two lines and leaves two smaller wraps.
 */
#include "reports/paper/layout.h"

#include <algorithm>

namespace paper {
namespace {

class Wrap : public Block {
public:
    Wrap(Blocks blocks, double gap)
        : blocks_(std::move(blocks))
        , gap_(gap) {}

    double width() const override {
        // Starting below zero takes off the gap after the last block: widths 10 and 20 with a gap
        // of 5 give 35. Without blocks the result is 0.
        double width = -gap_;
        for (const BlockPtr& block : blocks_) width += block->width() + gap_;
        return std::max(width, 0.0);
    }

    double height(double width) const override {
        const std::vector<Line> lines = linesAt(width);
        return lines.empty() ? 0 : lines.back().y + lines.back().height;
    }

    void draw(cairo_t* canvas, const Rect& place) const override {
        for (const Line& line : linesAt(place.width)) {
            double x = place.x;
            for (std::size_t i = line.first; i < line.end; ++i) {
                const double width = std::min(blocks_[i]->width(), place.width);
                blocks_[i]->draw(canvas, {x, place.y + line.y, width, line.height});
                x += width + gap_;
            }
        }
    }

    Broken breakAt(double width, Room room) const override {
        const std::vector<Line> lines = linesAt(width);
        const bool freshPage = room.left >= room.page;
        // On a fresh page the first line is taken even if it is too tall, as the next page would
        // offer no more room.
        std::size_t end = freshPage && !lines.empty() ? lines.front().end : 0;
        for (const Line& line : lines)
            if (line.y + line.height <= room.left) end = line.end;
        if (end == 0) return Block::breakAt(width, room);
        const auto middle = blocks_.begin() + std::ptrdiff_t(end);
        return {make<Wrap>(Blocks(blocks_.begin(), middle), gap_),
                middle == blocks_.end() ? nullptr : make<Wrap>(Blocks(middle, blocks_.end()), gap_)};
    }

private:
    struct Line {
        // The blocks from first up to, but not including, end; y counts from the top of the wrap.
        std::size_t first, end;
        double y, height;
    };

    std::vector<Line> linesAt(double width) const {
        std::vector<Line> lines;
        double x = 0;
        for (std::size_t i = 0; i < blocks_.size(); ++i) {
            // A block wider than the line is narrowed to it, here and in draw alike, so that its
            // height is measured at the width it is drawn with.
            const double own = std::min(blocks_[i]->width(), width);
            // x already holds the gap. With width 100, gap 10 and blocks of 45, the second ends at
            // exactly 100 and stays; the third would start at 110 and opens a new line.
            if (lines.empty() || x + own > width) {
                const double y = lines.empty() ? 0 : lines.back().y + lines.back().height + gap_;
                lines.push_back({i, i, y, 0});
                x = 0;
            }
            lines.back().end = i + 1;
            lines.back().height = std::max(lines.back().height, blocks_[i]->height(own));
            x += own + gap_;
        }
        return lines;
    }

    Blocks blocks_;
    double gap_;
};

} // namespace

BlockPtr wrap(Blocks blocks, double gap) { return make<Wrap>(std::move(blocks), gap); }

} // namespace paper
