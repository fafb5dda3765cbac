#pragma once

#include "network/linked_shop.h"

#include <map>

// Two computers may book one delivery before they hear of each other. Both purchases have the same id
// (`AppStore::receiveOrder`), so one of them stays, but each has put the goods on the shelf: what the other
// one brought has to be taken back.
// Deleting is the same the other way round: each has taken the goods off the shelf, and one of them has to
// put them back. One computer can do that to itself: after a crash it shows what it had deleted until it has
// heard from the main one.

// Whether a purchase was made on both sides, or deleted on both.
bool isBookedTwice(const RecordKey& key, bool before, bool theirs, bool mine);

// How many pieces one side's booking has brought, by the article's id; fewer than none when it deleted the
// purchase.
std::map<std::string, qint64> goodsMoved(const Json& before, const Json& after);
Json withoutGoods(Json article, qint64 pieces);
// Takes back what a booking moved, from the records that the shop is about to get.
void takeBackGoods(const std::map<std::string, qint64>& goods, std::vector<StoredRecord>& records,
                   LinkedShop& shop);

void logBookedTwice(const Json& purchase, LinkedShop& shop); // says nothing of a deleted one
