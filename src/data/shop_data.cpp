#include "data/shop_data.h"

#include "util/memory.h"

#include <QtConcurrent>

namespace {
// Enough to keep a copy of some records worth a thread's while.
constexpr size_t recordsPerThread = 2500;

template <class T> void replaceByCopies(Records<T>& records) {
    const auto copyPart = [&](size_t from) {
        const size_t end = std::min(from + recordsPerThread, records.size());
        const auto block = std::make_shared<std::vector<T>>(); // one piece of memory instead of thousands
        block->reserve(end - from);
        useLargePages(block->data(), (end - from) * sizeof(T));
        for (size_t i = from; i < end; ++i) records[i] = {block, &block->emplace_back(*records[i])};
    };
    if (records.size() <= recordsPerThread) return copyPart(0);
    QList<size_t> parts;
    for (size_t from = 0; from < records.size(); from += recordsPerThread) parts.append(from);
    QtConcurrent::blockingMap(parts, copyPart);
}

void writeKey(const char* key, std::string& out) {
    out += ",\"";
    out += key;
    out += "\":";
}

void writeField(const char* key, const QString& text, std::string& out) {
    writeKey(key, out);
    writeText(text, out);
}
} // namespace

ShopData ShopDocument::copyOf(const ShopData& data) {
    ShopData copy = data;
    ShopData::eachList(copy, [](const char*, auto& records) { replaceByCopies(records); });
    return copy;
}

ShopDocument ShopDocument::read(const BigJson& json) {
    if (!json.root().isObject()) throw UnreadableData("the file holds no shop");
    ShopDocument document{.savedAt = json["savedAt"].time(),
                          .device = json["device"].text(),
                          .deviceId = json["deviceId"].text(),
                          .writeId = json["writeId"].text()};
    document.data.settings = readRecord<AppSettings>(json["settings"]);
    ShopData::eachList(document.data, [&]<class T>(const char* key, Records<T>& records) {
        records = json.records<T>(key);
    });
    return document;
}

std::string ShopDocument::text(WriteOptions options) const {
    std::string out = R"({"app":"Quelmo Technician Console","schema":1,"savedAt":)";
    writeTime(savedAt.value_or(Time::now()), out);
    writeField("device", device, out);
    writeField("deviceId", deviceId, out);
    writeField("writeId", writeId, out);
    writeKey("settings", out);
    writeRecord(data.settings, out, options);
    ShopData::eachList(data, [&](const char* key, const auto& records) {
        writeKey(key, out);
        writeRecords(records, out, options);
    });
    out += '}';
    return out;
}
