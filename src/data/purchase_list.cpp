#include "data/purchase_list.h"

#include <limits>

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

QHash<QString, int> unitsOnOrder(const ShopData& shop) {
    QHash<QString, int> units;
    for (const Ref<PurchaseOrder>& order : shop.orders) {
        if (!isOpen(order->status)) continue;
        for (const OrderLine& line : order->lines)
            if (line.itemId) units[*line.itemId] += line.outstanding();
    }
    return units;
}

int suggestedQty(const PriceItem& item, int onOrder) {
    const qint64 least = item.minStock, wanted = std::max(2 * least, least + 1);
    return int(std::clamp<qint64>(wanted - item.stock - onOrder, 0, std::numeric_limits<int>::max()));
}

int itemsToOrder(const ShopData& shop) {
    const auto coming = unitsOnOrder(shop);
    return int(std::ranges::count_if(shop.items, [&](const Ref<PriceItem>& item) {
        return item->lowStock() && suggestedQty(*item, coming.value(item->id)) > 0;
    }));
}
