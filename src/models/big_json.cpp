#include "models/big_json.h"

#include <bit>
#include <cstring>

namespace {

// Which of 64 bytes are quotes, backslashes, opening and closing brackets: one bit each.
struct Marks {
    quint64 quotes = 0, backslashes = 0, opening = 0, closing = 0;
};

constexpr quint64 each(quint8 byte) { return 0x0101010101010101 * byte; }

// One bit for each of eight bytes that equals this one.
quint64 equal(quint64 bytes, quint8 byte) {
    const quint64 differs = bytes ^ each(byte);
    const quint64 same = ~(((differs & each(0x7F)) + each(0x7F)) | differs | each(0x7F));
    return (same >> 7) * 0x0102040810204080 >> 56;
}

Marks marksOf(const char* block) {
    Marks marks;
    for (int i = 0; i < 64; i += 8) {
        quint64 bytes = 0;
        std::memcpy(&bytes, block + i, 8);
        const quint64 brackets = bytes | each(0x20); // [ and ] become { and }
        marks.quotes |= equal(bytes, '"') << i;
        marks.backslashes |= equal(bytes, '\\') << i;
        marks.opening |= equal(brackets, '{') << i;
        marks.closing |= equal(brackets, '}') << i;
    }
    return marks;
}

// Finds the brackets that stand outside of strings.
class Brackets {
public:
    explicit Brackets(std::string_view text)
        : text(text) {}

    template <class Found> void forEach(Found found) {
        for (size_t at = 0; at < text.size(); at += 64) {
            char last[64] = {};
            const bool whole = at + 64 <= text.size();
            if (!whole) std::memcpy(last, text.data() + at, text.size() - at);
            const Marks marks = marksOf(whole ? text.data() + at : last);
            const quint64 outside = ~inStrings(marks);
            for (quint64 left = (marks.opening | marks.closing) & outside; left; left &= left - 1) {
                const int place = std::countr_zero(left);
                found(at + place, bool(marks.opening >> place & 1));
            }
        }
    }

private:
    quint64 inStrings(const Marks& marks) {
        quint64 inside = marks.quotes & ~escaped(marks.backslashes);
        for (int shift = 1; shift < 64; shift *= 2)
            inside ^= inside << shift; // set from each quote to the next
        inside ^= stringOpen;
        stringOpen = inside >> 63 ? ~0ull : 0;
        return inside;
    }
    quint64 escaped(quint64 backslashes) {
        quint64 result = escapeOpen ? 1 : 0;
        escapeOpen = false;
        for (quint64 left = backslashes & ~result; left;) {
            const int place = std::countr_zero(left);
            if (place == 63) {
                escapeOpen = true;
                break;
            }
            result |= 2ull << place;
            left &= ~(3ull << place);
        }
        return result;
    }

    std::string_view text;
    quint64 stringOpen = 0;
    bool escapeOpen = false;
};

// Takes the objects out of the lists of the top object; what is left holds {"":place} for each.
std::string frameOf(std::string_view text, std::vector<std::string_view>& objects) {
    std::string frame;
    size_t copied = 0, start = 0;
    int depth = 0;
    bool inList = false;
    Brackets(text).forEach([&](size_t at, bool opens) {
        if (opens) {
            if (depth == 1) inList = text[at] == '[';
            if (depth == 2 && inList) start = text[at] == '{' ? at + 1 : 0;
            ++depth;
        } else if (--depth == 2 && inList && start) {
            frame += text.substr(copied, start - 1 - copied);
            frame += "{\"\":" + std::to_string(objects.size()) + "}";
            objects.push_back(text.substr(start - 1, at + 1 - (start - 1)));
            copied = at + 1;
        }
    });
    frame += text.substr(copied);
    return frame;
}

} // namespace

BigJson::BigJson(std::string_view utf8) { frame.parse(frameOf(utf8, objects)); }

bool mendUtf8(QByteArray& text) {
    if (simdjson::validate_utf8(text.constData(), size_t(text.size()))) return false;
    text = QString::fromUtf8(text).toUtf8();
    return true;
}

std::vector<std::string_view> BigJson::objectsOf(std::string_view key) const {
    std::vector<std::string_view> found;
    const JsonValue list = frame[key];
    if (list.isList())
        for (const JsonValue item : list.list())
            if (item.isObject()) found.push_back(objects[size_t(item[""].whole())]);
    return found;
}
