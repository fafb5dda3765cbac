#pragma once

#include "models/records.h"

#include <QHash>
#include <QString>
#include <algorithm>
#include <optional>

// Finds a list's records by id without walking the list. It never has to be told of changes: what it
// remembers is checked at each look-up.
template <class T> class IdIndex {
public:
    std::optional<size_t> placeOf(const Records<T>& list, const QString& id) const {
        const auto at = places.constFind(id);
        if (at != places.constEnd() && *at < list.size() && list[*at]->id == id) return *at;
        // A record added at the end is the usual news.
        for (size_t i = known; i < list.size(); ++i)
            if (list[i]->id == id) return remember(list), i;
        const auto found = std::find_if(list.begin(), list.end(), [&](const auto& r) { return r->id == id; });
        if (found == list.end()) return {};
        known = 0;
        places.clear();
        remember(list);
        return size_t(found - list.begin());
    }

private:
    void remember(const Records<T>& list) const {
        for (; known < list.size(); ++known)
            if (!places.contains(list[known]->id)) places.insert(list[known]->id, known);
    }

    mutable QHash<QString, size_t> places;
    mutable size_t known = 0;
};
