#include "ui/stock/price_list_page.h"
#include "data/store.h"
#include "models/format.h"
#include "reports/price_tags.h"
#include "ui/documents/shop_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/shared/choice_chips.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"
#include "ui/shop/page_keys.h"
#include "ui/stock/item_dialog.h"
#include "ui/stock/stocktake.h"

namespace {

// What is written below an article's name.
QString about(const PriceItem& item) {
    QStringList parts{labelOf(item.kind), item.sku, item.deviceType ? labelOf(*item.deviceType) : QString(),
                      item.supplier};
    if (!item.location.isEmpty()) parts << tr("at {place}", {{"place", item.location}});
    if (const int coming = item.stocked() ? store->onOrder(item.id) : 0)
        parts << tr("{n} on order", {{"n", coming}});
    parts.removeAll({});
    return parts.join(" · ");
}

Task<> openItem(QString id) {
    if (allowed(Permission::prices)) co_await showPriceItemDialog(id);
}

Element itemTile(const PriceItem& item) {
    const bool isPart = item.kind == ItemKind::part;
    const auto mark = isPart ? iconBadge("memory", theme::lavender) : iconBadge("handyman", theme::gold);
    const Element stock = when(item.stocked(), [&] {
        return pill(tr("{count} in stock", {{"count", item.stock}}),
                    item.lowStock() ? theme::error : theme::good);
    });
    return panel(row({mark,
                      column({text(item.name).weight(theme::semibold).cut(), caption(about(item)).cut()})
                          .grow(),
                      stock,
                      text(fmtMoney(item.price)).weight(theme::semibold).align(Qt::AlignRight).minWidth(96)})
                     .gap(14))
        .padding({8, 7, 18, 7})
        .onTap([id = item.id] { return openItem(id); });
}

Task<> newItem() { co_await showPriceItemDialog({}); }

} // namespace

PriceListPage::PriceListPage() { follow(*store); }

Element PriceListPage::build() {
    listed = priceSearch().find(store->items, query.text());
    std::erase_if(listed, [this](const auto& item) { return !passes(filter, *item); });
    const int side = pagePadding();
    return searchedByTyping(query, {},
                            scroll(column({header(), search(), items()}).padding(side)).key("page"),
                            [this] { refresh(); });
}

Element PriceListPage::header() {
    const QString subtitle = trn(double(store->items.size()), "1 service or part", "{n} services and parts") +
                             " · " +
                             tr("stock value {amount}", {{"amount", fmtMoney(stockValue(store->items))}});
    Elements actions{outlinedButton(
        tr("Price tags"), [this] { start(printTags()); }, "label_outline")};
    if (store->can(Permission::prices)) {
        actions.push_back(outlinedButton(tr("Stocktake"), showStocktake, "inventory"));
        actions.push_back(outlinedButton(
            tr("Import stock"), [] { return importList(ImportTarget::stock); }, "file_upload"));
        actions.push_back(filledButton(tr("New item"), newItem, "add"));
    }
    return pageHeader(tr("Price list"), subtitle, actions).inToolbar();
}

Element PriceListPage::search() {
    const Element input = field("", query)
                              .icon("search")
                              .hint(tr("Search name, SKU, supplier…"))
                              .name("price-list-search")
                              .trailing(searchEnder(query, [this] { refresh(); }))
                              .onChange([this](const QString&) { refresh(); });
    const Element both =
        isWide() ? Element(row({filling(input), filters()}).gap(16)) : column({input, filters()}).gap(12);
    return padded({0, 0, 0, 16}, both);
}

Element PriceListPage::filters() {
    const auto low = std::ranges::count_if(store->items, [](const auto& item) { return item->lowStock(); });
    const Choices<Filter> all{
        {Filter::all, tr("All\4services and parts")},
        {Filter::services, tr("Services")},
        {Filter::parts, tr("Parts")},
        {Filter::low, low ? tr("Low stock ({count})", {{"count", low}}) : tr("Low stock")}};
    return wrap(choiceChips(all, filter, [this](Filter chosen) {
        filter = chosen;
        refresh();
    }));
}

Element PriceListPage::items() {
    if (store->items.empty())
        return emptyState("sell", tr("No prices yet"),
                          tr("Add your standard repairs with fixed prices, and the parts you keep in stock. "
                             "Then add them to a job in one tap."));
    if (listed.empty()) return emptyState("sell", tr("Nothing here"), tr("Try another search or filter."));
    const auto tile = [this](int i) {
        const PriceItem& item = *listed[size_t(i)];
        return column({itemTile(item)}).key(item.id);
    };
    return list(int(listed.size()), tile).gap(8).usualHeight(56).name("price-list");
}

bool PriceListPage::passes(Filter filter, const PriceItem& item) {
    switch (filter) {
    case Filter::services: return item.kind == ItemKind::service;
    case Filter::parts: return item.kind == ItemKind::part;
    case Filter::low: return item.lowStock();
    case Filter::all: break;
    }
    return true;
}

Task<> PriceListPage::printTags() {
    if (listed.empty()) co_return snack(tr("Nothing to print."));
    QList<PriceItem> tagged;
    for (const Ref<PriceItem>& item : listed) tagged << *item;
    const auto make = [tagged](const Issuer& issuer) { return buildPriceTags(tagged, issuer); };
    co_await previewPaper(
        {.fileName = "Price-tags.pdf", .format = priceTagFormat(store->settings), .title = tr("Price tags")},
        make);
}
