#include "reports/paper/text.h"

#include "reports/paper/fonts.h"
#include "reports/paper/text_line.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <pango/pangocairo.h>

namespace paper {
namespace {

using Layout = std::shared_ptr<PangoLayout>;

constexpr double lineHeight = 1.25; // times the size; fonts ask for more than paper has to spare

double points(int pangoUnits) { return double(pangoUnits) / PANGO_SCALE; }

void addLook(PangoAttrList* looks, const TextStyle& style, guint start, guint end) {
    const auto add = [&](PangoAttribute* attribute) {
        attribute->start_index = start;
        attribute->end_index = end;
        pango_attr_list_insert(looks, attribute);
    };
    const auto channel = [&](int shift) { return guint16(((style.color.rgb >> shift) & 0xFF) * 0x101); };
    add(pango_attr_family_new("Noto Sans,Noto Sans Arabic,Noto Sans Hebrew"));
    add(pango_attr_size_new(int(std::lround(style.size * PANGO_SCALE))));
    add(pango_attr_weight_new(style.bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL));
    add(pango_attr_foreground_new(channel(16), channel(8), channel(0)));
    add(pango_attr_line_height_new_absolute(int(std::lround(lineHeight * style.size * PANGO_SCALE))));
    // A hyphen at the end of a line would look like a part of an address or a serial number.
    add(pango_attr_insert_hyphens_new(FALSE));
    if (style.spacing != 0) add(pango_attr_letter_spacing_new(int(std::lround(style.spacing * PANGO_SCALE))));
}

// Without signs that not every reader and printer can show.
QString printable(QString text) {
    text.removeIf([](QChar sign) {
        return sign.category() == QChar::Other_Control && sign != '\n' && sign != '\r' && sign != '\t';
    });
    return text.replace("→", "->").replace("✓", "OK").replace("฿", "THB");
}

Layout layoutOf(const std::vector<Run>& runs) {
    Layout layout(pango_layout_new(textContext()), [](PangoLayout* old) { g_object_unref(old); });
    PangoAttrList* looks = pango_attr_list_new();
    QByteArray all;
    for (const Run& run : runs) {
        const auto start = guint(all.size());
        all += printable(run.text).toUtf8();
        addLook(looks, run.style, start, guint(all.size()));
    }
    // An empty text is as high as one line of its look.
    if (all.isEmpty() && !runs.empty()) addLook(looks, runs.front().style, 0, G_MAXUINT);
    pango_layout_set_text(layout.get(), all.constData(), int(all.size()));
    pango_layout_set_attributes(layout.get(), looks);
    pango_attr_list_unref(looks);
    pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    return layout;
}

class Text : public Block {
public:
    Text(Layout layout, Align align, double slack, int firstLine, int endLine)
        : layout_(std::move(layout))
        , align_(align)
        , slack_(slack)
        , firstLine_(firstLine)
        , endLine_(endLine) {}

    double width() const override {
        if (ownWidth_ < 0) {
            pango_layout_set_width(layout_.get(), -1);
            PangoRectangle extents;
            pango_layout_get_extents(layout_.get(), nullptr, &extents);
            ownWidth_ = points(extents.width);
        }
        return ownWidth_;
    }

    double height(double width) const override {
        if (width == measuredAt_) return measuredHeight_;
        wrapAt(width);
        double height = 0;
        eachLine([&](PangoLayoutIter*, const PangoRectangle& line) { height += points(line.height); });
        measuredAt_ = width;
        return measuredHeight_ = height;
    }

    double baseline(double width) const override {
        wrapAt(width);
        double first = -1;
        eachLine([&](PangoLayoutIter* at, const PangoRectangle& line) {
            if (first < 0) first = points(pango_layout_iter_get_baseline(at) - line.y);
        });
        return first;
    }

    void draw(cairo_t* canvas, const Rect& place) const override {
        wrapAt(place.width);
        double y = place.y;
        eachLine([&](PangoLayoutIter* at, const PangoRectangle& line) {
            const double toBaseline = points(pango_layout_iter_get_baseline(at) - line.y);
            cairo_move_to(canvas, place.x + indent(place.width - points(line.width)), y + toBaseline);
            drawLine(canvas, pango_layout_iter_get_line_readonly(at));
            y += points(line.height);
        });
    }

    // At least two lines stand on either page.
    Broken breakAt(double width, Room room) const override {
        wrapAt(width);
        int fitting = 0, all = 0;
        double height = 0;
        eachLine([&](PangoLayoutIter*, const PangoRectangle& line) {
            height += points(line.height);
            all++;
            if (height <= room.left) fitting = all;
        });
        fitting = std::min(fitting, all - 2);
        if (fitting < 2) return Block::breakAt(width, room);
        const int middle = firstLine_ + fitting;
        return {make<Text>(layout_, align_, slack_, firstLine_, middle),
                make<Text>(layout_, align_, slack_, middle, endLine_)};
    }

private:
    double indent(double spare) const {
        return align_ == Align::left ? 0 : align_ == Align::center ? spare / 2 : spare;
    }

    // Slightly more than asked, so that text set at its own width never wraps.
    void wrapAt(double width) const {
        pango_layout_set_width(layout_.get(), int(std::ceil((std::max(width, 0.0) + slack_) * PANGO_SCALE)));
    }

    template <class Visit> void eachLine(Visit visit) const {
        const std::unique_ptr<PangoLayoutIter, decltype(&pango_layout_iter_free)> at(
            pango_layout_get_iter(layout_.get()), pango_layout_iter_free);
        int index = 0;
        do {
            if (index >= endLine_) return;
            if (index++ < firstLine_) continue;
            PangoRectangle line;
            pango_layout_iter_get_line_extents(at.get(), nullptr, &line);
            visit(at.get(), line);
        } while (pango_layout_iter_next_line(at.get()));
    }

    Layout layout_;
    Align align_;
    double slack_;
    int firstLine_, endLine_;
    mutable double ownWidth_ = -1;
    mutable double measuredAt_ = -1, measuredHeight_ = 0;
};

class FittedLine : public Block {
public:
    explicit FittedLine(BlockPtr line)
        : line_(std::move(line)) {}
    double width() const override { return line_->width(); }
    double height(double width) const override { return line_->height(line_->width()) * scaleAt(width); }
    double baseline(double width) const override { return line_->baseline(line_->width()) * scaleAt(width); }

    void draw(cairo_t* canvas, const Rect& place) const override {
        const double scale = scaleAt(place.width);
        cairo_save(canvas);
        cairo_translate(canvas, place.x, place.y);
        cairo_scale(canvas, scale, scale);
        line_->draw(canvas, {0, 0, place.width / scale, place.height / scale});
        cairo_restore(canvas);
    }

private:
    // Never 0, which would fail the whole document.
    double scaleAt(double width) const {
        return std::clamp(width / std::max(line_->width(), 0.01), 0.01, 1.0);
    }

    BlockPtr line_;
};

} // namespace

BlockPtr text(const std::vector<Run>& runs, TextOptions options) {
    // Pango wraps widely spaced text one space too early.
    double slack = 0.1;
    for (const Run& run : runs) slack = std::max(slack, run.style.spacing);
    const int lines = options.fits ? 1 : options.maxLines > 0 ? options.maxLines : INT_MAX;
    Layout layout = layoutOf(runs);
    if (options.maxLines > 0) {
        pango_layout_set_height(layout.get(), -options.maxLines);
        pango_layout_set_ellipsize(layout.get(), PANGO_ELLIPSIZE_END);
    }
    const BlockPtr text = make<Text>(std::move(layout), options.align, slack, 0, lines);
    return options.fits ? make<FittedLine>(text) : text;
}

BlockPtr text(const QString& text, const TextStyle& style, TextOptions options) {
    return paper::text(std::vector<Run>{{text, style}}, options);
}

} // namespace paper
