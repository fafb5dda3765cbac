#include "data/price_list.h"
#include "data/records.h"
#include "data/store.h"
#include "models/article_number.h"
#include "models/format.h"

// The price list, and the stock of its parts.

// --- Finding ---

// Without a copy of each: a scanner doesn't wait.
static bool isSame(QStringView code, QStringView wanted) {
    code = code.trimmed();
    return code.size() == wanted.size() && code.compare(wanted, Qt::CaseInsensitive) == 0;
}

Ref<PriceItem> AppStore::itemByCode(const QString& code) const {
    const QString wanted = code.trimmed();
    if (wanted.isEmpty()) return {};
    for (const auto field : {&PriceItem::barcode, &PriceItem::sku})
        for (const Ref<PriceItem>& item : items)
            if (isSame((*item).*field, wanted)) return item;
    // Price tags add the check digit to a number that is stored without it.
    const bool isWhole = wanted.size() == 13 && !completeArticleNumber(wanted).isEmpty();
    return isWhole ? itemByCode(wanted.left(12)) : Ref<PriceItem>();
}

Records<PriceItem> AppStore::itemsSorted() const { return priceSearch().find(items, {}); }

Records<PriceItem> AppStore::lowStock() const {
    return recordsWhere(items, [](const PriceItem& item) { return item.lowStock(); });
}

// --- Changing ---

void AppStore::addPriceItems(const Records<PriceItem>& added) {
    const Edit edit(*this);
    items.insert(items.end(), added.begin(), added.end());
}

Ref<PriceItem> AppStore::upsertItem(PriceItem item) {
    const Edit edit(*this);
    log(tr("Price list: {name} saved ({price})", {{"name", item.name}, {"price", fmtMoney(item.price)}}));
    return put(std::move(item));
}

// Documents that name the item keep its id and their own text.
void AppStore::deleteItem(Ref<PriceItem> item) {
    const Edit edit(*this);
    if (!erase(item)) return;
    log(tr("Price list: {name} deleted", {{"name", item->name}}));
}

void AppStore::applyStocktake(const QList<std::pair<Ref<PriceItem>, int>>& counted) {
    const Edit edit(*this);
    int adjusted = 0;
    for (const auto& [listed, count] : counted) {
        const Ref<PriceItem> item = stored(listed);
        if (!item || !item->stocked() || item->stock == count) continue;
        log(tr("Stocktake: {name} {before} → {after}",
               {{"name", item->name}, {"before", item->stock}, {"after", count}}));
        change(item).stock = count;
        ++adjusted;
    }
    if (!adjusted) return;
    log(trn(adjusted, "Stocktake done: 1 item adjusted", "Stocktake done: {n} items adjusted"));
}
