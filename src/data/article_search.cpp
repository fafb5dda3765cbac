#include "data/article_search.h"

#include <numeric>

ArticleSearch::Found ArticleSearch::find(const QString& typed, int atMost) {
    renew();
    const QString wanted = typed.trimmed().toLower();
    Found found;
    for (const size_t place : order) {
        const Entry& entry = entries[place];
        if (!wanted.isEmpty() && !entry.text.contains(wanted)) continue;
        if (found.count++ < atMost) found.first.push_back(entry.item);
    }
    return found;
}

Ref<PriceItem> ArticleSearch::theOne(const QString& typed) {
    if (typed.trimmed().isEmpty()) return {};
    if (const Ref<PriceItem> item = shop.itemByCode(typed)) return item;
    const Found found = find(typed, 1);
    return found.count == 1 ? found.first[0] : nullptr;
}

// A sale replaces the articles that it takes out of stock: their texts and their order stay.
void ArticleSearch::renew() {
    bool reordered = entries.size() != shop.items.size();
    entries.resize(shop.items.size());
    for (size_t i = 0; i < entries.size(); ++i) {
        const Ref<PriceItem>& now = shop.items[i];
        Entry& entry = entries[i];
        if (entry.item == now) continue;
        const Ref<PriceItem> before = std::exchange(entry.item, now);
        // Apart, so that no match runs from one into the next.
        QString text = QStringList{now->name, now->sku, now->supplier, now->barcode}.join('\n').toLower();
        if (before && before->kind == now->kind && text == entry.text) continue;
        entry.name = now->name.toLower();
        entry.text = std::move(text);
        reordered = true;
    }
    if (!reordered) return;
    order.resize(entries.size());
    std::iota(order.begin(), order.end(), size_t(0));
    std::ranges::stable_sort(order, [this](size_t a, size_t b) {
        const Entry &one = entries[a], &other = entries[b];
        if (one.item->kind != other.item->kind) return one.item->kind == ItemKind::part;
        return one.name < other.name;
    });
}
