#pragma once

#include "models/fields.h"

#include <QHash>

// Finds a list's records by id without walking the list. It never has to be told of changes: what it
// remembers is checked at each look-up.
template <class T> class IdIndex {
public:
    std::shared_ptr<T> find(const Records<T>& list, const QString& id) const {
        const auto at = places.constFind(id);
        if (at != places.constEnd() && holds(list, *at, id)) return list[*at];
        // A record added at the end is the usual news.
        for (size_t i = known; i < list.size(); ++i)
            if (list[i]->id == id) return remember(list), list[i];
        const auto found = std::find_if(list.begin(), list.end(), [&](const auto& r) { return r->id == id; });
        if (found == list.end()) return {};
        known = 0;
        places.clear();
        remember(list);
        return *found;
    }

private:
    static bool holds(const Records<T>& list, size_t place, const QString& id) {
        return place < list.size() && list[place]->id == id;
    }
    void remember(const Records<T>& list) const {
        for (; known < list.size(); ++known)
            if (!places.contains(list[known]->id)) places.insert(list[known]->id, known);
    }

    mutable QHash<QString, size_t> places;
    mutable size_t known = 0;
};
