#include "reports/paper/layout.h"

#include <QUrl>
#include <algorithm>
#include <cairo.h>
#include <numbers>

namespace paper {

void setColor(cairo_t* canvas, Color color) {
    const auto channel = [&](int shift) { return double((color.rgb >> shift) & 0xFF) / 255; };
    cairo_set_source_rgb(canvas, channel(16), channel(8), channel(0));
}

namespace {

void roundedPath(cairo_t* canvas, const Rect& at, double radius) {
    constexpr double quarter = std::numbers::pi / 2;
    const double r = std::min({radius, at.width / 2, at.height / 2});
    cairo_new_sub_path(canvas);
    cairo_arc(canvas, at.x + at.width - r, at.y + r, r, -quarter, 0);
    cairo_arc(canvas, at.x + at.width - r, at.y + at.height - r, r, 0, quarter);
    cairo_arc(canvas, at.x + r, at.y + at.height - r, r, quarter, 2 * quarter);
    cairo_arc(canvas, at.x + r, at.y + r, r, 2 * quarter, 3 * quarter);
    cairo_close_path(canvas);
}

class Box : public Block {
public:
    Box(BlockPtr content, const BoxStyle& style)
        : content_(std::move(content))
        , style_(style) {}

    double width() const override {
        return style_.width > 0 ? style_.width : content_->width() + style_.padding.across();
    }

    double height(double width) const override {
        if (style_.height > 0) return style_.height;
        return content_->height(inner(width)) + style_.padding.down();
    }

    double baseline(double width) const override {
        return style_.padding.top + spareAbove(width) + content_->baseline(inner(width));
    }

    // A box without a height of its own fills its place.
    void draw(cairo_t* canvas, const Rect& place) const override {
        const double width = style_.width > 0 ? std::min(style_.width, place.width) : place.width;
        const double height = style_.height > 0 ? style_.height : std::max(this->height(width), place.height);
        drawFill(canvas, {place.x, place.y, width, height});
        content_->draw(canvas,
                       {place.x + style_.padding.left, place.y + style_.padding.top + spareAbove(width),
                        inner(width), content_->height(inner(width))});
        drawBorder(canvas, {place.x, place.y, width, height});
    }

    // Only a box that is higher than a whole page is broken.
    Broken breakAt(double width, Room room) const override {
        const double around = style_.padding.down();
        if (style_.height > 0 || height(width) <= room.page) return Block::breakAt(width, room);
        const Broken broken = content_->breakAt(inner(width), {room.left - around, room.page - around});
        if (!broken.fits) return Block::breakAt(width, room);
        return {make<Box>(broken.fits, style_), broken.rest ? make<Box>(broken.rest, style_) : nullptr};
    }

private:
    // Content lower than a box of fixed height stands in its middle.
    double spareAbove(double width) const {
        if (style_.height <= 0) return 0;
        return std::max(style_.height - style_.padding.down() - content_->height(inner(width)), 0.0) / 2;
    }

    double inner(double width) const {
        return std::max((style_.width > 0 ? std::min(style_.width, width) : width) - style_.padding.across(),
                        0.0);
    }

    void drawFill(cairo_t* canvas, const Rect& at) const {
        if (style_.fill) {
            roundedPath(canvas, at, style_.radius);
            setColor(canvas, *style_.fill);
            cairo_fill(canvas);
        }
    }

    void drawBorder(cairo_t* canvas, const Rect& at) const {
        if (style_.border) {
            const double half = style_.borderWidth / 2;
            roundedPath(canvas, {at.x + half, at.y + half, at.width - 2 * half, at.height - 2 * half},
                        style_.radius);
            setColor(canvas, *style_.border);
            cairo_set_line_width(canvas, style_.borderWidth);
            cairo_stroke(canvas);
        }
    }

    BlockPtr content_;
    BoxStyle style_;
};

class Line : public Block {
public:
    Line(Color color, double thickness, Printed printed)
        : color_(color)
        , thickness_(thickness)
        , printed_(printed) {}
    double width() const override { return 0; }
    double height(double) const override { return thickness_; }
    void draw(cairo_t* canvas, const Rect& place) const override {
        setColor(canvas, color_);
        const double y = printed_ == Printed::onRoll ? onDot(place.y) : place.y;
        cairo_rectangle(canvas, place.x, y, place.width, thickness_);
        cairo_fill(canvas);
    }

private:
    Color color_;
    double thickness_;
    Printed printed_;
};

class Link : public Block {
public:
    Link(BlockPtr content, const QString& address)
        : content_(std::move(content)) {
        // These signs would end the address in the PDF.
        const QByteArray escaped = QUrl(address)
                                       .toEncoded()
                                       .replace("(", "%28")
                                       .replace(")", "%29")
                                       .replace("\\", "%5C")
                                       .replace("'", "%27");
        attributes_ = "uri='" + escaped + "'";
    }
    Link(BlockPtr content, const QByteArray& attributes)
        : content_(std::move(content))
        , attributes_(attributes) {}
    double width() const override { return content_->width(); }
    double height(double width) const override { return content_->height(width); }
    double baseline(double width) const override { return content_->baseline(width); }
    Broken breakAt(double width, Room room) const override {
        const Broken broken = content_->breakAt(width, room);
        const auto linked = [&](const BlockPtr& part) {
            return part ? make<Link>(part, attributes_) : nullptr;
        };
        return {linked(broken.fits), linked(broken.rest)};
    }
    void draw(cairo_t* canvas, const Rect& place) const override {
        cairo_tag_begin(canvas, CAIRO_TAG_LINK, attributes_.constData());
        content_->draw(canvas, place);
        cairo_tag_end(canvas, CAIRO_TAG_LINK);
    }

private:
    BlockPtr content_;
    QByteArray attributes_;
};

} // namespace

BlockPtr box(BlockPtr content, const BoxStyle& style) {
    return make<Box>(content ? std::move(content) : space(0), style);
}

BlockPtr line(Color color, double thickness) { return make<Line>(color, thickness, Printed::onSheet); }

BlockPtr rollLine() { return make<Line>(black, 2 * printerDot, Printed::onRoll); }

BlockPtr link(BlockPtr content, const QString& address) { return make<Link>(std::move(content), address); }

BlockPtr table(const TableStyle& style, std::vector<Blocks> rows, Blocks foot) {
    Blocks lines;
    for (Blocks& blocks : rows) {
        Cells cells;
        for (std::size_t i = 0; i < blocks.size(); ++i)
            cells.push_back(flexible(std::move(blocks[i]), i < style.shares.size() ? style.shares[i] : 1));
        BlockPtr line = row(std::move(cells));
        const bool isHeader = lines.empty() && style.headerFill;
        const bool aboveFoot = lines.size() + 1 == rows.size() && !foot.empty();
        if (isHeader) line = box(line, {.fill = style.headerFill});
        lines.push_back(isHeader || aboveFoot ? keptWithNext({line}) : line);
    }
    if (!foot.empty()) lines.push_back(unbroken(column(std::move(foot))));
    return column(std::move(lines));
}

} // namespace paper
