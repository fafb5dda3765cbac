#include "ui/counter/till.h"
#include "l10n/l10n.h"
#include "ui/kit/messages.h"
#include "ui/shop/allowed.h"

static auto placeOf(std::vector<Till::Line>& lines, const QString& key) {
    return std::ranges::find(lines, key, &Till::Line::key);
}

QList<LineItem> Till::items() const {
    QList<LineItem> all;
    for (const Line& line : rung) all << line.item;
    return all;
}

const Till::Line* Till::latest() const {
    const auto at = std::ranges::find(rung, latestKey, &Line::key);
    return at == rung.end() ? nullptr : &*at;
}

void Till::add(const PriceItem& item) {
    const auto known = std::ranges::find(rung, item.id, [](const Line& line) { return line.item.itemId; });
    if (known != rung.end())
        step(known->key, 1);
    else
        add(LineItem{.description = item.name,
                     .qty = 1,
                     .unitPrice = item.price,
                     .isPart = item.kind == ItemKind::part,
                     .itemId = item.id,
                     .unitCost = item.cost});
    if (item.stocked() && item.stock < 1)
        snack(tr("{name} shows 0 in stock. Check the price list count.", {{"name", item.name}}));
}

void Till::addByCode(const QString& code) {
    if (const Ref<PriceItem> item = store->itemByCode(code)) return add(*item);
    snack(tr("No product has the code \"{code}\". Add it to the price list first.", {{"code", code}}));
}

void Till::add(const LineItem& line) {
    rung.push_back({line});
    latestKey = rung.back().key;
    changed.notify();
}

void Till::change(const QString& key, const LineItem& line) {
    if (const auto at = placeOf(rung, key); at != rung.end()) at->item = line;
    changed.notify();
}

void Till::step(const QString& key, int by) {
    const auto at = placeOf(rung, key);
    if (at == rung.end()) return;
    latestKey = key;
    if (by < 0 && at->item.qty <= 1)
        rung.erase(at);
    else
        at->item.qty += by;
    if (isEmpty()) cash.clear();
    changed.notify();
}

void Till::setCustomer(const QString& id) {
    customerId = id;
    changed.notify();
}

void Till::clear() {
    rung.clear();
    customerId.clear();
    cash.clear();
    changed.notify();
}

void Till::restore(const Kept& kept) {
    if (!isEmpty()) return;
    rung = kept.lines;
    if (customerId.isEmpty()) customerId = kept.customerId;
    if (cash.text().isEmpty()) cash.set(kept.cash);
    changed.notify();
}

Totals Till::totals() const {
    double sum = 0;
    for (const Line& line : rung) sum += line.item.qty * line.item.unitPrice;
    return Totals::of(store->settings.pricesIncludeTax, sum, store->settings.taxRate);
}

double Till::toPay(const QString& way) const { return store->inHand(way, totals().gross); }

bool mayCharge(const LineItem& line, const std::optional<LineItem>& before) {
    const bool otherPrice = before && before->itemId && line.unitPrice != before->unitPrice;
    return (!otherPrice && line.qty * line.unitPrice >= 0) || allowed(Permission::discounts);
}
