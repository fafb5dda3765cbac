#include "data/shop_data.h"

#include "models/big_json.h"

#include <QSet>

namespace {
constexpr size_t pieceSize = 1'000'000;

void writeKey(const char* key, std::string& out) {
    out += ",\"";
    out += key;
    out += "\":";
}

void writeField(const char* key, const QString& text, std::string& out) {
    writeKey(key, out);
    writeText(text, out);
}

// What is booked on a record goes to the first with its id: two with one would share each other's money.
template <class T> int separate(Records<T>& records) {
    int same = 0;
    QSet<QString> ids;
    ids.reserve(qsizetype(records.size()));
    for (Ref<T>& record : records) {
        const qsizetype before = ids.size();
        ids.insert(record->id);
        if (ids.size() > before) continue;
        const auto renamed = std::make_shared<T>(*record);
        renamed->id = newId();
        record = renamed;
        ++same;
    }
    return same;
}

// Older files don't say how a margin was taxed. It stays so, whatever the rate will be later.
void keepMarginTaxRate(ShopData& data) {
    for (Ref<Sale>& sale : data.sales) {
        if (!sale->marginScheme || sale->marginTaxRate) continue;
        const auto completed = std::make_shared<Sale>(*sale);
        completed->marginTaxRate = data.settings.taxRate;
        sale = completed;
    }
}
} // namespace

ShopDocument ShopDocument::read(const BigJson& json) {
    if (!json.root().isObject()) throw UnreadableData("the file holds no shop");
    ShopDocument document{.savedAt = json["savedAt"].time(),
                          .device = json["device"].text(),
                          .deviceId = json["deviceId"].text(),
                          .writeId = json["writeId"].text()};
    document.data.settings = readRecord<AppSettings>(json["settings"]);
    ShopData::eachList(document.data, [&]<class T>(const char* key, Records<T>& records) {
        records = json.records<T>(key);
        if constexpr (requires(T record) { record.id; }) document.sameIds += separate(records);
    });
    keepMarginTaxRate(document.data);
    return document;
}

std::string ShopDocument::text(WriteOptions options) const {
    std::string all;
    writeTo([&](std::string_view piece) { all += piece; }, options);
    return all;
}

void ShopDocument::writeTo(const std::function<void(std::string_view)>& write, WriteOptions options) const {
    std::string out = R"({"app":"Quelmo Technician Console","schema":1,"savedAt":)";
    writeTime(savedAt.value_or(Time::now()), out);
    writeField("device", device, out);
    writeField("deviceId", deviceId, out);
    writeField("writeId", writeId, out);
    writeKey("settings", out);
    writeRecord(data.settings, out, options);
    ShopData::eachList(data, [&](const char* key, const auto& records) {
        writeKey(key, out);
        out += '[';
        bool first = true;
        for (const auto& record : records) {
            if (!std::exchange(first, false)) out += ',';
            writeRecord(*record, out, options);
            if (out.size() < pieceSize) continue;
            write(out);
            out.clear();
        }
        out += ']';
    });
    out += '}';
    write(out);
}
