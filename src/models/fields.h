#pragma once

#include "models/enum_texts.h"
#include "models/json_object_text.h"
#include "models/json_value.h"
#include "models/ordered_map.h"
#include "models/records.h"

#include <QList>
#include <algorithm>
#include <atomic>
#include <future>
#include <memory>
#include <string>
#include <thread>
#include <vector>

// How records are read and written.
//
// A record declares each field once, in the order of the file; reader and writer are both made from it:
//
//     template <class V> void LineItem::fields(V& v) {
//         v("description", description);
//         v("itemId", itemId, writtenWhenSet);
//     }
//     QUELMO_FIELDS(LineItem)
//
// Reading is patient: what is missing or can't be read leaves the record's own default. In particular a
// flag takes only true and false, and a text that is no number counts as 0.0 where an amount stands.
// Where V::reading, the declaration may mend what was read.

struct WrittenWhenSet {};
struct KeptWhenEmpty {};
struct StrictType {};
struct SecretText {};
template <class T> struct Otherwise { T value; };
inline constexpr WrittenWhenSet writtenWhenSet; // left out when empty, none, 0 or false
inline constexpr KeptWhenEmpty keptWhenEmpty;   // an empty text counts as missing: a record's own id
inline constexpr StrictType strictType;         // a value of another type makes the whole record unreadable
inline constexpr SecretText secretText;         // written empty where secrets stay out
template <class T> Otherwise<T> otherwise(T value) { return {value}; } // instead of the record's default

class FieldReader;
class FieldWriter;

template <class T>
concept Record = requires(T& record, FieldReader& reader) {
    record.fields(reader);
};

template <Record T>
T readRecord(const JsonValue& object); // a value that is no object reads like an empty one
template <Record T> T readRecord(std::string_view text) { return readRecord<T>(JsonText(text).root()); }
template <Record T> void writeRecord(const T& record, std::string& out, WriteOptions options = {});
template <Record T> std::string writeRecord(const T& record, WriteOptions options = {});
// Equal when their texts are.
template <Record T> bool sameRecord(const T& a, const T& b) { return writeRecord(a) == writeRecord(b); }

// All objects of a list; anything but a list gives none. A whole shop is read faster by BigJson.
template <Record T> Records<T> readRecords(const JsonValue& list);

// JSON text, piece by piece.
void writeText(QStringView text, std::string& out); // in quotes
void writeNumber(double value, std::string& out);   // 12.0, never 12; what isn't finite becomes 0.0
void writeNumber(qint64 value, std::string& out);
void writeTime(Time value, std::string& out);

namespace fields_detail {

template <class T, template <class...> class Of> constexpr bool is = false;
template <template <class...> class Of, class... Args> constexpr bool is<Of<Args...>, Of> = true;
template <class Rule, class... Rules> constexpr bool has = (std::is_same_v<Rule, Rules> || ...);

template <class T> void pick(std::optional<T>& to, const Otherwise<T>& rule) { to = rule.value; }
template <class T, class Other> void pick(std::optional<T>&, const Other&) {}
template <class T, class... Rules> std::optional<T> fallback(const Rules&... rules) {
    std::optional<T> value;
    (pick(value, rules), ...);
    return value;
}

} // namespace fields_detail

class FieldReader {
public:
    static constexpr bool reading = true;

    explicit FieldReader(const JsonValue& from) {
        if (from.isObject()) keys = Keys{from.object().begin(), from.object().begin(), from.object().end()};
    }

    template <class T, class... Rules>
    void operator()(std::string_view key, T& value, const Rules&... rules) {
        read(find(key), value, rules...);
    }

    bool contains(std::string_view key) { return !find(key).isNull(); }

private:
    using Key = simdjson::dom::object::iterator;
    struct Keys {
        Key begin, next, end;
    };

    // Keys mostly come in the declared order, so the next one is nearly always the one asked for.
    JsonValue find(std::string_view key) {
        if (!keys) return {};
        for (auto it = keys->next; it != keys->end; ++it)
            if (it.key() == key) return take(it);
        for (auto it = keys->begin; it != keys->next; ++it)
            if (it.key() == key) return take(it);
        return {};
    }
    JsonValue take(Key it) {
        const JsonValue value = it.value();
        keys->next = ++it;
        return value;
    }

    template <class T, class... Rules> static void read(const JsonValue& from, T& to, const Rules&... rules) {
        using namespace fields_detail;
        if constexpr (has<StrictType, Rules...>) checkType<T>(from);
        if constexpr (is<T, std::optional>)
            readOptional(from, to, rules...);
        else if constexpr (is<T, QList>)
            readList(from, to, rules...);
        else if constexpr (is<T, OrderedMap>)
            readMap(from, to);
        else if constexpr (std::is_same_v<T, JsonObjectText>)
            to.json = from.isObject() && from.object().size() ? from.printedText().toStdString() : "";
        else if constexpr (Record<T>)
            to = from.isObject() ? readRecord<T>(from) : T{};
        else if constexpr (NamedEnum<T>) {
            if (const auto named = enumNamed<T>(from.name()))
                to = *named;
            else
                to = fallback<T>(rules...).value_or(to);
        } else if constexpr (std::is_same_v<T, bool>)
            to = from.boolean().value_or(to);
        else if constexpr (std::is_same_v<T, Time>)
            to = from.time().value_or(to);
        else if (from.isNull())
            return;
        else if constexpr (std::is_same_v<T, double>)
            to = from.number();
        else if constexpr (std::is_same_v<T, int>)
            to = from.whole(to);
        else {
            static_assert(std::is_same_v<T, QString>, "no reading rule for this type");
            QString text = from.text();
            if (!has<KeptWhenEmpty, Rules...> || !text.isEmpty()) to = std::move(text);
        }
    }

    template <class T, class... Rules>
    static void readOptional(const JsonValue& from, std::optional<T>& to, const Rules&... rules) {
        to.reset();
        if (from.isNull()) return;
        if constexpr (std::is_same_v<T, bool>)
            to = from.boolean();
        else if constexpr (std::is_same_v<T, Time>)
            to = from.time();
        else if constexpr (NamedEnum<T>) {
            to = enumNamed<T>(from.name());
            if (!to) to = fields_detail::fallback<T>(rules...);
        } else {
            read(from, to.emplace());
            if constexpr (std::is_same_v<T, QString> && !fields_detail::has<StrictType, Rules...>)
                if (to->isEmpty()) to.reset();
        }
    }

    template <class T, class... Rules>
    static void readList(const JsonValue& from, QList<T>& to, const Rules&... rules) {
        to.clear();
        if (!from.isList()) {
            to = fields_detail::fallback<QList<T>>(rules...).value_or(to);
            return;
        }
        const auto list = from.list();
        if constexpr (!NamedEnum<T>) to.reserve(qsizetype(list.size()));
        for (const JsonValue item : list) {
            if constexpr (std::is_same_v<T, QString>)
                to.append(item.printedText());
            else if constexpr (Record<T>) {
                if (item.isObject()) to.append(readRecord<T>(item));
            } else {
                const auto named = enumNamed<T>(item.name());
                if (named && !to.contains(*named)) to.append(*named);
            }
        }
    }

    template <class T> static void readMap(const JsonValue& from, OrderedMap<T>& to) {
        to.clear();
        if (!from.isObject()) return;
        for (const auto [key, value] : from.object()) {
            T& entry = to[QString::fromUtf8(key.data(), qsizetype(key.size()))];
            if constexpr (std::is_same_v<T, QString>)
                entry = JsonValue(value).printedText();
            else
                read(JsonValue(value), entry);
        }
    }

    template <class T> static void checkType(const JsonValue& from) {
        constexpr bool number = std::is_same_v<T, int> || std::is_same_v<T, double>;
        if (!from.isNull() && !(number ? from.isNumber() : from.isText()))
            throw UnreadableData(number ? "a number was expected" : "a text was expected");
    }

    std::optional<Keys> keys;
};

class FieldWriter {
public:
    static constexpr bool reading = false;

    FieldWriter(std::string& to, WriteOptions how)
        : out(to)
        , options(how) {}

    template <class T, class... Rules>
    void operator()(std::string_view key, const T& value, const Rules&...) {
        using namespace fields_detail;
        if constexpr (has<WrittenWhenSet, Rules...>)
            if (!isSet(value)) return;
        out += first ? '"' : ',';
        if (!first) out += '"';
        first = false;
        out += key;
        out += "\":";
        if (has<SecretText, Rules...> && !options.secrets)
            out += "\"\"";
        else
            write(value);
    }

private:
    template <class T> static bool isSet(const T& value) {
        if constexpr (fields_detail::is<T, std::optional>)
            return value.has_value();
        else if constexpr (requires { value.isEmpty(); })
            return !value.isEmpty();
        else
            return value != T{};
    }

    template <class T> void write(const T& value) {
        using namespace fields_detail;
        if constexpr (is<T, std::optional>)
            value ? write(*value) : void(out += "null");
        else if constexpr (is<T, QList>) {
            separated('[', value, ']', [this](const auto& item) { write(item); });
        } else if constexpr (is<T, OrderedMap>) {
            separated('{', value, '}', [this](const auto& entry) {
                writeText(entry.first, out);
                out += ':';
                write(entry.second);
            });
        } else if constexpr (Record<T>)
            writeRecord(value, out, options);
        else if constexpr (NamedEnum<T>)
            out += '"', out += nameOf(value), out += '"';
        else if constexpr (std::is_same_v<T, JsonObjectText>)
            out += value.isEmpty() ? "{}" : value.json;
        else if constexpr (std::is_same_v<T, bool>)
            out += value ? "true" : "false";
        else if constexpr (std::is_same_v<T, Time>)
            writeTime(value, out);
        else if constexpr (std::is_same_v<T, double>)
            writeNumber(value, out);
        else if constexpr (std::is_same_v<T, int>)
            writeNumber(qint64(value), out);
        else
            writeText(value, out);
    }

    template <class List, class Item>
    void separated(char open, const List& list, char close, Item writeItem) {
        out += open;
        bool next = false;
        for (const auto& item : list) {
            if (next) out += ',';
            next = true;
            writeItem(item);
        }
        out += close;
    }

    std::string& out;
    WriteOptions options;
    bool first = true;
};

// Stands after a record's field declaration, in its source file.
#define QUELMO_FIELDS(Type)                                                                                  \
    template void Type::fields(FieldReader&);                                                                \
    template void Type::fields(FieldWriter&);

template <Record T> T readRecord(const JsonValue& object) {
    T record;
    FieldReader reader(object);
    record.fields(reader);
    return record;
}

template <Record T> void writeRecord(const T& record, std::string& out, WriteOptions options) {
    out += '{';
    FieldWriter writer(out, options);
    const_cast<T&>(record).fields(writer); // one declaration serves both ways; a writer changes nothing
    out += '}';
}

template <Record T> std::string writeRecord(const T& record, WriteOptions options) {
    std::string out;
    writeRecord(record, out, options);
    return out;
}

// Makes many records: every thread takes the next few as long as there are any. An error ends it all.
template <Record T, class MakePart> Records<T> inParts(size_t count, MakePart makePart) {
    constexpr size_t few = 200;
    // More of them only wait for each other while the system hands out memory.
    const size_t threads = std::min({size_t(std::thread::hardware_concurrency()), size_t(4), count / few});
    Records<T> records(count);
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        for (size_t from; (from = next.fetch_add(few)) < count;)
            makePart(from, std::min(from + few, count), records);
    };
    std::vector<std::future<void>> others;
    for (size_t i = 1; i < threads; ++i) others.push_back(std::async(std::launch::async, work));
    work();
    for (auto& other : others) other.get();
    return records;
}

template <Record T> Records<T> readRecords(const JsonValue& list) {
    Records<T> records;
    if (list.isList())
        for (const JsonValue item : list.list())
            if (item.isObject()) records.push_back(std::make_shared<T>(readRecord<T>(item)));
    return records;
}
