#include "network/json.h"

#include "util/number.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstring>

namespace {

// Deeper than any record, and shallow enough for every function here to call itself.
constexpr int deepest = 200;

bool isHex(std::string_view text, size_t from, std::string_view first, std::string_view second) {
    return from + 6 <= text.size() && text[from] == '\\' && text[from + 1] == 'u' &&
           first.find(char(text[from + 2] | 0x20)) != first.npos &&
           second.find(char(text[from + 3] | 0x20)) != second.npos;
}

// Half of a surrogate pair, cut by someone, becomes U+FFFD: the parser would refuse the whole text.
std::string withWholeCharacters(std::string_view text) {
    std::string out(text);
    for (size_t i = 0; i + 1 < out.size(); ++i) {
        if (out[i] != '\\') continue;
        if (isHex(out, i, "d", "89ab") && isHex(out, i + 6, "d", "cdef"))
            i += 11;
        else if (isHex(out, i, "d", "89abcdef"))
            out.replace(i + 2, 4, "fffd"), i += 5;
        else
            ++i;
    }
    return out;
}

void checkDepth(std::string_view text) {
    int depth = 0;
    bool inText = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (inText) {
            if (c == '\\') ++i;
            inText = c != '"';
        } else if (c == '"')
            inText = true;
        else if (c == '[' || c == '{') {
            if (++depth > deepest) throw UnreadableData("nested too deeply");
        } else if (c == ']' || c == '}')
            --depth;
    }
}

void writeString(const std::string& text, std::string& out) {
    static constexpr char hex[] = "0123456789abcdef";
    out += '"';
    size_t written = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const auto c = static_cast<unsigned char>(text[i]);
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        out.append(text, written, i - written);
        written = i + 1;
        out += '\\';
        switch (c) {
        case '"':
        case '\\': out += char(c); break;
        case '\b': out += 'b'; break;
        case '\f': out += 'f'; break;
        case '\n': out += 'n'; break;
        case '\r': out += 'r'; break;
        case '\t': out += 't'; break;
        default: out += "u00", out += hex[c >> 4], out += hex[c & 15];
        }
    }
    out.append(text, written);
    out += '"';
}

// In UTF-8, characters beyond the first 65,536 sort last; their UTF-16 units sort before U+E000.
bool before(const std::string& a, const std::string& b) {
    const auto [x, y] = std::mismatch(a.begin(), a.end(), b.begin(), b.end());
    if (x == a.end() || y == b.end()) return x == a.end() && y != b.end();
    const auto rank = [](char c) {
        const int byte = static_cast<unsigned char>(c);
        return byte == 0xEE || byte == 0xEF ? byte + 0x100 : byte;
    };
    return rank(*x) < rank(*y);
}

template <bool sorted> void write(const Json& value, std::string& out) {
    switch (value.type()) {
    case Json::value_t::object: {
        const auto& object = value.get_ref<const Json::object_t&>();
        bool first = true;
        const auto entry = [&](const auto& pair) {
            if (!std::exchange(first, false)) out += ',';
            writeString(pair.first, out);
            out += ':';
            write<sorted>(pair.second, out);
        };
        out += '{';
        if constexpr (sorted) {
            std::vector<const Json::object_t::value_type*> entries;
            entries.reserve(object.size());
            for (const auto& pair : object) entries.push_back(&pair);
            std::ranges::sort(entries, [](auto* a, auto* b) { return before(a->first, b->first); });
            for (const auto* pair : entries) entry(*pair);
        } else
            for (const auto& pair : object) entry(pair);
        out += '}';
        break;
    }
    case Json::value_t::array: {
        out += '[';
        bool first = true;
        for (const Json& item : value) {
            if (!std::exchange(first, false)) out += ',';
            write<sorted>(item, out);
        }
        out += ']';
        break;
    }
    case Json::value_t::string: writeString(value.get_ref<const std::string&>(), out); break;
    case Json::value_t::number_float: {
        const double number = value.get<double>();
        if (!std::isfinite(number)) throw UnreadableData("a number without a value");
        std::array<char, 32> text;
        out.append(text.data(), size_t(printNumber(number, text.data())));
        break;
    }
    default: out += value.dump();
    }
}

// Walks over a text, value by value.
class Walk {
public:
    explicit Walk(std::string_view text)
        : text(text) {}
    bool take(char c) {
        at = text.find_first_not_of(" \t\r\n", at);
        if (at >= text.size() || text[at] != c) return false;
        ++at;
        return true;
    }
    void expect(char c) {
        if (!take(c)) throw UnreadableData("not JSON");
    }
    bool atEnd() const { return text.find_first_not_of(" \t\r\n", at) == text.npos; }
    std::string_view value() {
        const size_t start = at = std::min(text.find_first_not_of(" \t\r\n", at), text.size());
        int depth = 0;
        do {
            at = text.find_first_of(depth ? "\"{}[]" : "\"{}[],", at);
            if (at == text.npos) throw UnreadableData("not JSON");
            const char c = text[at];
            if (c == '"')
                skipText();
            else if (c == '{' || c == '[')
                ++depth, ++at;
            else if (depth)
                --depth, ++at;
            else
                break; // after a number or a word
        } while (depth || (text[start] != '"' && text[start] != '{' && text[start] != '['));
        return text.substr(start, at - start);
    }

private:
    void skipText() {
        for (++at;; at += 2) {
            at = text.find_first_of("\"\\", at);
            if (at == text.npos) throw UnreadableData("not JSON");
            if (text[at] == '"') break;
        }
        ++at;
    }
    std::string_view text;
    size_t at = 0;
};

} // namespace

std::vector<std::pair<std::string, std::string_view>> membersOf(std::string_view object) {
    std::vector<std::pair<std::string, std::string_view>> members;
    Walk walk(object);
    walk.expect('{');
    if (!walk.take('}')) do {
            const std::string_view key = walk.value();
            if (key.size() < 2 || key[0] != '"') throw UnreadableData("not JSON");
            const bool plain = key.find('\\') == key.npos;
            walk.expect(':');
            members.emplace_back(
                plain ? std::string(key.substr(1, key.size() - 2)) : plainText(readJson(key)), walk.value());
        } while (walk.take(',') || (walk.expect('}'), false));
    if (!walk.atEnd()) throw UnreadableData("not JSON");
    return members;
}

Json readJson(std::string_view text) {
    checkDepth(text);
    const auto parse = [](std::string_view from) {
        return Json::parse(from.begin(), from.end(), nullptr, false);
    };
    Json value = parse(text);
    if (value.is_discarded() && text.find("\\u") != text.npos) value = parse(withWholeCharacters(text));
    if (value.is_discarded()) throw UnreadableData("not JSON");
    return value;
}

std::string jsonText(const Json& value) {
    std::string out;
    write<false>(value, out);
    return out;
}

std::string canonical(const Json& value) {
    std::string out;
    write<true>(value, out);
    return out;
}

bool same(const Json& a, const Json& b) {
    if (a.type() != b.type()) return false;
    if (a.is_primitive()) return canonical(a) == canonical(b);
    return a.size() == b.size() && canonical(a) == canonical(b);
}

std::string plainText(const Json& value) {
    return value.is_string() ? value.get_ref<const std::string&>() : jsonText(value);
}

const Json& at(const Json& object, std::string_view key) {
    static const Json none;
    if (!object.is_object()) return none;
    for (const auto& [name, value] : object.get_ref<const Json::object_t&>())
        if (name == key) return value;
    return none;
}

const std::string* textAt(const Json& object, std::string_view key) {
    return at(object, key).get_ptr<const std::string*>();
}

qint64 wholeAt(const Json& object, std::string_view key) {
    const Json& value = at(object, key);
    if (value.is_null()) return 0;
    if (value.is_number_float()) {
        const double number = value.get<double>();
        if (std::fabs(number) < 9e18) return qint64(number);
    } else if (value.is_number_integer())
        return value.get<qint64>();
    throw UnreadableData("a number was expected");
}
