#pragma once

#include <QDate>
#include <QDateTime>
#include <QString>
#include <chrono>
#include <compare>
#include <functional>
#include <optional>

// A moment, shown and stored as local wall-clock time, exact to the microsecond.
//
// Two kinds of arithmetic, different on purpose:
//   time + 24h             an exact span: across a change to summer time the clock shows another hour
//   time.plusDays(1)       a calendar day: the clock shows the same hour
class Time {
public:
    using Span = std::chrono::microseconds;

    constexpr Time() = default; // 1970-01-01 00:00 UTC
    static constexpr Time fromMicros(qint64 sinceEpoch) { return Time(sinceEpoch); }
    // A local time; fields beyond their range carry over (month 13, day 0, hour 24).
    static Time local(int year, int month = 1, int day = 1, int hour = 0, int minute = 0, int second = 0,
                      int micros = 0);
    static Time of(const QDateTime& time);

    // Asks the program's one clock, which tests replace.
    static Time now();

    // Accepts a date alone, a T or a blank before the time, fractions, and a trailing Z or offset.
    static std::optional<Time> parse(QStringView iso);
    static std::optional<Time> parse(std::string_view iso);
    // 2024-05-01T13:45:01.123, with three more digits when the microseconds aren't zero.
    QString iso() const;
    // The same text into a buffer of at least 32 bytes; returns its length.
    int writeIso(char* to) const;

    constexpr qint64 micros() const { return sinceEpoch; }
    QDateTime toQt() const { return QDateTime::fromMSecsSinceEpoch(sinceEpoch / 1000); }

    QDate date() const;
    int year() const { return date().year(); }
    int month() const { return date().month(); }
    int day() const { return date().day(); }
    int hour() const;
    int minute() const;

    Time startOfDay() const { return plusDays(0, 0); }
    Time plusDays(int days) const;
    Time plusMonths(int months) const; // the 31st of a month that has none carries over into the next
    bool sameDay(Time other) const { return date() == other.date(); }

    friend constexpr Time operator+(Time t, Span s) { return Time(t.sinceEpoch + s.count()); }
    friend constexpr Time operator-(Time t, Span s) { return Time(t.sinceEpoch - s.count()); }
    friend constexpr Span operator-(Time a, Time b) { return Span(a.sinceEpoch - b.sinceEpoch); }
    friend constexpr auto operator<=>(Time, Time) = default;

private:
    explicit constexpr Time(qint64 us)
        : sinceEpoch(us) {}
    Time plusDays(int days, int atHour) const;
    qint64 wallMicros() const;

    qint64 sinceEpoch = 0;
};

// The one clock. A test sets its own and puts the real one back by destroying it.
class ClockOverride {
public:
    explicit ClockOverride(std::function<Time()> clock);
    ~ClockOverride();
    ClockOverride(const ClockOverride&) = delete;
};
