/*
 * Builds the presses behind the text buttons and the round icon button, without a tap, which the
 * caller adds. The style decides on ink, padding, least width and the fills for each state.
 */
#include "ui/kit/controls.h"
#include "ui/kit/progress.h"

Press buttonLook(ButtonStyle style, const QString& label, const QString& iconName) {
    const bool outlined = style == ButtonStyle::outlined || style == ButtonStyle::risky;
    const QRgb ink = style == ButtonStyle::filled  ? theme::black
                     : style == ButtonStyle::risky ? theme::error
                                                   : theme::white;
    const int side = outlined ? 18 : style == ButtonStyle::plain ? 12 : 20;
    Elements inside;
    // The name `working` stands for no icon: it puts a spinner of the same size and ink in its
    // place, so the button keeps its width.
    if (iconName == working)
        inside.push_back(spinner(18, ink));
    else if (!iconName.isEmpty())
        inside.push_back(icon(iconName, 18, ink));
    inside.push_back(
        text(label).font(14, theme::semibold).lineHeight(1.15).color(ink).lines(2).align(Qt::AlignHCenter));
    Press button(row(std::move(inside)).gap(8).along(Along::center));
    button.padding(side, 0).height(44).minWidth(style == ButtonStyle::plain ? 48 : 64);

    // Half the height of 44, for round ends.
    const Look round{.radius = 22};
    auto look = [&](QRgb fill, QRgb border = 0) {
        Look l = round;
        l.fill = fill, l.border = border;
        return l;
    };
    switch (style) {
    case ButtonStyle::filled: return button.looks(look(theme::white), look(0xFFE9EAEC), look(0xFFD6D8DC));
    case ButtonStyle::soft: return button.looks(look(theme::chosen), look(0xFF30343A), look(theme::raised));
    case ButtonStyle::outlined:
    // Given two looks, a press uses the hovered one while it is down as well.
    case ButtonStyle::risky: return button.looks(look(0, theme::line), look(theme::raised, theme::line));
    case ButtonStyle::plain: return button.look(look(0));
    case ButtonStyle::danger: return button.looks(look(theme::danger), look(0xFFC22D3A), look(0xFFAD2734));
    }
    return button;
}

// 40 by 40 with a radius of 20 is a circle; the room of 4 lets it take presses over 48 by 48.
Press iconButtonLook(const QString& name, const QString& tip, QRgb color) {
    return press(row({icon(name, 20, color)}).along(Along::center))
        .size(40, 40)
        .look({.radius = 20})
        .room(4)
        .tip(tip);
}
