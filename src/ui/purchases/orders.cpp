#include "ui/purchases/orders.h"
#include "data/edit.h"
#include "data/purchase_list.h"
#include "data/records.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/purchases/order_dialog.h"

namespace {

QRgb colorOf(OrderStatus status) {
    switch (status) {
    case OrderStatus::draft: break;
    case OrderStatus::sent: return theme::lavender;
    case OrderStatus::partly: return theme::warning;
    case OrderStatus::received: return theme::good;
    case OrderStatus::cancelled: return theme::error;
    }
    return theme::secondary;
}

Element orderTile(const PurchaseOrder& order) {
    QStringList about{trn(double(order.lines.size()), "1 line", "{n} lines")};
    if (order.status == OrderStatus::partly)
        about << trn(order.outstanding(), "1 still to come", "{n} still to come");
    about << fmtDate(order.sentAt.value_or(order.createdAt));
    const QString supplier = order.supplier.isEmpty() ? tr("No supplier") : order.supplier;
    return panel(row({iconBadge("local_shipping", colorOf(order.status)),
                      column({text(order.number + " · " + supplier).weight(theme::semibold).cut(),
                              caption(about.join(" · ")).cut()})
                          .grow(),
                      when(order.total() > 0,
                           [&] { return text(fmtMoney(order.total())).weight(theme::semibold); }),
                      row({statusPill(order.status)}).along(Along::end).minWidth(112)})
                     .gap(14))
        .padding({12, 11, 18, 11})
        .onTap([id = order.id] { return showOrderDialog(id); });
}

Element section(const QString& title, const Records<PurchaseOrder>& orders) {
    const auto tile = [orders](int i) {
        const PurchaseOrder& order = *orders[size_t(i)];
        return column({orderTile(order)}).key(order.id);
    };
    return column({sectionTitle(title), list(int(orders.size()), tile).gap(8).usualHeight(64)}).key(title);
}

} // namespace

Element statusPill(OrderStatus status) { return pill(labelOf(status), colorOf(status)); }

OrdersView::OrdersView() { follow(*store); }

Element OrdersView::build() {
    const Records<PurchaseOrder> all = store->ordersByDate();
    if (all.empty())
        return column(
            {actions(),
             emptyState("local_shipping", tr("No orders yet"),
                        tr("Make an order from the parts that are low on stock, send it to the supplier as a "
                           "PDF, and book the delivery when it arrives: the parts go into stock and the cost "
                           "into Purchases."))});
    const auto open = recordsWhere(all, [](const PurchaseOrder& order) { return isOpen(order.status); });
    const auto done = recordsWhere(all, [](const PurchaseOrder& order) { return !isOpen(order.status); });
    return column({actions(),
                   when(!open.empty(),
                        [&] {
                            return section(tr("Open orders ({n})", {{"n", open.size()}}), open);
                        }),
                   when(!done.empty(), [&] { return section(tr("Done\4orders"), done); })})
        .gap(24);
}

Element OrdersView::actions() {
    const int low = itemsToOrder(*store);
    const QString label =
        low ? trn(low, "Order 1 low item", "Order {n} low items") : tr("Nothing is low on stock");
    return wrap({filledButton(
                     label, [this] { start(orderLowStock()); }, "inventory_2")
                     .enabled(low > 0),
                 outlinedButton(
                     tr("New order"), [] { return showOrderDialog(); }, "add")});
}

Task<> OrdersView::orderLowStock() {
    const auto made = edit([](AppStore& shop) { return shop.draftOrdersForLowStock(); });
    if (made.empty()) co_return;
    snack(trn(double(made.size()), "1 draft order made", "{n} draft orders made"));
    if (made.size() == 1) co_await showOrderDialog(made[0]->id);
}
