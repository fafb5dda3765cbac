#include "reports/paper/layout.h"

#include <algorithm>

namespace paper {
namespace {

class Space : public Block {
public:
    Space(double height, bool spring)
        : height_(height)
        , spring_(spring) {}
    double width() const override { return 0; }
    double height(double) const override { return height_; }
    void draw(cairo_t*, const Rect&) const override {}
    bool isSpace() const override { return true; }
    bool isSpring() const override { return spring_; }

private:
    double height_;
    bool spring_;
};

class Column : public Block {
public:
    Column(Blocks blocks, std::optional<Align> align, bool staysWithNext)
        : blocks_(std::move(blocks))
        , align_(align)
        , staysWithNext_(staysWithNext) {
        std::erase(blocks_, nullptr);
    }

    double width() const override {
        double widest = 0;
        for (const BlockPtr& block : blocks_) widest = std::max(widest, block->width());
        return widest;
    }

    double height(double width) const override {
        double height = 0;
        for (const BlockPtr& block : blocks_) height += block->height(widthOf(block, width));
        return height;
    }

    void draw(cairo_t* canvas, const Rect& place) const override {
        const double spare = std::max(place.height - height(place.width), 0.0);
        double y = place.y;
        for (const BlockPtr& block : blocks_) {
            const double width = widthOf(block, place.width);
            const double height = block->height(width) + (block->isSpring() ? spare : 0);
            block->draw(canvas, {place.x + leftOf(place.width - width), y, width, height});
            y += height;
        }
    }

    double baseline(double width) const override {
        double above = 0;
        for (const BlockPtr& block : blocks_) {
            const double blockWidth = widthOf(block, width);
            if (!block->isSpace()) return above + block->baseline(blockWidth);
            above += block->height(blockWidth);
        }
        return above;
    }

    Broken breakAt(double width, Room room) const override {
        if (staysWithNext_ && height(width) <= room.page) return Block::breakAt(width, room);
        const bool freshPage = room.left >= room.page;
        std::size_t end = 0;
        for (double used = 0; end < blocks_.size(); ++end, room.left -= used) {
            used = blocks_[end]->height(widthOf(blocks_[end], width));
            if (used > room.left + rounding) break;
        }
        if (end == blocks_.size()) return {shared_from_this(), nullptr};

        Broken broken = breakBlock(end, width, room);
        if (!broken.fits) {
            std::size_t first = end;
            while (first > 0 && blocks_[first - 1]->staysWithNext()) --first;
            // Under a heading that begins the page, what is left is all the room there will ever be.
            if (first > 0 || !freshPage)
                end = first;
            else
                broken = breakBlock(end, width, {room.left, room.left});
            if (end > 0 && broken.fits &&
                broken.fits->height(widthOf(blocks_[end], width)) > room.left + rounding)
                broken = {nullptr, blocks_[end]};
        }
        Blocks here(blocks_.begin(), blocks_.begin() + std::ptrdiff_t(end));
        Blocks later(blocks_.begin() + std::ptrdiff_t(end), blocks_.end());
        if (broken.fits) {
            here.push_back(broken.fits);
            later.front() = broken.rest;
        }
        if (here.empty()) return Block::breakAt(width, room);
        const auto content =
            std::find_if(later.begin(), later.end(), [](auto& b) { return b && !b->isSpace(); });
        later.erase(later.begin(), content);
        if (std::ranges::all_of(later, [](auto& b) { return b->isSpace() || b->isExtra(); })) later.clear();
        return {with(std::move(here)), later.empty() ? nullptr : with(std::move(later))};
    }

    bool staysWithNext() const override { return staysWithNext_; }

private:
    static constexpr double rounding = 0.001;

    Broken breakBlock(std::size_t at, double width, Room room) const {
        return blocks_[at]->breakAt(widthOf(blocks_[at], width), room);
    }
    BlockPtr with(Blocks blocks) const { return make<Column>(std::move(blocks), align_, false); }
    double widthOf(const BlockPtr& block, double width) const {
        return align_ ? std::min(block->width(), width) : width;
    }
    double leftOf(double spare) const {
        if (align_ == Align::center) return spare / 2;
        return align_ == Align::right ? spare : 0;
    }

    Blocks blocks_;
    std::optional<Align> align_;
    bool staysWithNext_;
};

class Row : public Block {
public:
    Row(Cells cells, Stand stand, bool isExtra = false)
        : cells_(std::move(cells))
        , stand_(stand)
        , isExtra_(isExtra) {}

    bool isExtra() const override { return isExtra_; }

    double width() const override {
        double width = 0;
        for (const Cell& cell : cells_) width += ownWidth(cell);
        return width;
    }

    double height(double width) const override {
        const std::vector<double> widths = share(width);
        const double level = levelOf(widths);
        double highest = 0;
        for (std::size_t i = 0; i < cells_.size(); ++i)
            if (cells_[i].block)
                highest = std::max(highest, down(i, widths[i], level) + cells_[i].block->height(widths[i]));
        return highest;
    }

    double baseline(double width) const override { return baselineOf(share(width)); }

    void draw(cairo_t* canvas, const Rect& place) const override {
        const std::vector<double> widths = share(place.width);
        const double level = levelOf(widths);
        double x = place.x;
        for (std::size_t i = 0; i < cells_.size(); x += widths[i++]) {
            if (!cells_[i].block) continue;
            const double own = cells_[i].block->height(widths[i]);
            const double height = stand_ == Stand::equal ? std::max(own, place.height) : own;
            const double spare = place.height - height;
            const double y = stand_ == Stand::center   ? spare / 2
                             : stand_ == Stand::bottom ? spare
                                                       : down(i, widths[i], level);
            cells_[i].block->draw(canvas, {x, place.y + y, widths[i], height});
        }
    }

    // Only a row that is higher than a whole page is broken, cell by cell.
    Broken breakAt(double width, Room room) const override {
        if (height(width) <= room.page) return Block::breakAt(width, room);
        const std::vector<double> widths = share(width);
        const double level = levelOf(widths);
        Cells here = cells_, later = cells_;
        for (std::size_t i = 0; i < cells_.size(); ++i) {
            if (!cells_[i].block) continue;
            const double above = down(i, widths[i], level);
            const Room below{room.left - above, room.page - above};
            const bool whole = cells_[i].block->height(widths[i]) <= below.left;
            const Broken broken =
                whole ? Broken{cells_[i].block, nullptr} : cells_[i].block->breakAt(widths[i], below);
            if (!broken.fits) return Block::breakAt(width, room);
            // The widths stay as they are, whatever is left in a cell.
            here[i] = fixed(widths[i], broken.fits);
            later[i] = fixed(widths[i], broken.rest);
        }
        const bool isLeft =
            std::ranges::any_of(later, [](const Cell& cell) { return cell.block != nullptr; });
        const Stand rest = stand_ == Stand::baseline ? Stand::top : stand_;
        return {make<Row>(std::move(here), stand_), isLeft ? make<Row>(std::move(later), rest) : nullptr};
    }

private:
    double baselineOf(const std::vector<double>& widths) const {
        double lowest = 0;
        for (std::size_t i = 0; i < cells_.size(); ++i)
            if (cells_[i].block) lowest = std::max(lowest, cells_[i].block->baseline(widths[i]));
        return lowest;
    }
    double levelOf(const std::vector<double>& widths) const {
        return stand_ == Stand::baseline ? baselineOf(widths) : 0;
    }
    // How far a cell is lowered so that its text stands level with the others'.
    double down(std::size_t cell, double width, double level) const {
        return stand_ == Stand::baseline ? level - cells_[cell].block->baseline(width) : 0;
    }

    static double ownWidth(const Cell& cell) {
        return cell.fixed > 0 || !cell.block ? cell.fixed : cell.block->width();
    }

    std::vector<double> share(double width) const {
        double left = width, weights = 0;
        std::vector<double> widths;
        for (const Cell& cell : cells_) {
            const double most = std::min(cell.most * width, std::max(left, 0.0));
            widths.push_back(cell.flex > 0 ? 0 : std::min(ownWidth(cell), most));
            left -= widths.back();
            weights += cell.flex;
        }
        for (std::size_t i = 0; i < cells_.size(); ++i)
            if (cells_[i].flex > 0) widths[i] = std::max(left, 0.0) * cells_[i].flex / weights;
        return widths;
    }

    Cells cells_;
    Stand stand_;
    bool isExtra_;
};

} // namespace

BlockPtr space(double height) { return make<Space>(height, false); }

BlockPtr spring() { return make<Space>(0, true); }

BlockPtr column(Blocks blocks, std::optional<Align> align) {
    return make<Column>(std::move(blocks), align, false);
}

BlockPtr keptWithNext(Blocks blocks) { return make<Column>(std::move(blocks), std::nullopt, true); }

Cell flexible(BlockPtr block, double weight) { return {std::move(block), weight, 0}; }

Cell fixed(double width, BlockPtr block) { return {std::move(block), 0, width}; }

Cell atMost(double share, BlockPtr block) { return {std::move(block), 0, 0, share}; }

Cell gap(double width) { return fixed(width, nullptr); }

BlockPtr row(Cells cells, Stand stand) { return make<Row>(std::move(cells), stand); }

BlockPtr unbroken(BlockPtr block) { return row({flexible(std::move(block))}); }

BlockPtr neverAlone(BlockPtr block) { return make<Row>(Cells{flexible(std::move(block))}, Stand::top, true); }

} // namespace paper
