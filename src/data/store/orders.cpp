#include "data/records.h"
#include "data/store.h"

#include <limits>

// Orders to suppliers, from the draft to the goods on the shelf.

Records<PurchaseOrder> AppStore::ordersByDate() const {
    return newestFirst(orders, &PurchaseOrder::createdAt);
}

// --- Ordering ---

Ref<PurchaseOrder> AppStore::newOrder(const QString& supplier) {
    return std::make_shared<PurchaseOrder>(
        PurchaseOrder{.number = issueNumber(NumberKind::order), .supplier = supplier, .by = actor()});
}

// Takes over what the store itself has noted on the order since the copy was made that was edited.
static void catchUp(PurchaseOrder& edited, const PurchaseOrder& own) {
    if (own.status != OrderStatus::draft) edited.lines = own.lines; // with what has been received
    edited.status = own.status;
    edited.sentAt = own.sentAt;
    edited.expectedAt = own.expectedAt;
    edited.purchaseIds = own.purchaseIds;
}

void AppStore::saveOrder(Ref<PurchaseOrder> order) {
    if (const Ref<PurchaseOrder> own = stored(orders, order); own && own != order) catchUp(*order, *own);
    if (put(orders, order)) log(tr("Order {number} created", {{"number", order->number}}));
    changed();
}

void AppStore::markOrderSent(Ref<PurchaseOrder> order) {
    order = storedOrGiven(orders, order);
    if (order->status == OrderStatus::draft) order->status = OrderStatus::sent;
    if (!order->sentAt) order->sentAt = Time::now();
    log(tr("Order {number} sent to {supplier}", {{"number", order->number}, {"supplier", order->supplier}}));
    changed();
}

void AppStore::cancelOrder(Ref<PurchaseOrder> order) {
    order = storedOrGiven(orders, order);
    order->status = OrderStatus::cancelled;
    log(tr("Order {number} cancelled", {{"number", order->number}}));
    changed();
}

void AppStore::deleteOrder(Ref<PurchaseOrder> order) {
    if (!erase(orders, order)) return;
    log(tr("Order {number} deleted", {{"number", order->number}}));
    changed();
}

void AppStore::setExpected(Ref<PurchaseOrder> order, std::optional<Time> at) {
    storedOrGiven(orders, order)->expectedAt = at;
    changed();
}

// --- Low stock ---

int AppStore::onOrder(const QString& itemId) const {
    int units = 0;
    for (const Ref<PurchaseOrder>& order : orders) {
        if (order->status == OrderStatus::received || order->status == OrderStatus::cancelled) continue;
        for (const OrderLine& line : order->lines)
            if (line.itemId == itemId) units += std::max(0, line.qty - line.received);
    }
    return units;
}

int AppStore::suggestedQty(const PriceItem& item) const {
    const qint64 least = item.minStock, wanted = std::max(2 * least, least + 1);
    return int(
        std::clamp<qint64>(wanted - item.stock - onOrder(item.id), 0, std::numeric_limits<int>::max()));
}

Records<PurchaseOrder> AppStore::draftOrdersForLowStock() {
    Records<PurchaseOrder> drafts; // one for each supplier
    for (const Ref<PriceItem>& item : lowStock()) {
        const int qty = suggestedQty(*item);
        if (qty < 1) continue;
        const QString supplier = item->supplier.trimmed();
        auto draft = std::ranges::find_if(drafts, [&](const auto& d) { return d->supplier == supplier; });
        if (draft == drafts.end()) draft = drafts.insert(draft, newOrder(supplier));
        (*draft)->lines.append({.itemId = item->id,
                                .description = item->name,
                                .sku = item->sku,
                                .qty = qty,
                                .unitCost = item->cost});
    }
    for (const Ref<PurchaseOrder>& draft : drafts) {
        orders.push_back(draft);
        const QString supplier = draft->supplier.isEmpty() ? tr("unknown supplier") : draft->supplier;
        log(tr("Order {number} drafted for {supplier}", {{"number", draft->number}, {"supplier", supplier}}));
    }
    if (!drafts.empty()) changed();
    return drafts;
}

// --- Goods arrive ---

// Finds the line in the stored order, whose lines may have moved since the receiver's copy was made.
static void countReceived(PurchaseOrder& order, int index, const OrderLine& seen, int qty) {
    const auto isSeen = [&](const OrderLine& line) {
        return line.itemId == seen.itemId && line.description == seen.description;
    };
    if (index >= order.lines.size() || !isSeen(order.lines[index]))
        index = int(std::ranges::find_if(order.lines, isSeen) - order.lines.begin());
    if (index < order.lines.size()) order.lines[index].received += qty;
}

Ref<Purchase> AppStore::receiveOrder(Ref<PurchaseOrder> order, const QMap<int, int>& received,
                                     const QString& reference) {
    const QList<OrderLine> seen = order->lines;
    order = storedOrGiven(orders, order);
    const auto purchase = std::make_shared<Purchase>();
    for (const auto& [index, qty] : received.asKeyValueRange()) {
        if (index < 0 || index >= seen.size() || qty <= 0) continue;
        const OrderLine& line = seen[index];
        purchase->lines.append({.description = line.description,
                                .qty = double(qty),
                                .unitPrice = line.unitCost,
                                .itemId = line.itemId,
                                .unitCost = line.unitCost});
        countReceived(*order, index, line, qty);
    }
    if (purchase->lines.isEmpty()) return {};

    purchase->supplier = order->supplier;
    purchase->taxRate = settings.taxRate;
    purchase->reference = reference.isEmpty() ? order->number : reference;
    purchase->amountsIncludeTax = false;
    purchase->notes = tr("Received on order {number}", {{"number", order->number}});
    order->purchaseIds << purchase->id;
    order->status = order->outstanding() ? OrderStatus::partly : OrderStatus::received;
    if (!order->sentAt) order->sentAt = Time::now();
    const OneOperation whole(*this);
    savePurchase(purchase);
    log(tr("Order {number}: goods received", {{"number", order->number}}));
    changed();
    return purchase;
}
