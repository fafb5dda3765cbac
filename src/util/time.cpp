#include "util/time.h"

#include <QTimeZone>
#include <algorithm>
#include <array>
#include <vector>

namespace {

constexpr qint64 aSecond = 1'000'000, aMinute = 60 * aSecond, anHour = 60 * aMinute, aDay = 24 * anHour;

constexpr qint64 floorDiv(qint64 a, qint64 b) { return a / b - (a % b < 0); }

// Days since 1970-01-01 of a date of the Gregorian calendar, and back.
constexpr qint64 daysOf(qint64 y, int m, int d) {
    y -= m <= 2;
    const qint64 era = floorDiv(y, 400), yearOfEra = y - era * 400;
    const qint64 dayOfYear = (153 * (m + (m > 2 ? -3 : 9)) + 2) / 5 + d - 1;
    return era * 146097 + yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear - 719468;
}

struct Civil {
    int year, month, day;
};
constexpr Civil civilOf(qint64 days) {
    days += 719468;
    const qint64 era = floorDiv(days, 146097), dayOfEra = days - era * 146097;
    const qint64 yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36524 - dayOfEra / 146096) / 365;
    const qint64 dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
    const int shifted = int((5 * dayOfYear + 2) / 153);
    const int month = shifted < 10 ? shifted + 3 : shifted - 9;
    return {int(yearOfEra + era * 400 + (month <= 2)), month, int(dayOfYear - (153 * shifted + 2) / 5 + 1)};
}

// Microseconds since 1970 of these fields, where those beyond their range carry over.
constexpr qint64 carried(int year, int month, int dayOfMonth, int h, int mi, int s, int us) {
    const qint64 months = qint64(year) * 12 + month - 1, y = floorDiv(months, 12);
    const qint64 days = daysOf(y, int(months - y * 12) + 1, 1) + dayOfMonth - 1;
    return days * aDay + h * anHour + mi * aMinute + s * aSecond + us;
}

// The local zone's offsets as one sorted table: a shop's file holds a million times, and asking the
// system for each would cost more than reading everything else.
class Zone {
public:
    Zone() {
        const QTimeZone zone = QTimeZone::systemTimeZone();
        const QDateTime first(QDate(1900, 1, 1), QTime(0, 0), QTimeZone::utc()),
            last(QDate(2200, 1, 1), QTime(0, 0), QTimeZone::utc());
        steps.push_back({std::numeric_limits<qint64>::min() / 2, zone.offsetFromUtc(first) * aSecond});
        for (const auto& t : zone.transitions(first, last))
            steps.push_back({t.atUtc.toMSecsSinceEpoch() * 1000, t.offsetFromUtc * aSecond});
    }
    qint64 offsetAt(qint64 utc) const { return (upper(utc) - 1)->offset; }

    // The moment at which the wall clock shows this. An hour that occurs twice means the first one; one
    // that is skipped means the same span after the change.
    qint64 utcOf(qint64 wall) const {
        const qint64 before = offsetAt(wall - aDay), early = wall - before;
        const qint64 offset = offsetAt(early);
        if (offset == before) return early;
        // The offset changed within the last day: skipped wall times keep the offset from before.
        return offsetAt(wall - offset) == offset ? wall - offset : early;
    }

private:
    struct Step {
        qint64 from, offset;
    };
    std::vector<Step>::const_iterator upper(qint64 utc) const {
        return std::upper_bound(steps.begin() + 1, steps.end(), utc,
                                [](qint64 t, const Step& s) { return t < s.from; });
    }
    std::vector<Step> steps;
};

const Zone& zone() {
    static const Zone local;
    return local;
}

std::function<Time()>& replacedClock() {
    static std::function<Time()> clock;
    return clock;
}

// Reads ISO-8601 text of one-byte or two-byte characters alike.
template <class Char> class IsoReader {
public:
    IsoReader(const Char* from, const Char* to)
        : at(from)
        , end(to) {}

    std::optional<Time> read() {
        int y = 0, mo = 0, d = 0, h = 0, mi = 0, s = 0, us = 0;
        if (!digits(4, y)) return {};
        skip('-');
        if (!digits(2, mo)) return {};
        skip('-');
        if (!digits(2, d)) return {};
        if (at == end) return Time::local(y, mo, d);
        if (!skip('T') && !skip('t') && !skip(' ')) return {};
        if (!digits(2, h)) return {};
        if (skip(':'), digits(2, mi))
            if (skip(':'), digits(2, s))
                if (skip('.') || skip(',')) {
                    if (at == end || *at < '0' || *at > '9') return {};
                    for (int unit = 100'000; at != end && *at >= '0' && *at <= '9'; ++at, unit /= 10)
                        us += unit * int(*at - '0');
                }
        if (at == end) return Time::local(y, mo, d, h, mi, s, us);

        qint64 offset = 0;
        skip(' ');
        if (!skip('Z') && !skip('z')) {
            const int sign = skip('-') ? -1 : skip('+') ? 1 : 0;
            int oh = 0, om = 0;
            if (!sign || !digits(2, oh)) return {};
            if (skip(':'), at != end && !digits(2, om)) return {};
            offset = sign * (oh * anHour + om * aMinute);
        }
        if (at != end) return {};
        return Time::fromMicros(carried(y, mo, d, h, mi, s, us) - offset);
    }

private:
    bool digits(int count, int& value) {
        if (end - at < count) return false;
        int read = 0;
        for (int i = 0; i < count; ++i) {
            if (at[i] < '0' || at[i] > '9') return false;
            read = read * 10 + int(at[i] - '0');
        }
        at += count, value = read;
        return true;
    }
    bool skip(char c) { return at != end && *at == Char(c) && (++at, true); }

    const Char *at, *end;
};

void put(char*& to, int value, int digits) {
    for (int i = digits - 1; i >= 0; --i, value /= 10) to[i] = char('0' + value % 10);
    to += digits;
}

} // namespace

Time Time::local(int year, int month, int dayOfMonth, int h, int mi, int s, int us) {
    return Time(zone().utcOf(carried(year, month, dayOfMonth, h, mi, s, us)));
}

Time Time::of(const QDateTime& time) { return Time(time.toMSecsSinceEpoch() * 1000); }

Time Time::now() {
    if (const auto& clock = replacedClock()) return clock();
    const auto since = std::chrono::system_clock::now().time_since_epoch();
    return Time(std::chrono::duration_cast<Span>(since).count());
}

std::optional<Time> Time::parse(QStringView iso) {
    return IsoReader(iso.utf16(), iso.utf16() + iso.size()).read();
}
std::optional<Time> Time::parse(std::string_view iso) {
    return IsoReader(iso.data(), iso.data() + iso.size()).read();
}

int Time::writeIso(char* to) const {
    const qint64 wall = wallMicros(), days = floorDiv(wall, aDay), inDay = wall - days * aDay;
    const Civil c = civilOf(days);
    char* at = to;
    put(at, c.year, 4), *at++ = '-', put(at, c.month, 2), *at++ = '-', put(at, c.day, 2), *at++ = 'T';
    put(at, int(inDay / anHour), 2), *at++ = ':', put(at, int(inDay / aMinute % 60), 2), *at++ = ':';
    put(at, int(inDay / aSecond % 60), 2), *at++ = '.', put(at, int(inDay / 1000 % 1000), 3);
    if (inDay % 1000) put(at, int(inDay % 1000), 3);
    return int(at - to);
}

QString Time::iso() const {
    std::array<char, 32> text;
    return QString::fromLatin1(text.data(), writeIso(text.data()));
}

qint64 Time::wallMicros() const { return sinceEpoch + zone().offsetAt(sinceEpoch); }

QDate Time::date() const {
    const Civil c = civilOf(floorDiv(wallMicros(), aDay));
    return QDate(c.year, c.month, c.day);
}
int Time::hour() const { return int((wallMicros() - floorDiv(wallMicros(), aDay) * aDay) / anHour); }
int Time::minute() const { return int((wallMicros() - floorDiv(wallMicros(), aDay) * aDay) / aMinute % 60); }

Time Time::plusDays(int days) const { return Time(zone().utcOf(wallMicros() + days * aDay)); }
Time Time::plusDays(int days, int atHour) const {
    return Time(zone().utcOf((floorDiv(wallMicros(), aDay) + days) * aDay + atHour * anHour));
}
Time Time::plusMonths(int months) const {
    const qint64 wall = wallMicros(), days = floorDiv(wall, aDay);
    const Civil c = civilOf(days);
    const qint64 month = qint64(c.year) * 12 + c.month - 1 + months, y = floorDiv(month, 12);
    return Time(
        zone().utcOf((daysOf(y, int(month - y * 12) + 1, 1) + c.day - 1) * aDay + wall - days * aDay));
}

ClockOverride::ClockOverride(std::function<Time()> clock) { replacedClock() = std::move(clock); }
ClockOverride::~ClockOverride() { replacedClock() = nullptr; }
