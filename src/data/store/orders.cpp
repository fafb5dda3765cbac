#include "data/purchase_list.h"
#include "data/records.h"

// Orders to suppliers, from the draft to the goods on the shelf.

Records<PurchaseOrder> AppStore::ordersByDate() const {
    return newestFirst(orders, &PurchaseOrder::createdAt);
}

// --- Ordering ---

PurchaseOrder AppStore::newOrder(const QString& supplier) {
    return {.number = issueNumber(NumberKind::order), .supplier = supplier, .by = actor()};
}

// Takes over what the store itself has noted on the order since the copy was made that was edited.
static void catchUp(PurchaseOrder& edited, const PurchaseOrder& own) {
    if (own.status != OrderStatus::draft) edited.lines = own.lines; // with what has been received
    edited.status = own.status;
    edited.sentAt = own.sentAt;
    edited.expectedAt = own.expectedAt;
    edited.purchaseIds = own.purchaseIds;
}

Ref<PurchaseOrder> AppStore::saveOrder(PurchaseOrder order) {
    const Edit edit(*this);
    if (const auto own = find<PurchaseOrder>(order.id))
        catchUp(order, *own);
    else
        log(tr("Order {number} created", {{"number", order.number}}));
    return put(std::move(order));
}

void AppStore::markOrderSent(Ref<PurchaseOrder> order) {
    const Edit edit(*this);
    PurchaseOrder& own = change(order);
    if (own.status == OrderStatus::draft) own.status = OrderStatus::sent;
    if (!own.sentAt) own.sentAt = Time::now();
    log(tr("Order {number} sent to {supplier}", {{"number", own.number}, {"supplier", own.supplier}}));
}

void AppStore::cancelOrder(Ref<PurchaseOrder> order) {
    const Edit edit(*this);
    PurchaseOrder& own = change(order);
    own.status = OrderStatus::cancelled;
    log(tr("Order {number} cancelled", {{"number", own.number}}));
}

void AppStore::deleteOrder(Ref<PurchaseOrder> order) {
    const Edit edit(*this);
    if (!erase(order)) return;
    log(tr("Order {number} deleted", {{"number", order->number}}));
}

void AppStore::setExpected(Ref<PurchaseOrder> order, std::optional<Time> at) {
    const Edit edit(*this);
    change(order).expectedAt = at;
}

// --- Low stock ---

int AppStore::onOrder(const QString& itemId) const {
    int units = 0;
    for (const Ref<PurchaseOrder>& order : orders) {
        if (!isOpen(order->status)) continue;
        for (const OrderLine& line : order->lines)
            if (line.itemId == itemId) units += line.outstanding();
    }
    return units;
}

Records<PurchaseOrder> AppStore::draftOrdersForLowStock() {
    const Edit edit(*this);
    const auto coming = unitsOnOrder(*this);
    std::vector<PurchaseOrder> drafts; // one for each supplier
    for (const Ref<PriceItem>& item : lowStock()) {
        const int qty = ::suggestedQty(*item, coming.value(item->id));
        if (qty < 1) continue;
        const QString supplier = item->supplier.trimmed();
        auto draft = std::ranges::find_if(drafts, [&](const auto& d) { return d.supplier == supplier; });
        if (draft == drafts.end()) draft = drafts.insert(draft, newOrder(supplier));
        draft->lines.append({.itemId = item->id,
                             .description = item->name,
                             .sku = item->sku,
                             .qty = qty,
                             .unitCost = item->cost});
    }
    Records<PurchaseOrder> added;
    for (PurchaseOrder& draft : drafts) {
        const QString supplier = draft.supplier.isEmpty() ? tr("unknown supplier") : draft.supplier;
        log(tr("Order {number} drafted for {supplier}", {{"number", draft.number}, {"supplier", supplier}}));
        added.push_back(add(std::move(draft)));
    }
    return added;
}

// --- Goods arrive ---

// Finds the line in the stored order, whose lines may have moved since the receiver's copy was made. Returns
// how much of it had come before.
static int countReceived(PurchaseOrder& order, int index, const OrderLine& seen, int qty) {
    const auto isSeen = [&](const OrderLine& line) {
        return line.itemId == seen.itemId && line.description == seen.description;
    };
    if (index >= order.lines.size() || !isSeen(order.lines[index]))
        index = int(std::ranges::find_if(order.lines, isSeen) - order.lines.begin());
    if (index >= order.lines.size()) return 0;
    return std::exchange(order.lines[index].received, order.lines[index].received + qty);
}

Ref<Purchase> AppStore::receiveOrder(Ref<PurchaseOrder> order, const QMap<int, int>& received,
                                     const QString& reference) {
    const Edit edit(*this);
    const QList<OrderLine> seen = order->lines;
    order = storedOrGiven(order);
    Purchase purchase;
    PurchaseOrder own = *order;
    QStringList delivery{own.id};
    bool completesLine = false;
    for (const auto& [index, qty] : received.asKeyValueRange()) {
        if (index < 0 || index >= seen.size() || qty <= 0) continue;
        const OrderLine& line = seen[index];
        purchase.lines.append({.description = line.description,
                               .qty = double(qty),
                               .unitPrice = line.unitCost,
                               .itemId = line.itemId,
                               .unitCost = line.unitCost});
        const int before = countReceived(own, index, line, qty);
        delivery << line.itemId.value_or("") << line.description << QString::number(before)
                 << QString::number(qty);
        completesLine |= before + qty >= line.qty;
    }
    if (purchase.lines.isEmpty()) return {};

    // Another computer may book the same delivery before the two hear of each other: it is one purchase, and
    // known by its id. The last pieces of a line come only once. Smaller deliveries may be alike: there the
    // supplier's number tells them apart.
    if (!completesLine) delivery << reference.toLower();
    if (const QString id = idFrom(delivery); !find<Purchase>(id)) purchase.id = id;

    purchase.supplier = own.supplier;
    purchase.taxRate = settings.taxRate;
    purchase.reference = reference.isEmpty() ? own.number : reference;
    purchase.amountsIncludeTax = false;
    purchase.notes = tr("Received on order {number}", {{"number", own.number}});
    own.purchaseIds << purchase.id;
    own.status = own.outstanding() ? OrderStatus::partly : OrderStatus::received;
    if (!own.sentAt) own.sentAt = Time::now();
    log(tr("Order {number}: goods received", {{"number", own.number}}));
    change(order) = std::move(own);
    return savePurchase(std::move(purchase));
}
