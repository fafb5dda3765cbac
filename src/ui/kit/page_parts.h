#pragma once

#include "ui/kit/box.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"

// The larger parts that pages are put together from.

// A page that opened over the others: a bar with its title, the content, and perhaps a bar at the bottom.
struct PageParts {
    QString title;
    Action close; // the cross in front of the title
    Elements actions;
    Element body; // scrolls by itself where it needs to
    Element bottom;
    QString subtitle;
};
Element fullPage(PageParts parts);
Element appBar(const QString& title, Action close, Elements actions = {}, const QString& subtitle = {});
Element bottomBar(Element content, QMargins padding = {18, 15, 18, 16});

// One numbered step of a long form.
Element stepSection(int number, const QString& title, Element body, const QString& hint = {});

// Two fields beside each other where there is so much room, else below each other.
struct PairShape {
    int from = 520;
    int below = 16;         // between them when one stands below the other
    double secondShare = 1; // of the width; the first has one
};
Element pairOf(Element first, Element second, PairShape shape = {});

// A line of a list: something in front, a title, what is to say about it, and something at the end.
struct RowParts {
    Element leading;
    QString title, subtitle;
    Element trailing;
};
Press listRow(RowParts parts);

// A heading that shows and hides what belongs to it. It remembers whether it is open for as long as it
// stands.
class Expandable : public View {
public:
    using Body = std::function<Element()>;
    Expandable(QString title, QString subtitle, Body body, bool open)
        : title(std::move(title))
        , subtitle(std::move(subtitle))
        , body(std::move(body))
        , open(open) {}
    void update(QString newTitle, QString newSubtitle, Body newBody, bool) {
        title = std::move(newTitle), subtitle = std::move(newSubtitle), body = std::move(newBody);
    }

private:
    Element build() override;
    QString title, subtitle;
    Body body;
    bool open;
};
inline Placed expandable(const QString& title, const QString& subtitle, Expandable::Body body,
                         bool open = false) {
    return view<Expandable>(title, subtitle, std::move(body), open);
}
