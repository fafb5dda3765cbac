#include "network/record_change.h"

#include "network/crypto.h"

#include <QDate>
#include <QTimeZone>

bool isLinked(std::string_view collection, std::string_view id) {
    return std::ranges::count(linkedCollections, collection) ||
           (collection == "settings" && id == "settings");
}

RecordKey RecordKey::of(std::string_view text) {
    const size_t slash = std::min(text.find('/'), text.size());
    return {std::string(text.substr(0, slash)), std::string(text.substr(std::min(slash + 1, text.size())))};
}

Version::Version(const Json& record) {
    if (!record.is_null()) *this = fromText(jsonText(record));
}

static std::string itself(const void* text) { return *static_cast<const std::string*>(text); }

Version Version::fromText(std::string text) {
    return {std::make_shared<const std::string>(std::move(text)), &itself};
}

bool Version::sameAs(const Version& other) const {
    if (record == other.record) return true;
    if (!record || !other.record) return false;
    const std::string a = text(), b = other.text();
    if (a == b) return true;
    // The same writer puts the same record into the same words.
    if (write == other.write && write != &itself) return false;
    return canonical(readJson(a)) == canonical(readJson(b));
}

std::string recordId(const Json& record) {
    const Json& id = at(record, "id");
    if (!id.is_null())
        if (std::string text = plainText(id); !text.empty()) return text;
    return sha256Hex(QByteArray::fromStdString(canonical(record))).left(16).toStdString();
}

std::optional<Time> readMoment(const Json& value) {
    const auto* text = value.get_ptr<const std::string*>();
    if (!text) return {};
    // Time itself carries the 29th of February of any year over into March.
    std::string digits;
    for (const char c : *text) {
        if (c >= '0' && c <= '9') digits += c;
        if (c == '.' || c == ',' || c == '+' || c == 'Z' || (c == '-' && digits.size() > 8)) break;
    }
    const auto number = [&](size_t from, size_t length) {
        return from + length <= digits.size() ? std::stoi(digits.substr(from, length)) : 0;
    };
    if (!QDate::isValid(number(0, 4), number(4, 2), number(6, 2))) return {};
    if (number(8, 2) > 23 || number(10, 2) > 59 || number(12, 2) > 59) return {};
    return Time::parse(std::string_view(*text));
}

std::string writtenMoment(Time at) {
    const QDateTime utc = QDateTime::fromMSecsSinceEpoch(
        (at.micros() - ((at.micros() % 1000) + 1000) % 1000) / 1000, QTimeZone::utc());
    const int micros = int(((at.micros() % 1000) + 1000) % 1000);
    QString text = utc.toString("yyyy-MM-dd'T'HH:mm:ss.zzz");
    if (micros) text += QString::number(micros).rightJustified(3, '0');
    return (text + 'Z').toStdString();
}

std::string RecordChange::text() const {
    const auto quoted = [](const std::string& text) { return jsonText(text); };
    std::string out = R"({"col":)" + quoted(col) + R"(,"id":)" + quoted(id) + R"(,"json":)" + record.text() +
                      R"(,"base":)" + std::to_string(base) + R"(,"at":)" + quoted(writtenMoment(at)) +
                      R"(,"person":)" + quoted(person) + R"(,"device":)" + quoted(device) + R"(,"seq":)" +
                      std::to_string(seq);
    if (from) out += R"(,"from":)" + from->text();
    return out + '}';
}

RecordChange RecordChange::read(const Json& object) {
    const auto optionalText = [&](const char* key) {
        const Json& value = ::at(object, key);
        return value.is_null() ? std::string() : plainText(value);
    };
    const auto version = [&](const char* key) {
        const Json& value = ::at(object, key);
        return value.is_object() ? Version(value) : Version();
    };
    RecordChange change{.col = plainText(::at(object, "col")),
                        .id = plainText(::at(object, "id")),
                        .record = version("json"),
                        .base = wholeAt(object, "base"),
                        .at = readMoment(::at(object, "at")).value_or(Time::now()),
                        .person = optionalText("person"),
                        .device = optionalText("device"),
                        .seq = wholeAt(object, "seq")};
    if (object.contains("from")) change.from = version("from");
    return change;
}

std::string textOf(const std::vector<RecordChange>& changes) {
    std::string out = "[";
    for (const auto& change : changes) {
        if (out.size() > 1) out += ',';
        out += change.text();
    }
    return out + ']';
}

std::vector<RecordChange> readChanges(const Json& list) {
    std::vector<RecordChange> changes;
    if (!list.is_array()) return changes;
    for (const Json& item : list)
        if (item.is_object()) changes.push_back(RecordChange::read(item));
    return changes;
}
