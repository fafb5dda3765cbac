#pragma once

#include "network/accept_push.h"

#include <set>

// A shop that is nothing but a data file's JSON.
class JsonShop : public LinkedShop {
public:
    JsonShop() = default;
    explicit JsonShop(const Json& dataFile) {
        for (auto& record : recordsOf(dataFile)) records[record.key] = record.version.json();
    }

    const Json& operator[](const RecordKey& key) const {
        static const Json none;
        const auto found = records.find(key);
        return found == records.end() ? none : found->second;
    }
    std::vector<RecordKey> keys(std::string_view col) const {
        std::vector<RecordKey> found;
        for (const auto& [key, record] : records)
            if (key.col == col) found.push_back(key);
        return found;
    }
    void set(const RecordKey& key, Json record) {
        if (record.is_null())
            records.erase(key);
        else
            records[key] = std::move(record);
        changed.insert(key);
    }
    Json dataFile() const {
        Json file = Json::object();
        for (const auto& [key, record] : records) {
            if (key.col == "settings")
                file["settings"] = record;
            else
                file[key.col].push_back(record);
        }
        return file;
    }

    std::string dataText() const {
        std::string text = "{", collection;
        for (const auto& [key, record] : records) {
            if (key.col == "settings") continue;
            if (key.col != collection)
                text += (collection.empty() ? "" : "],") + jsonText(key.col) + ":[";
            else
                text += ',';
            collection = key.col;
            text += jsonText(record);
        }
        if (!collection.empty()) text += "],";
        return text + R"("settings":)" + jsonText((*this)[{"settings", "settings"}]) + '}';
    }

    Notifier::Subscription listen(std::function<void()>) override { return {}; }
    std::vector<StoredRecord> all() override {
        changed.clear();
        std::vector<StoredRecord> list;
        for (const auto& [key, record] : records) list.push_back({key, record});
        return list;
    }
    std::vector<StoredRecord> touched() override {
        std::vector<StoredRecord> list;
        for (const auto& key : std::exchange(changed, {})) list.push_back({key, record(key)});
        return list;
    }
    Version record(const RecordKey& key) override { return (*this)[key]; }
    std::vector<Version> versions(const std::vector<RecordKey>& keys) override {
        std::vector<Version> found;
        for (const auto& key : keys) found.push_back(record(key));
        return found;
    }
    void edit(const std::function<void()>& work) override { work(); }
    void apply(const std::vector<StoredRecord>& list) override {
        for (const auto& record : list) set(record.key, record.version.json());
    }

    Task<bool> save() override { return saver(); }
    bool readOnly() const override { return false; }
    bool dataIsLost() const override { return lost; }
    void dataHasCome() override { lost = false; }
    std::optional<Time> savedAt() const override { return {}; }
    std::string companysMark() const override { return mark; }
    std::string name() const override { return "Fix & Co"; }
    std::string actor() const override { return "Ann"; }
    void log(const QString& text) override {
        const Json entry{{"at", writtenMoment(Time::now())}, {"user", actor()}, {"text", text.toStdString()}};
        set({"activity", recordId(entry)}, entry);
    }
    bool mayChangeSettings(const std::string&) const override { return true; }

    std::string takeNumber(NumberKind kind, Time date) override {
        static constexpr const char* series[][2] = {{"nextJobNumber", "J"},
                                                    {"nextInvoiceNumber", "INV"},
                                                    {"nextReceiptNumber", "R"},
                                                    {"nextCreditNoteNumber", "CN"},
                                                    {"nextOrderNumber", "PO"}};
        const auto& [counter, prefix] = series[size_t(kind)];
        const RecordKey key{"settings", "settings"};
        Json settings = (*this)[key];
        const qint64 number = wholeAt(settings, counter);
        settings[counter] = number + 1;
        set(key, settings);
        const int digits = kind == NumberKind::receipt ? 5 : 4;
        return QStringLiteral("%1-%2-%3")
            .arg(prefix)
            .arg(date.year())
            .arg(number, digits, 10, QChar('0'))
            .toStdString();
    }
    void raiseCounter(const std::string& counter, qint64 atLeast) override {
        const RecordKey key{"settings", "settings"};
        Json settings = (*this)[key];
        if (wholeAt(settings, counter) >= atLeast) return;
        settings[counter] = atLeast;
        set(key, settings);
    }

    bool lost = false;
    std::string mark;
    std::function<Task<bool>()> saver;

private:
    struct Earlier {
        bool operator()(const RecordKey& a, const RecordKey& b) const {
            return std::tie(a.col, a.id) < std::tie(b.col, b.id);
        }
    };
    std::map<RecordKey, Json, Earlier> records;
    std::set<RecordKey, Earlier> changed;
};

// A disk that keeps nothing.
struct NoFiles : NetworkFiles {
    Task<std::optional<std::string>> read(std::string) override { co_return std::nullopt; }
    Task<> replace(std::string, std::string) override { co_return; }
    Task<> append(std::string, std::string) override { co_return; }
    Task<> aside(std::function<void()> work) override {
        work();
        co_return;
    }
};
