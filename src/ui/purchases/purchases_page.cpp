#include "ui/purchases/purchases_page.h"
#include "data/assistant/requests.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/purchases/orders.h"
#include "ui/purchases/purchase_dialog.h"
#include "ui/shared/choice_chips.h"
#include "ui/shop/open.h"

namespace {

QString categoryIcon(ExpenseCategory category) {
    switch (category) {
    case ExpenseCategory::stock: return "inventory_2";
    case ExpenseCategory::tools: return "build";
    case ExpenseCategory::premises: return "storefront";
    case ExpenseCategory::shipping: return "local_shipping";
    case ExpenseCategory::software: return "cloud";
    case ExpenseCategory::marketing: return "campaign";
    case ExpenseCategory::office: return "shelves";
    case ExpenseCategory::vehicle: return "directions_car";
    case ExpenseCategory::other: break;
    }
    return "receipt_long";
}

Element amounts(const Purchase& purchase) {
    Elements all{text(fmtMoney(purchase.local().gross)).weight(theme::semibold)};
    if (purchase.isForeign(store->settings.currency))
        all.push_back(caption(purchase.currency + " " + fmtNumber(purchase.totals().gross)).font(12));
    return column(std::move(all)).across(Across::end).minWidth(110);
}

Element purchaseTile(const Purchase& purchase) {
    QString title = purchase.supplier.isEmpty() ? tr("Unknown supplier") : purchase.supplier;
    if (!purchase.reference.isEmpty()) title += " · " + purchase.reference;
    QStringList about{fmtDate(purchase.date), labelOf(purchase.category)};
    const auto isStock = [](const LineItem& line) { return line.itemId.has_value(); };
    if (const auto items = std::ranges::count_if(purchase.lines, isStock))
        about << trn(double(items), "1 item into stock", "{n} items into stock");
    if (!purchase.method.isEmpty()) about << store->settings.methodName(purchase.method);
    const QRgb color = purchase.category == ExpenseCategory::stock ? theme::lavender : theme::notice;
    return panel(row({iconBadge(categoryIcon(purchase.category), color),
                      column({text(title).weight(theme::semibold).cut(), caption(about.join(" · ")).cut()})
                          .grow(),
                      when(purchase.photo, icon("attach_file", 18, theme::secondary)), amounts(purchase)})
                     .gap(14))
        .padding({12, 11, 18, 11})
        .onTap([id = purchase.id] { return showPurchaseDialog(id); });
}

Element figure(const QString& label, const QString& value, const QString& sign) {
    return panel(row({iconBadge(sign, 0xFFC7CBD1, 36),
                      column({caption(label).font(12).lines(2),
                              text(value).font(17, theme::extrabold, -0.2).shrinking()})
                          .grow()}))
        .padding(16, 14);
}

Task<> newPurchase() { return showPurchaseDialog(); }

} // namespace

Element PurchasesPage::build() {
    Elements all{header()};
    if (part == Part::purchases) {
        PurchaseList list = purchaseList(*store, range(), query.text());
        listed = std::move(list.purchases);
        all.insert(all.end(), {partsAnd(actions()), periods(), figures(list), search(), rows()});
    } else {
        all.push_back(partsAnd({}));
        all.push_back(part == Part::orders ? Element(view<OrdersView>()) : usedDevices());
    }
    const int side = pagePadding();
    return scroll(column(std::move(all)).gap(16).padding(side)).key(QString::number(int(part)));
}

Element PurchasesPage::header() {
    const QString title = tr("Purchases");
    if (part == Part::orders)
        return pageHeader(title, tr("Orders to suppliers and what has arrived")).inToolbar();
    if (part == Part::usedDevices)
        return pageHeader(title, tr("Used devices bought in to resell")).inToolbar();
    return pageHeader(title, tr("Supplier invoices, receipts and other costs"),
                      isWide() ? Elements() : actions())
        .inToolbar();
}

Elements PurchasesPage::actions() {
    Elements all;
    if (aiEnabled(store->settings))
        all.push_back(outlinedButton(
            tr("Read a receipt"), [] { return showPurchaseDialog({}, true); }, "auto_awesome"));
    all.push_back(filledButton(tr("New purchase"), newPurchase, "add"));
    return all;
}

// In one place whichever is shown, so that it doesn't jump away under the mouse.
Element PurchasesPage::partsAnd(Elements actions) {
    if (!isWide()) return parts();
    Elements all{parts(), fill()};
    all.insert(all.end(), actions.begin(), actions.end());
    return row(std::move(all)).minHeight(theme::scaled(44));
}

Element PurchasesPage::parts() {
    const int open = openOrders(*store);
    Choices<Part> all{
        {Part::purchases, tr("Purchases"), "receipt_long"},
        {Part::orders, open ? tr("Orders ({n})", {{"n", open}}) : tr("Orders"), "local_shipping"},
        {Part::usedDevices, tr("Used devices"), "smartphone"}};
    int widest = 92;
    for (const auto& one : all) widest = std::max(widest, widthOf(one.label, 13, theme::semibold));
    const int width = (widest + 58) * int(all.size()); // with the icon and the room around it
    const auto choose = [this](Part chosen) {
        part = chosen;
        refresh();
    };
    return row({column({segments(std::move(all), part, choose, SegmentStyle::texts)}).upTo(width)});
}

Element PurchasesPage::periods() {
    const Choices<std::optional<ReportPeriod>> all{{ReportPeriod::thisMonth, tr("This month")},
                                                   {ReportPeriod::lastMonth, tr("Last month")},
                                                   {ReportPeriod::thisYear, tr("This year")},
                                                   {std::nullopt, tr("All\4purchases")}};
    return wrap(choiceChips(all, period, [this](std::optional<ReportPeriod> chosen) {
        period = chosen;
        refresh();
    }));
}

std::optional<TimeRange> PurchasesPage::range() const {
    return period ? std::optional(rangeOf(*period, Time::now())) : std::nullopt;
}

Element PurchasesPage::figures(const PurchaseList& list) {
    const Params tax{{"tax", store->settings.taxLabel()}};
    return grid(isWide() ? 190 : 150,
                {figure(tr("Purchases (net)"), fmtMoney(list.net), "shopping_basket"),
                 figure(tr("{tax} on purchases", tax), fmtMoney(list.tax), "percent"),
                 figure(tr("Total paid"), fmtMoney(list.gross), "payments"),
                 figure(tr("Receipts"), QString::number(listed.size()), "receipt_long")});
}

Element PurchasesPage::search() {
    return field("", query)
        .icon("search")
        .hint(tr("Search supplier, receipt no. or item"))
        .name("purchases-search")
        .onChange([this](const QString&) { refresh(); });
}

Element PurchasesPage::rows() {
    if (store->purchases.empty())
        return emptyState("receipt_long", tr("No purchases yet"),
                          tr("Add supplier invoices and receipts: parts go into stock with their cost, and "
                             "the tax on purchases shows in Reports."),
                          outlinedButton(tr("New purchase"), newPurchase, "add"));
    if (listed.empty())
        return emptyState("receipt_long", tr("Nothing here"), tr("Try another search or period."));
    const auto tile = [this](int i) {
        const Purchase& purchase = *listed[size_t(i)];
        return column({purchaseTile(purchase)}).key(purchase.id);
    };
    return list(int(listed.size()), tile).gap(8).usualHeight(64).name("purchases");
}
