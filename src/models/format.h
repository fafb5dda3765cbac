#pragma once

#include "models/settings.h"
#include "util/awaitable.h"

#include <memory>

// How numbers, money, dates and times look, on the screen and on paper alike: as the shop's settings say.

QString fmtNumber(double number, int decimals = 2);
QString fmtMoney(double amount);
QString fmtNum(double number);  // short, for quantities and rates: 25, 8.1, 0.13
QString fmtTax(double percent); // VAT 25%
QString fmtDate(Time time);
QString fmtTime(Time time);
QString fmtDateTime(Time time);
QString shortDay(Time time); // the date without its year
QString relativeTime(Time at, Time now = Time::now());
QString fmtBytes(double count);
QString fmtHours(Time::Span duration); // 8:05

// The number that a person typed, in whichever notation; none when it isn't one.
std::optional<double> readNum(const QString& typed);
inline double parseNum(const QString& typed) { return readNum(typed).value_or(0); }
QString digitsOf(const QString& text); // 0 to 9 alone

class Fmt {
public:
    static const AppSettings& settings();
    // The store's settings, given again whenever it replaces them.
    static void use(std::shared_ptr<const AppSettings> settings);

    // Formats by other settings: for a preview, or for a document made in the background from a copy.
    template <class Body> static auto with(const AppSettings& settings, Body&& body) {
        static_assert(!Awaitable<std::invoke_result_t<Body>>, "wait before or after, not inside");
        const Scope scope(settings);
        return std::forward<Body>(body)();
    }

private:
    class Scope {
    public:
        explicit Scope(const AppSettings& settings);
        ~Scope();
        Scope(const Scope&) = delete;

    private:
        const AppSettings* before;
    };
};
