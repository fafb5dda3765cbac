#pragma once

#include "data/records.h"

#include <QHash>
#include <utility>

// Finds the records that belong to another one, such as a customer's jobs, without walking through all of
// them. It never has to be told of changes: a changed record is another object, so that each look-up sees
// what is new by comparing the list with the one it knows.
template <class T> class OwnerIndex {
public:
    explicit OwnerIndex(QString T::*owner)
        : owner(owner) {}

    // In the order of the list. While an edit writes to its own records, nothing can be remembered of them.
    Records<T> recordsOf(const QString& id, const Records<T>& list, bool isEditing) {
        if (isEditing) return recordsWhere(list, [&](const T& record) { return record.*owner == id; });
        follow(list);
        Records<T> found;
        for (size_t place = last.value(id); place; place = before[place - 1])
            found.push_back(list[place - 1]);
        std::ranges::reverse(found);
        return found;
    }

private:
    void follow(const Records<T>& list) {
        bool moved = known.size() > list.size();
        for (size_t i = 0; i < known.size() && !moved; ++i) {
            if (known[i] == list[i]) continue;
            moved = (*known[i]).*owner != (*list[i]).*owner;
            known[i] = list[i];
        }
        if (moved) known.clear(), before.clear(), last.clear();
        while (known.size() < list.size()) {
            const Ref<T>& record = known.emplace_back(list[known.size()]);
            before.push_back(std::exchange(last[(*record).*owner], known.size()));
        }
    }

    QString T::*const owner;
    Records<T> known;
    // Places are counted from 1; 0 stands for none.
    QHash<QString, size_t> last; // of each owner's records
    std::vector<size_t> before;  // for each record the one before it of the same owner
};
