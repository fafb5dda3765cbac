#include "data/price_list.h"
#include "data/store.h"
#include "models/article_number.h"

#include <algorithm>
#include <tuple>

double stockValue(const Records<PriceItem>& priceList) {
    double value = 0;
    for (const Ref<PriceItem>& item : priceList)
        if (item->stocked() && item->stock > 0) value += item->stock * item->cost;
    return value;
}

bool isArticleCode(const AppStore& shop, const QString& typed) {
    return !completeArticleNumber(typed).isEmpty() || (typed.size() >= 8 && shop.itemByCode(typed));
}

PriceSearch& priceSearch() {
    static PriceSearch search;
    return search;
}

void PriceSearch::renew(const Records<PriceItem>& priceList) {
    constexpr QChar between(0x1F); // nobody types it, so nothing is found across two texts
    bool moved = entries.size() != priceList.size();
    entries.resize(priceList.size());
    for (size_t i = 0; i < entries.size(); ++i) {
        Entry& entry = entries[i];
        if (entry.item == priceList[i]) continue;
        const PriceItem& now = *priceList[i];
        const QString name = now.name.toLower();
        moved |= !entry.item || entry.item->kind != now.kind || entry.name != name;
        entry.item = priceList[i], entry.name = name;
        entry.texts = name + between + now.sku.toLower();
        entry.ends[0] = entry.texts.size();
        entry.texts += between + now.supplier.toLower();
        entry.ends[1] = entry.texts.size();
        entry.texts += between + now.barcode.toLower();
        entry.ends[2] = entry.texts.size();
        entry.texts += between + now.notes.toLower() + between + now.location.toLower();
        entry.ends[3] = entry.texts.size();
    }
    if (!moved) return;
    // Sorted side by side in memory, which is several times as fast as by way of the entries.
    std::vector<std::tuple<ItemKind, QStringView, size_t>> sorted;
    sorted.reserve(entries.size());
    for (size_t i = 0; i < entries.size(); ++i)
        sorted.emplace_back(entries[i].item->kind, entries[i].name, i);
    std::ranges::sort(sorted);
    order.clear();
    for (const auto& [kind, name, place] : sorted) order.push_back(place);
}

Records<PriceItem> PriceSearch::find(const Records<PriceItem>& priceList, const QString& typed, In in) {
    renew(priceList);
    const QString wanted = typed.trimmed().toLower();
    Records<PriceItem> found;
    found.reserve(wanted.isEmpty() ? order.size() : 0);
    for (const size_t place : order) {
        const Entry& entry = entries[place];
        if (wanted.isEmpty() || QStringView(entry.texts).first(entry.ends[size_t(in)]).contains(wanted))
            found.push_back(entry.item);
    }
    return found;
}
