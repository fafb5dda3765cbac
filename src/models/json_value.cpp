#include "models/json_value.h"

#include "util/number.h"

#include <QByteArray>
#include <array>
#include <cmath>

using namespace simdjson;

namespace {

// A shop's file repeats the same few words (checks, methods, names) a million times: equal short texts
// share their memory.
QString sharedText(std::string_view utf8) {
    if (utf8.empty()) return {};
    const auto fresh = [&] { return QString::fromUtf8(utf8.data(), qsizetype(utf8.size())); };
    if (utf8.size() > 48) return fresh();
    struct Known {
        std::string utf8;
        QString text;
    };
    thread_local std::array<Known, 4096> known;
    Known& slot = known[std::hash<std::string_view>{}(utf8) % known.size()];
    if (slot.utf8 != utf8) slot = {std::string(utf8), fresh()};
    return slot.text;
}

int limited(double value) {
    return int(
        std::clamp(value, double(std::numeric_limits<int>::min()), double(std::numeric_limits<int>::max())));
}

// The parser refuses a whole text for a number beyond a double or for half of a surrogate pair, which
// older files may hold. Such a number becomes a text, which every reader takes for no number.
class Mender {
public:
    explicit Mender(std::string_view text)
        : from(text) {}

    std::string mended() {
        while (at < from.size()) {
            const char c = from[at];
            if (c == '"')
                string();
            else if (c == '-' || (c >= '0' && c <= '9'))
                number();
            else
                out += c, ++at;
        }
        return std::move(out);
    }

private:
    void number() {
        const size_t end = std::min(from.find_first_not_of("+-.eE0123456789", at), from.size());
        const std::string_view digits = from.substr(at, end - at);
        at = end;
        bool valid = false;
        const double value =
            QByteArray::fromRawData(digits.data(), qsizetype(digits.size())).toDouble(&valid);
        const bool tooLarge = std::isinf(value) || (!valid && digits.size() > 1);
        const bool whole = digits.find_first_of(".eE") == std::string_view::npos;
        if (tooLarge)
            out += '"', out += digits, out += '"';
        else if (whole && digits.size() > 18)
            out += printed(value).toStdString();
        else
            out += digits;
    }

    void string() {
        out += from[at++];
        while (at < from.size() && from[at] != '"') {
            if (from[at] != '\\')
                out += from[at++];
            else if (const int unit = escapedUnit(at); unit < 0xD800 || unit > 0xDFFF)
                copy(2);
            else if (const int next = escapedUnit(at + 6); unit < 0xDC00 && next >= 0xDC00 && next <= 0xDFFF)
                copy(12);
            else
                out += "\\ufffd", at += 6;
        }
        copy(1);
    }
    // The UTF-16 unit written as \uXXXX at this place, or -1.
    int escapedUnit(size_t place) const {
        if (place + 6 > from.size() || from[place] != '\\' || from[place + 1] != 'u') return -1;
        bool valid = false;
        const int unit = QByteArray(from.data() + place + 2, 4).toInt(&valid, 16);
        return valid ? unit : -1;
    }
    void copy(size_t count) {
        out += from.substr(std::min(at, from.size()), count);
        at += count;
    }

    std::string_view from;
    size_t at = 0;
    std::string out;
};

} // namespace

QString JsonValue::printedText() const {
    if (!present) return "null";
    switch (element.type()) {
    case dom::element_type::STRING: return sharedText(element.get_string().value_unsafe());
    case dom::element_type::INT64: return QString::number(element.get_int64().value_unsafe());
    case dom::element_type::UINT64:
    case dom::element_type::DOUBLE: return printed(element.get_double().value_unsafe());
    default: return QString::fromStdString(simdjson::to_string(element));
    }
}

double JsonValue::number() const {
    double value = 0;
    if (!present || element.get_double().get(value) == SUCCESS) return value;
    const QByteArray words = text().toUtf8();
    value = words.toDouble();
    return std::isfinite(value) ? value : 0;
}

int JsonValue::whole(int otherwise) const {
    if (!present) return otherwise;
    if (double value = 0; element.get_double().get(value) == SUCCESS) return limited(value);
    bool valid = false;
    const qint64 value = text().toLongLong(&valid);
    return valid ? limited(double(value)) : otherwise;
}

std::optional<bool> JsonValue::boolean() const {
    bool value = false;
    if (!present || element.get_bool().get(value) != SUCCESS) return {};
    return value;
}

std::optional<Time> JsonValue::time() const {
    if (!present) return {};
    return isText() ? Time::parse(name()) : Time::parse(text());
}

std::string_view JsonValue::name() const {
    std::string_view value;
    if (present && element.get_string().get(value) != SUCCESS) return {};
    return value;
}

JsonValue JsonValue::operator[](std::string_view key) const {
    dom::element value;
    if (!isObject() || object().at_key(key).get(value) != SUCCESS) return {};
    return value;
}

void JsonText::parse(std::string_view utf8) {
    if (utf8.starts_with("\xEF\xBB\xBF")) utf8.remove_prefix(3);
    dom::element root;
    auto error = parser->parse(utf8.data(), utf8.size()).get(root);
    if (error) error = parser->parse(Mender(utf8).mended()).get(root);
    if (error) throw UnreadableData(error_message(error));
    top = root;
}
