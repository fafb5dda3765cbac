#pragma once

#include "reports/paper/block.h"
#include "reports/paper/style.h"

#include <QString>
#include <optional>

namespace paper {

BlockPtr space(double height);
// Pushes what follows to the bottom of a column of fixed height.
BlockPtr spring();
BlockPtr line(Color color, double thickness = 0.6);
// A black line across a roll.
BlockPtr rollLine();

// Blocks below each other. They share the full width, or take their own and stand where `align` says.
BlockPtr column(Blocks blocks, std::optional<Align> align = {});
// A column that stays whole on the page of the block after it, as far as a page can hold them.
BlockPtr keptWithNext(Blocks blocks);

struct Cell {
    BlockPtr block;
    double flex = 0;
    double fixed = 0;
    double most = 1;

    // As wide as its content.
    Cell(BlockPtr own)
        : block(std::move(own)) {}
    Cell(BlockPtr own, double flexWeight, double fixedWidth, double mostOfRow = 1)
        : block(std::move(own))
        , flex(flexWeight)
        , fixed(fixedWidth)
        , most(mostOfRow) {}
};
using Cells = std::vector<Cell>;

// Takes a share of the width that is left.
Cell flexible(BlockPtr block, double weight = 1);
Cell fixed(double width, BlockPtr block);
// As wide as its content, up to this share of the row.
Cell atMost(double share, BlockPtr block);
Cell gap(double width);

// Baseline: the first lines of text stand level. Equal: boxes are as high as the highest.
enum class Stand { top, center, bottom, baseline, equal };

// Cells beside each other.
BlockPtr row(Cells cells, Stand stand = Stand::top);
// Blocks of their own width beside each other, continued on further lines.
BlockPtr wrap(Blocks blocks, double gap);

struct BoxStyle {
    Sides padding;
    std::optional<Color> fill;
    double radius = 0;
    std::optional<Color> border;
    double borderWidth = 0.6;
    // The outer size; 0 follows the content.
    double width = 0, height = 0;
};
BlockPtr box(BlockPtr content, const BoxStyle& style);

// Each column takes its share of the width. The first row may stand on a background of its own, and then
// stays with the second; the foot stays with the last.
struct TableStyle {
    std::vector<double> shares;
    std::optional<Color> headerFill;
};
BlockPtr table(const TableStyle& style, std::vector<Blocks> rows, Blocks foot = {});

// A head with what it stands for. Where that runs on to another page, the head is repeated.
BlockPtr underHead(BlockPtr head, BlockPtr body);

// Broken only when it is higher than a page.
BlockPtr unbroken(BlockPtr block);
// Left out where it would need a page for itself.
BlockPtr neverAlone(BlockPtr block);

// Opens the address when it is clicked in a PDF viewer.
BlockPtr link(BlockPtr content, const QString& address);

} // namespace paper
