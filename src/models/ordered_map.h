#pragma once

#include <QList>
#include <QString>
#include <utility>

// Values by name in the order in which they were added, as the shop's files keep them.
template <class Value> class OrderedMap {
public:
    using Entry = std::pair<QString, Value>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> from) {
        for (const Entry& entry : from) (*this)[entry.first] = entry.second;
    }

    Value& operator[](const QString& name) {
        for (Entry& entry : entries)
            if (entry.first == name) return entry.second;
        entries.append({name, Value{}});
        return entries.last().second;
    }
    const Value* find(QStringView name) const {
        for (const Entry& entry : entries)
            if (entry.first == name) return &entry.second;
        return nullptr;
    }
    Value value(QStringView name, const Value& otherwise = {}) const {
        const Value* found = find(name);
        return found ? *found : otherwise;
    }
    bool contains(QStringView name) const { return find(name); }
    bool remove(QStringView name) {
        return entries.removeIf([&](const Entry& entry) { return entry.first == name; }) > 0;
    }
    void clear() { entries.clear(); }

    bool isEmpty() const { return entries.isEmpty(); }
    qsizetype size() const { return entries.size(); }
    auto begin() const { return entries.cbegin(); }
    auto end() const { return entries.cend(); }

    friend bool operator==(const OrderedMap&, const OrderedMap&) = default;

private:
    QList<Entry> entries;
};
