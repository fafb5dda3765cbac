#pragma once

#include "network/linked_shop.h"

#include <map>

// Two computers may book one delivery before they hear of each other. Both purchases have the same id
// (`AppStore::receiveOrder`), so one of them stays, but each has put the goods on the shelf: what the other
// one brought has to be taken back.

// Whether a purchase that wasn't there before was made on both sides.
bool isBookedTwice(const RecordKey& key, bool before, bool theirs, bool mine);

// How many pieces a purchase brought, by the article's id.
std::map<std::string, qint64> goodsOf(const Json& purchase);
Json withoutGoods(Json article, qint64 pieces);
// Takes back what a purchase brought, from the records that the shop is about to get.
void takeBackGoods(const std::map<std::string, qint64>& goods, std::vector<StoredRecord>& records,
                   LinkedShop& shop);

void logBookedTwice(const Json& purchase, LinkedShop& shop);
