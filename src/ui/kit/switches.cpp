/*
 * Draws check boxes and switches and sets them in rows that can be pressed as a whole. The two
 * painters hold nothing but the state they show. The look functions give back a Press without a
 * tap handler; the templates in the header add one that passes on the opposite of the state drawn,
 * so the caller has to build the row again with the new value.
 */
#include "ui/kit/switches.h"
#include "ui/kit/drawing.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

namespace {

struct CheckMark {
    bool on;
    bool operator==(const CheckMark&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        // Off is an outline alone; on is a filled box with the icon over it, so the fill has to be
        // painted first.
        if (!on) return paintLook(painter, in, {.border = theme::secondary, .radius = 4, .borderWidth = 1.5});
        paintLook(painter, in, {.fill = theme::white, .radius = 4});
        drawIcon(painter, QStringLiteral("check"), in, 15, theme::black);
    }
};

struct Thumb {
    bool on;
    bool operator==(const Thumb&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        const double radius = in.height() / 2;
        paintLook(painter, in,
                  {.fill = on ? theme::white : theme::field, .border = theme::line, .radius = radius});
        painter.setPen(Qt::NoPen);
        painter.setBrush(theme::color(on ? theme::black : theme::white));
        const double size = on ? 9 : 7;
        // The two sizes are radii. In a box of 44 by 26 the end radius is 13, so the circle's
        // centre lies at 13 from the left when off and at 31 when on, level with the middle of the
        // rounded end.
        painter.drawEllipse(QPointF(on ? in.right() - radius : in.left() + radius, in.center().y()), size,
                            size);
    }
};

} // namespace

Element checkMark(bool on) { return drawing(CheckMark{on}).size(18, 18); }

Press checkBoxLook(const QString& label, const QString& explanation, bool on) {
    Elements words, inside{checkMark(on)};
    if (!label.isEmpty()) words.push_back(text(label));
    if (!explanation.isEmpty()) words.push_back(caption(explanation));
    // Without label and explanation the box stands alone, with no empty column beside it.
    if (!words.empty()) inside.push_back(column(std::move(words)));
    // With an explanation the box lines up with the top of the words; a single line is centred
    // against it.
    return press(row(std::move(inside)).across(explanation.isEmpty() ? Across::center : Across::start))
        .look({.radius = 8})
        .padding(0, 8)
        .reach(8)
        .role(Role::checkBox, on);
}

Press switchLook(const QString& label, const QString& explanation, bool on) {
    Elements words{text(label).weight(theme::semibold)};
    if (!explanation.isEmpty()) words.push_back(caption(explanation));
    // The words take all the spare width, which pushes the switch to the end of the row.
    return press(row({column(std::move(words)).grow(), drawing(Thumb{on}).size(44, 26)}))
        .look({.radius = 8})
        .padding(0, 8)
        .reach(8)
        .role(Role::checkBox, on);
}
