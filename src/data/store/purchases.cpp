#include "data/records.h"
#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

#include <QSet>
#include <cmath>

// What the shop buys: goods for its stock, and every other expense.

// --- Finding ---

Records<Purchase> AppStore::purchasesByDate() const {
    Records<Purchase> sorted = purchases;
    std::ranges::stable_sort(sorted, std::greater(), [](const Ref<Purchase>& purchase) {
        return std::pair(purchase->date, purchase->createdAt);
    });
    return sorted;
}

QStringList AppStore::supplierNames() const {
    QStringList names;
    QSet<QString> known;
    const auto add = [&](const QString& supplier) {
        const QString name = supplier.trimmed(), key = name.toLower();
        if (name.isEmpty() || known.contains(key)) return;
        known << key;
        names << name;
    };
    for (const Ref<Purchase>& purchase : purchasesByDate()) add(purchase->supplier);
    for (const Ref<PriceItem>& item : items) add(item->supplier);
    return names;
}

static Records<UsedDevice> boughtInWith(const AppStore& shop, const Purchase& purchase) {
    return recordsWhere(shop.usedDevices, [&](const auto& used) { return used.purchaseId == purchase.id; });
}

// Two deliveries of one order, or two devices bought in: each was booked for goods of its own.
static bool areTwo(const AppStore& shop, const Purchase& a, const Purchase& b) {
    return anyRecord(shop.orders,
                     [&](const PurchaseOrder& order) {
                         return order.purchaseIds.contains(a.id) && order.purchaseIds.contains(b.id);
                     }) ||
           (!boughtInWith(shop, a).empty() && !boughtInWith(shop, b).empty());
}

Ref<Purchase> AppStore::duplicateOf(const Purchase& purchase) const {
    const auto key = [](const QString& text) { return text.trimmed().toLower(); };
    const QString supplier = key(purchase.supplier), reference = key(purchase.reference);
    const double gross = purchase.totals().gross;
    if (supplier.isEmpty()) return {};
    for (const Ref<Purchase>& other : purchases) {
        if (other->id == purchase.id || key(other->supplier) != supplier) continue;
        const bool sameReference = !reference.isEmpty() && key(other->reference) == reference;
        const bool sameAmount = gross > 0 && std::abs(other->totals().gross - gross) < 0.01;
        const bool isAlike = sameReference || (sameAmount && other->date.sameDay(purchase.date));
        if (isAlike && !areTwo(*this, purchase, *other)) return other;
    }
    return {};
}

// --- Booking ---

static Params supplierAndAmount(const Purchase& purchase) {
    return {{"supplier", purchase.supplier.isEmpty() ? tr("unknown supplier") : purchase.supplier},
            {"amount", fmtMoney(purchase.local().gross)}};
}

static double netCostOf(const LineItem& line, const Purchase& purchase) {
    const double net =
        purchase.amountsIncludeTax ? line.unitPrice / (1 + purchase.taxRate / 100) : line.unitPrice;
    return net * (purchase.rate > 0 ? purchase.rate : 1);
}

// What each article has cost, in the shop's currency and without tax.
static QHash<QString, double> costsOf(const Purchase& purchase) {
    QHash<QString, double> costs;
    for (const LineItem& line : purchase.lines)
        if (const double cost = netCostOf(line, purchase); line.itemId && cost > 0)
            costs[*line.itemId] = roundToCents(cost);
    return costs;
}

// What was paid for a second-hand device, and how, decides the tax on its margin and a seller's credit.
static void correctBuyIn(AppStore& shop, const Ref<UsedDevice>& used, const QString& method, double price) {
    UsedDevice& own = shop.change(used);
    const auto asCredit = [&] { return shop.isCreditMethod(own.method) ? own.price : 0; };
    const double before = asCredit();
    own.method = method, own.price = price;
    const double more = asCredit() - before;
    const Ref<Customer> seller = shop.customer(own.sellerId);
    if (!seller || more == 0) return;
    double& credit = shop.change(seller).credit;
    if (more < 0 && credit + more < -moneyTolerance)
        throw ShopError(tr("The customer has used this credit already."));
    credit = roundToCents(credit + more);
}

Ref<Purchase> AppStore::savePurchase(Purchase purchase, Ref<Purchase> replacing) {
    const Edit edit(*this);
    const Ref<Purchase> before = stored(replacing) ? stored(replacing) : find<Purchase>(purchase.id);
    const auto costsBefore = before ? costsOf(*before) : QHash<QString, double>();
    const double paid = roundToCents(purchase.local().gross);
    const bool otherPrice =
        before && purchase.lines.size() == 1 && paid != roundToCents(before->local().gross);
    const bool otherMethod = before && !purchase.method.isEmpty() && purchase.method != before->method;
    if (otherPrice || otherMethod)
        for (const Ref<UsedDevice>& used : boughtInWith(*this, purchase))
            correctBuyIn(*this, used, otherMethod ? purchase.method : used->method,
                         otherPrice ? paid : used->price);
    // Saved once more, a purchase takes its own place: its goods came only once.
    removePurchase(stored(replacing), purchase.photo);
    removePurchase(find<Purchase>(purchase.id), purchase.photo);
    if (purchase.by.isEmpty()) purchase.by = actor();
    purchaseStock(purchase, +1);
    // A note added to an old invoice doesn't bring back its prices.
    for (const auto& [id, cost] : costsOf(purchase).asKeyValueRange())
        if (const Ref<PriceItem> bought = item(id); bought && costsBefore.value(id) != cost)
            change(bought).cost = cost;
    log(tr("Purchase from {supplier} saved: {amount}", supplierAndAmount(purchase)));
    return add(std::move(purchase));
}

void AppStore::deletePurchase(Ref<Purchase> purchase) {
    const Edit edit(*this);
    purchase = stored(purchase);
    if (!purchase) return;
    removePurchase(purchase, {});
    log(tr("Purchase from {supplier} deleted: {amount}", supplierAndAmount(*purchase)));
}

void AppStore::removePurchase(const Ref<Purchase>& purchase, const std::optional<QString>& photoKept) {
    if (!purchase || !erase(purchase)) return;
    purchaseStock(*purchase, -1);
    if (purchase->photo && purchase->photo != photoKept) deleteMedia({*purchase->photo});
}

void AppStore::purchaseStock(const Purchase& purchase, int sign) {
    for (const LineItem& line : purchase.lines) moveStock(line.itemId, sign * line.qty);
}

Task<QString> AppStore::saveReceiptFile(QByteArray bytes, QString extension) {
    return saveMedia(bytes, "receipt", extension);
}
