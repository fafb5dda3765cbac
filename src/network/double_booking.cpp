#include "network/double_booking.h"

#include "l10n/l10n.h"
#include "models/fields.h"

#include <algorithm>

bool isBookedTwice(const RecordKey& key, bool before, bool theirs, bool mine) {
    return key.col == "purchases" && theirs == mine && theirs != before;
}

std::map<std::string, qint64> goodsMoved(const Json& before, const Json& after) {
    std::map<std::string, qint64> goods;
    const auto add = [&](const Json& purchase, int sign) {
        for (const LineItem& line : readRecord<Purchase>(jsonText(purchase)).lines)
            if (line.itemId) goods[line.itemId->toStdString()] += sign * PriceItem::asStock(line.qty);
    };
    add(before, -1);
    add(after, +1);
    return goods;
}

Json withoutGoods(Json article, qint64 pieces) {
    const auto read = readRecord<PriceItem>(jsonText(article));
    if (read.stocked()) article["stock"] = PriceItem::asStock(double(read.stock) - double(pieces));
    return article;
}

void takeBackGoods(const std::map<std::string, qint64>& goods, std::vector<StoredRecord>& records,
                   LinkedShop& shop) {
    for (const auto& [id, pieces] : goods) {
        const RecordKey key{"items", id};
        auto article = std::ranges::find(records, key, &StoredRecord::key);
        if (article == records.end()) article = records.insert(article, {key, shop.record(key)});
        if (article->version) article->version = withoutGoods(article->version.json(), pieces);
    }
}

void logBookedTwice(const Json& purchase, LinkedShop& shop) {
    if (purchase.is_null()) return;
    const std::string* supplier = textAt(purchase, "supplier");
    shop.log(tr("Delivery from {supplier} was booked on two computers: it counts once",
                {{"supplier", supplier && !supplier->empty() ? QString::fromStdString(*supplier)
                                                             : tr("unknown supplier")}}));
}
