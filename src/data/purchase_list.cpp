#include "data/purchase_list.h"

static bool holds(const Purchase& purchase, const QString& wanted) {
    const auto has = [&](const QString& text) { return text.contains(wanted, Qt::CaseInsensitive); };
    return has(purchase.supplier) || has(purchase.reference) || has(purchase.notes) ||
           has(labelOf(purchase.category)) ||
           std::ranges::any_of(purchase.lines, [&](const LineItem& line) { return has(line.description); });
}

PurchaseList purchaseList(const AppStore& shop, std::optional<TimeRange> period, const QString& typed) {
    const QString wanted = typed.trimmed();
    PurchaseList list;
    for (const Ref<Purchase>& purchase : shop.purchasesByDate()) {
        if (period && (purchase->date < period->from || purchase->date >= period->to)) continue;
        if (!wanted.isEmpty() && !holds(*purchase, wanted)) continue;
        const Totals worth = purchase->local();
        list.net += worth.net, list.tax += worth.tax, list.gross += worth.gross;
        list.purchases.push_back(purchase);
    }
    return list;
}

bool isOpen(OrderStatus status) {
    return status != OrderStatus::received && status != OrderStatus::cancelled;
}

int openOrders(const ShopData& shop) {
    return int(std::ranges::count_if(shop.orders, [](const auto& order) { return isOpen(order->status); }));
}
