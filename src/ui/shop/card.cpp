#include "ui/shop/card.h"
#include "data/messages/links.h"
#include "data/store.h"
#include "ui/kit/labels.h"
#include "ui/shared/initials.h"
#include "ui/shop/open_link.h"

static Element header(const QString& title, Element atEnd) {
    return wrap({heading(title).font(16, theme::semibold, -0.2).lineHeight(1.3), std::move(atEnd)})
        .gap(8, 6)
        .along(Along::between)
        .minHeight(24);
}

Panel card(const QString& title, Element atEnd, Elements body) {
    return panel(column({header(title, std::move(atEnd)), space(12), column(std::move(body))}), 18);
}

Panel listCard(const QString& title, Element atEnd, Elements rows) {
    Elements all{header(title, std::move(atEnd)), space(2)};
    for (Element& row : rows) {
        if (all.size() > 2) all.push_back(hairline());
        all.push_back(std::move(row));
    }
    return panel(column(std::move(all))).padding({18, 18, 18, 10});
}

Text quietLine(const QString& words) { return text(words).font(13.5).color(theme::secondary); }
Text nameLine(const QString& words) { return text(words).weight(theme::semibold).cut(); }
Text aboutLine(const QString& words) { return text(words).font(12.5).color(theme::secondary).cut(); }

Element fitting(const QString& words, double size, int weight, QRgb color, Qt::Alignment align) {
    return byWidth([=](int room) -> Element {
        const int wanted = std::max(1, widthOf(words, size, weight) + 1);
        const double fits = wanted > room ? size * room / wanted : size;
        return text(words).font(fits, weight).lineHeight(1.3).color(color).align(align).cut();
    });
}

Element colorStrip(QRgb color) { return box({}).look({.fill = color, .radius = 2}).size(4, 44); }

Element personDisc(const QString& person) {
    const QString letters = person.trimmed().isEmpty() ? QStringLiteral("?") : initials(person);
    constexpr QRgb ink = theme::paleLavender;
    return discBadge(text(letters).font(11, theme::bold).color(ink), theme::at(0.15, ink), 30);
}

Press callButton(const Job& job) {
    const Ref<Customer> customer = store->customer(job.customerId);
    const QString number = customer ? smsNumber(customer->phone) : QString();
    Press button = smallButton(tr("Call"), [number] { openLink("tel:" + number); });
    if (number.isEmpty()) button.enabled(false).tip(tr("This customer has no phone number."));
    return button;
}

Element wordsAndButtons(Element front, Elements words, Elements buttons) {
    const Element said = column(std::move(words));
    return byWidth([=](int room) -> Element {
        if (room >= 420) return row({front, column({said}).grow(), row(buttons).gap(8)});
        const Element below = when(!buttons.empty(), [&] { return wrap(buttons); });
        return row({front, column({said, below}).gap(8).grow()}).across(Across::start);
    });
}

Element rowsOf(Elements rows) { return column(std::move(rows)).padding({0, -8, 0, 0}); }
