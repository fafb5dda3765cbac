#include "ui/exchange/import_preview.h"
#include "models/format.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"
#include "ui/shared/looks.h"

namespace {

constexpr int mostShown = 50;

Element line(const QString& iconName, const QString& name, QStringList below) {
    below.removeAll(QString());
    Elements words{text(name).weight(theme::medium).cut()};
    if (!below.isEmpty()) words.push_back(caption(below.join(" · ")).cut());
    return row({icon(iconName, 20, theme::lavender), column(std::move(words)).grow()}).padding(0, 2);
}

Element customerLine(const Customer& customer) {
    return line(customerIcon(customer.kind), customer.name,
                {customer.contactPerson, customer.email, customer.phone});
}

Element itemLine(const PriceItem& item) {
    const QString stock =
        item.stocked() ? tr("{count} in stock", {{"count", QString::number(item.stock)}}) : QString();
    return line(item.kind == ItemKind::part ? "memory" : "handyman", item.name,
                {item.sku, fmtMoney(item.price), stock});
}

Element summary(const ImportOutcome& outcome) {
    const auto more = [](int count, const QString& words) {
        return when(count > 0, [&] { return caption(tr(words, {{"count", QString::number(count)}})); });
    };
    return wrap({text(tr("{count} to import", {{"count", QString::number(outcome.count())}}))
                     .font(20, theme::semibold, -0.3)
                     .name("to-import"),
                 more(outcome.duplicates(), trLater("{count} already in the app")),
                 more(outcome.withoutName(), trLater("{count} without a name"))})
        .gap(16, 0);
}

} // namespace

Element importPreview(const ImportOutcome& outcome, const QString& warning) {
    Elements all{summary(outcome)};
    if (!warning.isEmpty()) all.push_back(text(warning).color(theme::warning));
    all.push_back(space(6));
    const int shown = std::min(outcome.count(), mostShown), hidden = outcome.count() - shown;
    for (size_t i = 0; i < size_t(shown); ++i)
        all.push_back(outcome.isStock() ? itemLine(*outcome.stock.items[i])
                                        : customerLine(*outcome.customers.customers[i]));
    if (hidden > 0)
        all.push_back(text(trn(hidden, "…and 1 more", "…and {n} more")).font(12).color(theme::secondary));
    return column(std::move(all)).gap(2);
}
