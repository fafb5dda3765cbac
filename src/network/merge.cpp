#include "network/merge.h"

#include <algorithm>
#include <map>
#include <optional>
#include <unordered_map>

namespace {

using Rows = std::vector<const Json*>;

bool isCounter(std::string_view col, std::string_view key) {
    return (col == "items" && key == "stock") ||
           (col == "customers" && (key == "credit" || key == "points")) ||
           (col == "giftCards" && key == "balance");
}

Rows rowsOf(const Json& list) {
    Rows rows;
    if (list.is_array())
        for (const Json& item : list) rows.push_back(&item);
    return rows;
}

bool isListOfObjects(const Json& value) {
    return value.is_array() && std::ranges::all_of(value, [](const Json& item) { return item.is_object(); });
}

// What became of one row: both versions, and the one that both come from. None where a side lacks it.
struct Fate {
    const Json *theirs = nullptr, *mine = nullptr, *base = nullptr;
};

const Json* survivor(const Fate& row, bool theirsNewer) {
    if (!row.theirs || !row.mine) // new on one side, or removed by one
        return row.base ? nullptr : row.theirs ? row.theirs : row.mine;
    if (same(*row.theirs, *row.mine)) return row.mine;
    const bool theirsChanged = !row.base || !same(*row.theirs, *row.base);
    const bool mineChanged = !row.base || !same(*row.mine, *row.base);
    return theirsChanged && (!mineChanged || theirsNewer) ? row.theirs : row.mine;
}

using ByKey = std::unordered_map<std::string, const Json*>;

std::optional<ByKey> keyed(const Rows& rows, const char* field) {
    ByKey map;
    for (const Json* row : rows) {
        const Json& key = at(*row, field);
        if (key.is_null() || !map.emplace(plainText(key), row).second) return {};
    }
    return map;
}

Json mergeKeyed(const Rows& theirs, const Rows& mine, const char* field, const ByKey& t, const ByKey& m,
                const ByKey& b, bool theirsNewer) {
    const auto find = [](const ByKey& map, const std::string& key) {
        const auto found = map.find(key);
        return found == map.end() ? nullptr : found->second;
    };
    Json merged = Json::array();
    const auto add = [&](const Json* row) {
        const std::string key = plainText(at(*row, field));
        if (const Json* kept = survivor({find(t, key), find(m, key), find(b, key)}, theirsNewer))
            merged.push_back(*kept);
    };
    for (const Json* row : mine) add(row);
    for (const Json* row : theirs)
        if (!find(m, plainText(at(*row, field)))) add(row);
    return merged;
}

// Rows without a key of their own, such as the lines of an invoice: each row is the older row with the same
// text, else the one of the same item and description, else new. Returns the base row's place for each row.
std::vector<int> origins(const Rows& side, const Rows& base, bool lastFirst) {
    std::vector<int> origin(side.size(), -1);
    std::vector<bool> taken(base.size());
    const auto match = [&](auto text) {
        std::unordered_map<std::string, std::vector<int>> free;
        for (size_t i = 0; i < base.size(); ++i)
            if (!taken[i]) free[text(*base[i])].push_back(int(i));
        if (!lastFirst)
            for (auto& [name, places] : free) std::ranges::reverse(places);
        for (size_t n = 0; n < side.size(); ++n) {
            const size_t i = lastFirst ? side.size() - 1 - n : n;
            if (origin[i] >= 0) continue;
            const auto found = free.find(text(*side[i]));
            if (found == free.end() || found->second.empty()) continue;
            origin[i] = found->second.back();
            found->second.pop_back();
            taken[size_t(origin[i])] = true;
        }
    };
    match([](const Json& row) { return canonical(row); });
    match([](const Json& row) { return canonical(at(row, "itemId")) + canonical(at(row, "description")); });
    return origin;
}

Json mergeLines(const Rows& theirs, const Rows& mine, const Rows& base, bool theirsNewer) {
    const auto t = origins(theirs, base, true), m = origins(mine, base, false);
    std::vector<const Json*> ofTheirs(base.size()), ofMine(base.size());
    for (size_t i = 0; i < theirs.size(); ++i)
        if (t[i] >= 0) ofTheirs[size_t(t[i])] = theirs[i];
    for (size_t i = 0; i < mine.size(); ++i)
        if (m[i] >= 0) ofMine[size_t(m[i])] = mine[i];
    Json merged = Json::array();
    for (size_t i = 0; i < mine.size(); ++i) {
        if (m[i] < 0)
            merged.push_back(*mine[i]);
        else if (const size_t b = size_t(m[i]);
                 const Json* kept = survivor({ofTheirs[b], mine[i], base[b]}, theirsNewer))
            merged.push_back(*kept);
    }
    for (size_t i = 0; i < theirs.size(); ++i)
        if (t[i] < 0) merged.push_back(*theirs[i]);
    return merged;
}

// As many copies of each row as both sides wanted.
Json mergeMultiset(const Rows& theirs, const Rows& mine, const Rows& base, bool hasBase) {
    struct Count {
        int theirs = 0, mine = 0, base = 0, added = 0;
    };
    std::unordered_map<std::string, Count> counts;
    for (const Json* row : theirs) ++counts[canonical(*row)].theirs;
    for (const Json* row : mine) ++counts[canonical(*row)].mine;
    for (const Json* row : base) ++counts[canonical(*row)].base;
    Json merged = Json::array();
    for (const Rows& side : {mine, theirs})
        for (const Json* row : side) {
            Count& c = counts[canonical(*row)];
            const int wanted = hasBase ? c.mine + c.theirs - c.base : std::max(c.mine, c.theirs);
            if (c.added < wanted) ++c.added, merged.push_back(*row);
        }
    return merged;
}

Json mergeList(const Json& theirList, const Json& myList, const Json& baseList, bool hasBase,
               bool theirsNewer) {
    const Rows theirs = rowsOf(theirList), mine = rowsOf(myList), base = rowsOf(baseList);
    for (const char* field : {"id", "file", "key"}) {
        const auto t = keyed(theirs, field), m = keyed(mine, field), b = keyed(base, field);
        if (t && m && b) return mergeKeyed(theirs, mine, field, *t, *m, *b, theirsNewer);
    }
    const auto areLines = [](const Rows& rows) {
        return std::ranges::all_of(rows, [](const Json* row) { return row->contains("description"); });
    };
    if (hasBase && areLines(theirs) && areLines(mine) && areLines(base))
        return mergeLines(theirs, mine, base, theirsNewer);
    return mergeMultiset(theirs, mine, base, hasBase);
}

Json sum(const Json& mine, const Json& theirs, const Json& base) {
    if (mine.is_number_integer() && theirs.is_number_integer() && base.is_number_integer())
        return mine.get<qint64>() + (theirs.get<qint64>() - base.get<qint64>());
    return mine.get<double>() + (theirs.get<double>() - base.get<double>());
}

// One field of a record that both sides changed; none when the merged record lacks it.
class FieldMerge {
public:
    FieldMerge(const Json& base, std::string_view col, const Json& theirs, const Json& mine, bool theirsNewer)
        : base(base)
        , theirs(theirs)
        , mine(mine)
        , col(col)
        , hasBase(!base.is_null())
        , theirsNewer(theirsNewer) {}

    std::optional<Json> merged(const std::string& key) const {
        const bool inTheirs = theirs.contains(key), inMine = mine.contains(key);
        Json t = at(theirs, key), m = at(mine, key), b = at(base, key);
        if (t.is_array() || m.is_array() || b.is_array()) {
            if (!inTheirs) t = Json::array();
            if (!inMine) m = Json::array();
            if (hasBase && !base.contains(key)) b = Json::array();
        }
        const bool counter = hasBase && isCounter(col, key);
        if (counter)
            for (Json* value : {&t, &m, &b})
                if (value->is_null()) *value = 0;

        if (isListOfObjects(t) && isListOfObjects(m) && (b.is_null() || isListOfObjects(b))) {
            Json list = mergeList(t, m, b, hasBase, theirsNewer);
            if (list.empty() && !inTheirs && !inMine) return {};
            return list;
        }
        if (counter && t.is_number() && m.is_number() && b.is_number()) {
            Json value = sum(m, t, b);
            if (value == 0 && !inTheirs && !inMine) return {};
            return value;
        }
        const bool theirsChanged = !hasBase || !same(t, b), mineChanged = !hasBase || !same(m, b);
        const bool takeTheirs = theirsChanged && (!mineChanged || theirsNewer);
        if (!(takeTheirs ? inTheirs : inMine)) return {};
        return Json(at(takeTheirs ? theirs : mine, key));
    }

private:
    const Json &base, &theirs, &mine;
    std::string_view col;
    bool hasBase, theirsNewer;
};

// What became of a purchase that one side deleted: its goods have left the stock, and what the other side has
// brings none. Two computers that booked one delivery have such versions of it.
bool staysDeleted(const Json& base, std::string_view col, const Json& theirs, const Json& mine) {
    if (col != "purchases" || base.is_null() || theirs.is_null() == mine.is_null()) return false;
    return same(at(theirs.is_null() ? mine : theirs, "lines"), at(base, "lines"));
}

} // namespace

Json mergeRecord(const Json& base, std::string_view col, Side theirs, Side mine) {
    if (same(mine.record, base)) return theirs.record;
    if (staysDeleted(base, col, theirs.record, mine.record)) return {};
    if (theirs.record.is_null() || same(theirs.record, base)) return mine.record;
    if (mine.record.is_null()) return theirs.record;

    const FieldMerge fields(base, col, theirs.record, mine.record, theirs.at > mine.at);
    Json merged = Json::object();
    std::vector<std::string> visited;
    for (const Json* record : {&mine.record, &theirs.record, &base}) {
        if (!record->is_object()) continue;
        for (const auto& [key, value] : record->items()) {
            if (std::ranges::count(visited, key)) continue;
            visited.push_back(key);
            if (auto field = fields.merged(key)) merged[key] = std::move(*field);
        }
    }
    return merged;
}
