#include "ui/kit/page_parts.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer_node.h"

Element appBar(const QString& title, Action close, Elements actions, const QString& subtitle) {
    Elements words{heading(title).font(17, theme::bold, -0.3).lineHeight(1.3).cut()};
    if (!subtitle.isEmpty()) words.push_back(caption(subtitle).lineHeight(1.3).cut());
    Elements all;
    if (close) all.push_back(iconButton("close", tr("Close"), std::move(close)).name("page-close"));
    all.push_back(column(std::move(words)).grow());
    for (auto& action : actions) all.push_back(std::move(action));
    return box(column({row(std::move(all)).gap(8).padding({8, 0, 16, 0}).height(55), hairline()}))
        .look({.fill = theme::black});
}

Element bottomBar(Element content, QMargins padding) {
    return box(column({hairline(), padded(padding, std::move(content))}))
        .look({.fill = 0xF20A0A0A})
        .name(bottomBarName);
}

Element fullPage(PageParts parts) {
    Elements all{appBar(parts.title, std::move(parts.close), std::move(parts.actions), parts.subtitle),
                 stack({std::move(parts.body)}).grow()};
    if (parts.bottom) all.push_back(bottomBar(std::move(parts.bottom)));
    return column(std::move(all));
}

Element stepSection(int number, const QString& heading, Element body, const QString& hint) {
    Elements top{row({stepBadge(number), title(heading).grow()}).gap(10)};
    if (!hint.isEmpty()) top.insert(top.end(), {space(6), caption(hint)});
    return column({column(std::move(top)), std::move(body)}).gap(14);
}

Element pairOf(Element first, Element second, PairShape shape) {
    // Built alike both ways, so that what is typed stays when the window becomes narrower.
    return byWidth([=](int width) -> Element {
        if (width < shape.from) return column({column({first}), column({second})}).gap(shape.below);
        return row({column({first}).grow(), column({second}).grow(shape.secondShare)}).across(Across::start);
    });
}

Press listRow(RowParts parts) {
    Elements words{text(parts.title).weight(theme::semibold).cut()};
    if (!parts.subtitle.isEmpty()) words.push_back(caption(parts.subtitle).cut());
    Elements all;
    if (parts.leading) all.push_back(std::move(parts.leading));
    all.push_back(column(std::move(words)).grow());
    if (parts.trailing) all.push_back(std::move(parts.trailing));
    return press(row(std::move(all)))
        .looks({.radius = 12}, {.fill = 0x0AFFFFFF, .radius = 12})
        .padding(10, 8);
}

Element Expandable::build() {
    Elements words{text(title).weight(theme::semibold)};
    if (!subtitle.isEmpty()) words.push_back(caption(subtitle));
    const auto turn = [this] {
        open = !open;
        refresh();
    };
    Elements all{press(row({column(std::move(words)).grow(), icon(open ? "expand_less" : "expand_more")}))
                     .look({.radius = 8})
                     .padding(0, 4)
                     .reach(8)
                     .role(Role::expander, open)
                     .onTap(turn)};
    if (open) all.push_back(body());
    return column(std::move(all)).gap(14);
}
