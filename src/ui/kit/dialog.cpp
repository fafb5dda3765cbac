/*
 * Stacks title, body and actions in a column on a rounded surface. Without a title or actions
 * their part is left out, padding included.
 */
#include "ui/kit/dialog.h"
#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/scroll.h"
#include "ui/kit/text.h"

Element dialogPanel(DialogParts parts) {
    constexpr int side = 24;
    Elements all;
    if (!parts.title.isEmpty()) {
        const Element title = heading(parts.title).font(20, theme::semibold, -0.3).lineHeight(1.25);
        all.push_back(padded({side, side, side, 16},
                             parts.besideTitle ? wrap({title, parts.besideTitle}).gap(10, 6) : title));
    }
    // Room above the first field, whose label stands in its border.
    const QMargins around(side, parts.title.isEmpty() ? side : 6, side, 8);
    // A height of 0 means a body that scrolls as a whole; any other is both the least and the
    // greatest height asked for.
    if (const int height = parts.listHeight)
        all.push_back(
            padded(around, filling(std::move(parts.body))).minHeight(height).maxHeight(height).grow());
    else
        all.push_back(scroll(padded(around, std::move(parts.body))).lined());
    if (!parts.actions.empty())
        all.push_back(padded({side, 16, side, 20}, wrap(std::move(parts.actions)).along(Along::end)));
    // `width` counts without the sides: 400 lets the panel grow up to 448.
    return box(column(std::move(all)))
        .look({.fill = theme::surface, .border = theme::line, .radius = 20})
        .upTo(parts.width + 2 * side);
}
