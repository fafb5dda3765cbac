/*
 * Draws one laid-out Pango line on a cairo canvas, either through Pango or glyph by glyph.
 * drawLine asks isOurs which way to take: a line is drawn here if it has a run from right to left
 * or letter spacing on every run, and if each of its glyphs can be drawn. drawRun then places a
 * run's glyphs and gives cairo the run's text with clusters, made by words or letters, that tie
 * its bytes to the glyphs. The x position passes from one run to the next, so runs are drawn in
 * the order of the line.
 */
#include "reports/paper/text_line.h"

#include <QByteArray>
#include <pango/pangocairo.h>
#include <vector>

namespace paper {
namespace {

const PangoAttribute* attributeOf(const PangoItem* item, PangoAttrType type) {
    for (const GSList* at = item->analysis.extra_attrs; at; at = at->next) {
        const auto* attribute = static_cast<const PangoAttribute*>(at->data);
        if (attribute->klass->type == type) return attribute;
    }
    return nullptr;
}

// Pango draws no glyph for some signs, and a box for those that no font has.
bool hasGlyphs(const PangoGlyphString* glyphs) {
    for (int i = 0; i < glyphs->num_glyphs; ++i) {
        const PangoGlyph glyph = glyphs->glyphs[i].glyph;
        if (glyph == PANGO_GLYPH_EMPTY || (glyph & PANGO_GLYPH_UNKNOWN_FLAG)) return false;
    }
    return true;
}

// Levels of the bidirectional algorithm are odd for right to left: 1 is Arabic text, 2 a number
// within it.
bool isRightToLeft(const PangoGlyphItem* run) { return run->item->analysis.level % 2 == 1; }

// Lines that are drawn here, so that readers find their words whole and their letters in order.
bool isOurs(const PangoLayoutLine* line) {
    // A line without runs starts as not spaced; otherwise it would count as spaced, since no run
    // could deny it.
    bool anyRightToLeft = false, allSpaced = line->runs != nullptr;
    for (const GSList* at = line->runs; at; at = at->next) {
        const auto* run = static_cast<const PangoGlyphItem*>(at->data);
        // One such glyph leaves the whole line to Pango, because drawRun passes glyph numbers to
        // cairo as they are.
        if (!hasGlyphs(run->glyphs)) return false;
        anyRightToLeft |= isRightToLeft(run);
        allSpaced &= attributeOf(run->item, PANGO_ATTR_LETTER_SPACING) != nullptr;
    }
    return anyRightToLeft || allSpaced;
}

// A run's text with the glyphs that show each part of it, both from left to right.
struct Parts {
    QByteArray text;
    std::vector<cairo_text_cluster_t> clusters;
};

// One part for each word and each blank.
Parts words(const PangoGlyphItem* run, const char* text) {
    Parts words{QByteArray(text, run->item->length), {}};
    const PangoGlyphString* glyphs = run->glyphs;
    // Starts true so that the first glyph opens a part, and back() below has one to work on. "AB
    // C" with a glyph for each sign gives parts of 2, 1 and 1 bytes.
    bool afterBlank = true;
    for (int i = 0; i < glyphs->num_glyphs; ++i) {
        const int start = glyphs->log_clusters[i];
        // A glyph's bytes reach to the start of the next glyph's cluster. Where two glyphs share a
        // cluster, the first adds no bytes and the second adds them all, so the sum stays the
        // length of the run.
        const int end = i + 1 < glyphs->num_glyphs ? glyphs->log_clusters[i + 1] : run->item->length;
        const bool blank = text[start] == ' ';
        if (blank || afterBlank) words.clusters.push_back({0, 0});
        words.clusters.back().num_bytes += end - start;
        words.clusters.back().num_glyphs++;
        afterBlank = blank;
    }
    return words;
}

// One part for each letter, the last one first: readers turn what is written from right to left themselves.
Parts letters(const PangoGlyphItem* run, const char* text) {
    Parts letters;
    const PangoGlyphString* glyphs = run->glyphs;
    // Glyphs stand from left to right, so here their byte offsets fall and end moves down. Two
    // letters of two bytes each have offsets 2 and 0: bytes 2 to 4 are taken first, then 0 to 2.
    for (int i = 0, end = run->item->length; i < glyphs->num_glyphs;) {
        const int start = glyphs->log_clusters[i];
        letters.text += QByteArray(text + start, end - start);
        letters.clusters.push_back({end - start, 0});
        for (; i < glyphs->num_glyphs && glyphs->log_clusters[i] == start; ++i)
            letters.clusters.back().num_glyphs++;
        end = start;
    }
    return letters;
}

void drawRun(cairo_t* canvas, const PangoGlyphItem* run, const char* text, double& x, double y) {
    std::vector<cairo_glyph_t> glyphs;
    for (int i = 0; i < run->glyphs->num_glyphs; ++i) {
        const PangoGlyphInfo& glyph = run->glyphs->glyphs[i];
        // The offsets shift this glyph alone; only its width moves x on for the glyphs after it.
        glyphs.push_back({glyph.glyph, x + pango_units_to_double(glyph.geometry.x_offset),
                          y + pango_units_to_double(glyph.geometry.y_offset)});
        x += pango_units_to_double(glyph.geometry.width);
    }

    if (const PangoAttribute* color = attributeOf(run->item, PANGO_ATTR_FOREGROUND)) {
        const PangoColor& of = reinterpret_cast<const PangoAttrColor*>(color)->color;
        cairo_set_source_rgb(canvas, of.red / 65535.0, of.green / 65535.0, of.blue / 65535.0);
    }
    auto* font = reinterpret_cast<PangoCairoFont*>(run->item->analysis.font);
    cairo_set_scaled_font(canvas, pango_cairo_font_get_scaled_font(font));
    const Parts parts = isRightToLeft(run) ? letters(run, text) : words(run, text);
    // Without flags, cairo takes the clusters in the same order for text and glyphs, which is why
    // letters turns the text round first. The clusters must add up to exactly the bytes and glyphs
    // given.
    cairo_show_text_glyphs(canvas, parts.text.constData(), int(parts.text.size()), glyphs.data(),
                           int(glyphs.size()), parts.clusters.data(), int(parts.clusters.size()),
                           cairo_text_cluster_flags_t(0));
}

} // namespace

void drawLine(cairo_t* canvas, PangoLayoutLine* line) {
    if (!isOurs(line)) return pango_cairo_show_layout_line(canvas, line);
    double x = 0, y = 0;
    cairo_get_current_point(canvas, &x, &y);
    for (const GSList* at = line->runs; at; at = at->next) {
        const auto* run = static_cast<const PangoGlyphItem*>(at->data);
        // The offset counts bytes from the start of the layout's text, while the glyphs' clusters
        // count from the start of the run.
        drawRun(canvas, run, pango_layout_get_text(line->layout) + run->item->offset, x, y);
    }
}

} // namespace paper
