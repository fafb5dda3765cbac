#pragma once

#include "data/shop_data.h"

#include <QHash>

// Which records differ between two states of the shop, the settings aside: found(list, before, now), without
// `before` for a new record and without `now` for one that has gone. The shop of before is a copy of its
// lists:
//
//     const ShopData before = shop;
//     …
//     eachChange(before, shop, [](const char* list, const auto& before, const auto& now) { … });
//
// It only compares addresses: what reads the same may have been replaced all the same.
template <class Found> void eachChange(const ShopData& before, const ShopData& now, Found found);

// --- How ---

// Records mostly keep their places; those that don't are put aside and found by their ids at the end.
template <class T, class Found>
void eachChange(const char* key, const Records<T>& before, const Records<T>& now, Found& found) {
    const auto idOf = [](const Ref<T>& record) {
        if constexpr (requires { record->id; })
            return record->id;
        else
            return record.get(); // a line of the activity log
    };
    auto was = before.begin(), is = now.begin();
    auto wasEnd = before.end(), isEnd = now.end();
    while (was != wasEnd && is != isEnd && wasEnd[-1] == isEnd[-1]) --wasEnd, --isEnd;
    QHash<decltype(idOf(*was)), Ref<T>> gone;
    Records<T> come;
    while (was != wasEnd && is != isEnd) {
        if (*was == *is)
            ++was, ++is;
        else if (idOf(*was) == idOf(*is))
            found(key, *was++, *is++);
        else if (was + 1 != wasEnd && was[1] == *is)
            gone[idOf(*was)] = *was, ++was;
        else
            gone[idOf(*was)] = *was, ++was, come.push_back(*is++);
    }
    for (; was != wasEnd; ++was) gone[idOf(*was)] = *was;
    come.insert(come.end(), is, isEnd);
    for (const Ref<T>& record : come)
        if (const Ref<T> earlier = gone.take(idOf(record)); earlier != record) found(key, earlier, record);
    for (const Ref<T>& record : std::as_const(gone)) found(key, record, Ref<T>());
}

template <class Found> void eachChange(const ShopData& before, const ShopData& now, Found found) {
    ShopData::eachList(before, [&]<class T>(const char* key, const Records<T>& list) {
        eachChange(key, list, now.listOf<T>(), found);
    });
}
