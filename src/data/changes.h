#pragma once

#include "data/shop_data.h"

#include <QHash>
#include <algorithm>

// Which records differ between two states of the shop, the settings aside: found(list, before, now), without
// `before` for a new record and without `now` for one that has gone. The shop of before is a copy of its lists:
//
//     const ShopData before = shop;
//     …
//     eachChange(before, shop, [](const char* list, const auto& before, const auto& now) { … });
//
// It only compares addresses: what reads the same may have been replaced all the same.
template <class Found> void eachChange(const ShopData& before, const ShopData& now, Found found);

// --- How ---

// The records of one list. They mostly stand side by side; those that don't are found by their ids at the end.
template <class T, class Found>
void eachChange(const char* key, const Records<T>& before, const Records<T>& now, Found& found) {
    constexpr size_t near = 64;
    const Ref<T> none;
    Records<T> gone, come;
    const auto nextIn = [](const Records<T>& list, size_t from, const Ref<T>& record) {
        const auto start = list.begin() + ptrdiff_t(from), end = start + ptrdiff_t(std::min(near, list.size() - from));
        return std::find(start, end, record) - start;
    };
    size_t a = 0, b = 0;
    while (a < before.size() && b < now.size()) {
        if (before[a] == now[b]) {
            ++a, ++b;
            continue;
        }
        if constexpr (requires { now[b]->id; })
            if (before[a]->id == now[b]->id) {
                found(key, before[a++], now[b++]);
                continue;
            }
        const size_t removed = size_t(nextIn(before, a, now[b])), added = size_t(nextIn(now, b, before[a]));
        if (removed < std::min(near, before.size() - a))
            gone.insert(gone.end(), before.begin() + ptrdiff_t(a), before.begin() + ptrdiff_t(a + removed)), a += removed;
        else if (added < std::min(near, now.size() - b))
            come.insert(come.end(), now.begin() + ptrdiff_t(b), now.begin() + ptrdiff_t(b + added)), b += added;
        else
            gone.push_back(before[a++]), come.push_back(now[b++]);
    }
    gone.insert(gone.end(), before.begin() + ptrdiff_t(a), before.end());
    come.insert(come.end(), now.begin() + ptrdiff_t(b), now.end());
    if constexpr (requires { none->id; }) {
        QHash<QString, Ref<T>> moved;
        if (!come.empty())
            for (const Ref<T>& record : gone) moved[record->id] = record;
        for (const Ref<T>& record : come) {
            const Ref<T> earlier = moved.take(record->id);
            if (earlier != record) found(key, earlier, record);
        }
        if (come.empty())
            for (const Ref<T>& record : gone) found(key, record, none);
        for (const Ref<T>& record : std::as_const(moved)) found(key, record, none);
    } else {
        for (const Ref<T>& record : gone) found(key, record, none);
        for (const Ref<T>& record : come) found(key, none, record);
    }
}

template <class Found> void eachChange(const ShopData& before, const ShopData& now, Found found) {
    ShopData::eachList(before, [&]<class T>(const char* key, const Records<T>& list) {
        eachChange(key, list, now.listOf<T>(), found);
    });
}
