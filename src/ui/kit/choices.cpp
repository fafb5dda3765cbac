/*
 * Builds the elements for choosing: chips, segments, tiles, rows with rings, and tabs. Those that
 * take Options walk through them by index, mark the entry at `chosen` and give each press a tap
 * that hands its index to `choose`. Nothing here changes what is chosen: another choice shows once
 * the element is built again from new Options. With `chosen` at -1 no entry is marked.
 * SegmentFrame and RadioMark hold just the values their painting depends on, so two that are equal
 * look alike in the same place.
 */
#include "ui/kit/choices.h"
#include "ui/kit/drawing.h"

#include <QPainterPath>
#include <cmath>

// The radius of 17 is half the height of 34, which makes the ends half circles. Role and tap are
// left to the caller.
Press chipLook(const QString& label, bool chosen, const QString& name) {
    Elements inside;
    if (!name.isEmpty()) inside.push_back(icon(name, 16));
    inside.push_back(text(label).font(12.5, chosen ? theme::semibold : theme::medium).cut());
    Look look{.fill = chosen ? theme::raised : theme::field,
              .border = chosen ? theme::at(0.3, theme::white) : theme::line,
              .radius = 17};
    Look hovered = look;
    hovered.fill = chosen ? theme::chosen : 0xFF191B1E;
    // With its room of 4 on all sides, a chip 34 high takes presses over a height of 42.
    return press(row(std::move(inside)).gap(6).along(Along::center))
        .looks(look, hovered)
        .padding(13, 0)
        .height(34)
        .room(4)
        .oneStop();
}

Element removableChip(const QString& label, const QString& tip, Action remove, Action tap,
                      const QString& name) {
    const auto cross =
        press(icon("close", 16, theme::secondary)).look({.radius = 12}).padding(4).room(4).tip(tip);
    Elements inside;
    if (!name.isEmpty()) inside.push_back(icon(name, 16));
    inside.push_back(text(label).font(12.5, theme::semibold).cut().maxWidth(240));
    const Line words = row(std::move(inside)).gap(6);
    // With a tap, the words become a press of their own beside the cross, so that each has its own
    // action. Without one they are merely padded, by the same 13 and 4, and so stand in the same
    // place.
    const Element start = tap ? Element(press(words)
                                            .look({.radius = 17})
                                            .padding({13, 0, 4, 0})
                                            .height(34)
                                            .label(label)
                                            .onTap(std::move(tap)))
                              : padded({13, 0, 4, 0}, words);
    return box(row({start, Press(cross).onTap(std::move(remove))}).gap(0))
        .look({.fill = theme::raised, .border = theme::at(0.3, theme::white), .radius = 17})
        .padding({0, 0, 5, 0})
        .height(34);
}

namespace {

// The frame around segments, with the chosen one filled and cut to the frame's round ends.
struct SegmentFrame {
    int count, chosen;
    bool operator==(const SegmentFrame&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        // Half a pixel inwards, so that the line, one pixel wide, lies wholly inside the area.
        const QRectF frame = in.adjusted(0.5, 0.5, -0.5, -0.5);
        // The width is divided by `count`, which must not be 0; segmentsLook() passes at least 1.
        const double radius = frame.height() / 2, width = in.width() / count;
        if (chosen >= 0) {
            QPainterPath round, part;
            round.addRoundedRect(frame, radius, radius);
            // With three segments over a width of 126 and `chosen` at 1, this part goes from 42 to
            // 84. What it shares with the round frame is filled, so the first and the last segment
            // don't stick out at the corners.
            part.addRect(QRectF(in.x() + chosen * width, in.y(), width, in.height()));
            painter.fillPath(round & part, theme::color(theme::chosen));
        }
        painter.setPen(theme::color(theme::line));
        painter.setBrush(Qt::NoBrush);
        painter.drawRoundedRect(frame, radius, radius);
    }
};

} // namespace

Element segmentsLook(Options options, SegmentStyle style) {
    const bool small = style == SegmentStyle::small, large = style == SegmentStyle::large;
    const bool withText = style != SegmentStyle::icons, asWideAsWords = small || large;
    const int height = large ? 44 : small ? 32 : 34, side = large ? 20 : small ? 11 : 16;
    const double size = large ? 14 : small ? 12.5 : 13;
    int widest = 0;
    Elements all;
    for (int i = 0; i < int(options.all.size()); ++i) {
        const auto& one = options.all[size_t(i)];
        const bool chosen = i == options.chosen;
        const QRgb ink = chosen ? theme::white : theme::secondary;
        Elements inside;
        if (!one.icon.isEmpty()) inside.push_back(icon(one.icon, 18, ink));
        if (withText)
            inside.push_back(
                text(one.label).font(size, chosen ? theme::semibold : theme::medium).color(ink).cut());
        // Measured in semibold, the weight of the chosen one, whichever that is now: the width
        // stays the same when the choice changes.
        if (asWideAsWords) widest = std::max(widest, widthOf(one.label, size, theme::semibold));
        Press segment =
            press(row(std::move(inside)).gap(8).along(Along::center)).look({.radius = height / 2.0});
        // The tap comes after `options` is gone, so it keeps its own copies of the function and
        // the index.
        segment.oneStop().role(Role::radio, chosen).label(one.label).onTap([choose = options.choose, i] {
            choose(i);
        });
        // Small and large segments have no padding of their own, as the frame's width already
        // counts `side` twice for each.
        if (withText)
            segment.padding(asWideAsWords ? 0 : side, 0).grow();
        else
            segment.tip(one.label).width(42);
        all.push_back(segment.height(height));
    }
    const int count = std::max(1, int(options.all.size()));
    Stack frame = stack({drawing(SegmentFrame{count, options.chosen}), row(std::move(all)).gap(0)});
    // Three large segments whose widest label takes 50 make 3 * (50 + 2 * 20) = 270.
    if (asWideAsWords) frame.width(count * (widest + 2 * side));
    // Icons alone take 42 each, the width that every segment was given above, so the painted parts
    // lie exactly under the presses.
    return withText ? frame.height(height) : frame.size(42 * count, height);
}

Element choiceTilesLook(Options options, int minTile) {
    constexpr int gap = 8, side = 4;
    constexpr double size = 11.5;
    // Two lines of 11.5 at a line height of 1.2 need 27.6, which fits into 28 before scaling.
    const int labelHeight = theme::scaled(28); // two lines, so that the icons line up
    for (const auto& one : options.all)        // no word is broken
        for (const QString& word : one.label.split(u' '))
            minTile = std::max(minTile, widthOf(word, size) + 2 * side + gap);
    Elements tiles;
    for (int i = 0; i < int(options.all.size()); ++i) {
        const auto& one = options.all[size_t(i)];
        const bool chosen = i == options.chosen;
        const QRgb ink = chosen ? theme::white : theme::secondary;
        const Look look{.fill = chosen ? theme::indigo : theme::field, .border = theme::line, .radius = 14};
        Look hovered = look;
        if (!chosen) hovered.fill = 0xFF191B1E;
        const auto label =
            text(one.label).font(size).lineHeight(1.2).color(ink).lines(2).align(Qt::AlignHCenter);
        tiles.push_back(press(column({icon(one.icon, 22, ink), centered(label).height(labelHeight)})
                                  .gap(2)
                                  .across(Across::center)
                                  .along(Along::center))
                            .looks(look, hovered)
                            .padding(side, 0)
                            .height(38 + labelHeight)
                            .oneStop()
                            .role(Role::radio, chosen)
                            .onTap([choose = options.choose, i] { choose(i); }));
    }
    return grid(minTile, std::move(tiles)).gap(gap);
}

namespace {
struct RadioMark {
    bool chosen;
    bool operator==(const RadioMark&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        painter.setPen(QPen(theme::color(chosen ? theme::white : theme::secondary), chosen ? 2 : 1.5));
        // The pen is at most 2 wide and half of it falls outside the ellipse, so an inset of 1
        // keeps the ring within its area.
        painter.drawEllipse(in.adjusted(1, 1, -1, -1));
        if (!chosen) return;
        painter.setPen(Qt::NoPen);
        painter.setBrush(Qt::white);
        // The dot is 9 across, in a ring that is 16 across when the mark is 18.
        painter.drawEllipse(in.center(), 4.5, 4.5);
    }
};
} // namespace

Element radioRowsLook(Options options) {
    Elements rows;
    for (int i = 0; i < int(options.all.size()); ++i) {
        const bool chosen = i == options.chosen;
        // The text grows, so that the press covers the whole row and not just the words.
        rows.push_back(
            press(row({drawing(RadioMark{chosen}).size(18, 18), text(options.all[size_t(i)].label).grow()}))
                .look({.radius = 8})
                .padding(0, 8)
                .reach(8)
                .oneStop()
                .role(Role::radio, chosen)
                .onTap([choose = options.choose, i] { choose(i); }));
    }
    return column(std::move(rows));
}

Element tabsLook(Options options) {
    Elements all;
    for (int i = 0; i < int(options.all.size()); ++i) {
        const auto& one = options.all[size_t(i)];
        const bool chosen = i == options.chosen;
        const QRgb ink = chosen ? theme::white : theme::secondary;
        Elements inside;
        if (!one.icon.isEmpty()) inside.push_back(icon(one.icon, 18, ink));
        inside.push_back(text(one.label).weight(theme::semibold).color(ink).cut());
        // Each tab has a bar 2 high below it, which is clear unless the tab is chosen. As it is
        // there for all, the tabs keep their height when the choice changes.
        all.push_back(column({press(row(std::move(inside)).gap(8).along(Along::center))
                                  .look({.radius = 8})
                                  .padding(16, 0)
                                  .height(42)
                                  .role(Role::tab, chosen)
                                  .onTap([choose = options.choose, i] { choose(i); }),
                              box({}).look({.fill = chosen ? theme::white : 0, .radius = 1}).height(2)}));
    }
    // Tabs that don't fit go on to another line, 4 below; the thin line stands once, under all of
    // them.
    return column({wrap(std::move(all)).gap(0, 4), box({}).look({.fill = theme::line}).height(1)});
}
