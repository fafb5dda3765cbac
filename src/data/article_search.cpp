#include "data/article_search.h"
#include "data/price_list.h"

#include <algorithm>

ArticleSearch::Found ArticleSearch::find(const QString& typed, int atMost) const {
    Records<PriceItem> all = priceSearch().find(shop.items, typed, PriceSearch::In::barcodeToo);
    const int count = int(all.size());
    const auto firstPart =
        std::ranges::find(all, ItemKind::part, [](const Ref<PriceItem>& item) { return item->kind; });
    std::rotate(all.begin(), firstPart, all.end());
    if (count > atMost) all.resize(size_t(atMost));
    return {std::move(all), count};
}

Ref<PriceItem> ArticleSearch::theOne(const QString& typed) const {
    if (typed.trimmed().isEmpty()) return {};
    if (const Ref<PriceItem> item = shop.itemByCode(typed)) return item;
    const Found found = find(typed, 1);
    return found.count == 1 ? found.first[0] : nullptr;
}
