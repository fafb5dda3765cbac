/*
 * Builds the small pieces that documents share, such as headings, boxes, table cells, tiles and
 * signatures, by nesting the layout's texts, rows, columns and boxes. The functions hold no state:
 * each returns new blocks, apart from `add`, which appends to a list that the caller owns.
 * Optional pieces signal their absence by an empty list or a null block, so callers can put
 * documents together without asking first.
 */
#include "reports/document_blocks.h"

#include "models/format.h"

namespace paper {

void add(Blocks& body, const Blocks& blocks) { body.insert(body.end(), blocks.begin(), blocks.end()); }

BlockPtr heading(const QString& text) {
    const TextStyle look{.color = accent, .size = 8, .bold = true, .spacing = 1.2};
    // Kept with what follows, so that a heading doesn't end a page alone. `paper::text` is written
    // out because the parameter hides the function of that name.
    return keptWithNext({space(14), paper::text(text.toUpper(), look), space(6)});
}

Blocks section(const QString& title, const QString& content) {
    if (content.trimmed().isEmpty()) return {};
    return {heading(title), text(content)};
}

BlockPtr titledBox(const QString& title, Blocks blocks) {
    const BlockPtr caption = text(title.toUpper(), {.color = muted, .size = 7, .bold = true});
    blocks.insert(blocks.begin(), {caption, space(4)});
    return box(column(std::move(blocks)), {.padding = Sides::all(10), .fill = panel, .radius = 6});
}

Blocks named(const QString& name, const Blocks& rows) {
    Blocks blocks{text(name, {.size = 11, .bold = true}), space(4)};
    add(blocks, rows);
    return blocks;
}

BlockPtr labelled(const QString& label, const QString& value) {
    // The result is null for a blank value, so code that uses the block directly has to check it
    // first.
    if (value.trimmed().isEmpty()) return nullptr;
    // The label has a fixed width, so values in rows below each other start at the same place; the
    // baseline setting lines up the smaller label with its value.
    return column(
        {row({fixed(74, text(label, {.color = muted, .size = 8})), flexible(text(value))}, Stand::baseline),
         space(2)});
}

BlockPtr facts(const Blocks& labelled) {
    Cells cells;
    for (const BlockPtr& fact : labelled) {
        // Gaps go only between facts: three facts make five cells, and the fact cells share the
        // remaining width.
        if (!cells.empty()) cells.push_back(gap(10));
        cells.push_back(flexible(fact));
    }
    return box(row(std::move(cells)), {.padding = {10, 10, 10, 0}});
}

BlockPtr boxOfFacts(const Blocks& labelled) {
    return box(facts(labelled), {.padding = {0, 0, 0, 8}, .fill = panel, .radius = 6});
}

BlockPtr tableCell(const QString& text, const TextStyle& style, Align align) {
    return box(paper::text(text, style, {.align = align}), {.padding = Sides::all(4)});
}

BlockPtr tick(const QString& text) {
    const BlockPtr cross = paper::text("x", {.size = 6.5, .bold = true}, {.align = Align::center});
    const BlockPtr square = box(cross, {.border = ink, .borderWidth = 0.7, .width = 8, .height = 8});
    // The 1.8 above the square lowers it towards the middle of the text line beside it.
    return column(
        {row({column({space(1.8), square}), gap(6), flexible(paper::text(text, {.size = 8.5}))}), space(3)});
}

BlockPtr ring(BlockPtr content, Color color, double side, double thickness) {
    // A radius of half the side rounds the square into a circle: a side of 40 gets a radius of 20.
    return box(
        std::move(content),
        {.radius = side / 2, .border = color, .borderWidth = thickness, .width = side, .height = side});
}

BlockPtr tile(const QString& label, const QString& value, Color color, double width) {
    const BlockPtr caption = text(label.toUpper(), {.color = muted, .size = 6.5, .bold = true});
    const BlockPtr figure = text(value, {.color = color, .size = 11, .bold = true});
    return box(column({caption, space(3), figure}),
               {.padding = Sides::all(8), .fill = panel, .radius = 5, .width = width});
}

// A signature as large as it was written, where there is room, standing on its line.
static BlockPtr writtenName(const QString& file) {
    constexpr double widest = 260, highest = 46;
    constexpr double pointsPerPixel = 0.25; // half a point for each on a screen of double density
    const Picture ink = file.isEmpty() ? Picture() : Picture::ink(file);
    // With no picture, the full height stays free, which leaves room to sign by hand.
    if (!ink) return space(highest);
    // The tightest of three limits sets the width, and the height follows, so the proportions
    // stay. A picture of 1600 by 200 pixels has limits of 400, 260 and 368, so it becomes 260 wide
    // and 32.5 high; one of 800 by 400 is held to 92 by 46.
    const double width = std::min({ink.pixelsWide() * pointsPerPixel, widest, highest * ink.aspect()});
    const double height = width / ink.aspect();
    // The space above fills the block up to 46, so the signature rests on the line, and that line
    // sits equally low with or without a picture.
    return column({space(highest - height), row({picture(ink, width, height)})});
}

BlockPtr signature(const Signature& signature, const Issuer& issuer) {
    // An empty file name counts as unsigned, the same as none. The time in the caption depends
    // only on `at`.
    const bool isSigned = signature.file && !signature.file->isEmpty();
    const QString when = signature.at ? " · " + fmtDateTime(*signature.at) : QString();
    return column({writtenName(isSigned ? issuer.mediaFile(*signature.file) : QString()), line(rule),
                   space(3), text(signature.caption + when, {.color = muted, .size = 8})});
}

} // namespace paper
