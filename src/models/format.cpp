#include "models/format.h"

#include "l10n/l10n.h"

#include <QRegularExpression>
#include <cmath>

using namespace std::chrono_literals;

namespace {

std::shared_ptr<const AppSettings>& shopSettings() {
    static std::shared_ptr<const AppSettings> settings = std::make_shared<AppSettings>();
    return settings;
}
thread_local const AppSettings* otherSettings = nullptr;

QString two(int number) { return QString::number(number).rightJustified(2, '0'); }

bool isWhole(double number) { return number == std::round(number); }

// Which of the two marks stands before the decimals; none when both or either only group thousands.
QChar decimalMarkIn(const QString& number) {
    const qsizetype stop = number.lastIndexOf('.'), comma = number.lastIndexOf(','),
                    last = std::max(stop, comma);
    if (last < 0) return {};
    const QChar mark = number[last];
    if (stop >= 0 && comma >= 0) return mark;
    if (number.count(mark) > 1) return {};
    const QString whole = digitsOf(number.left(last));
    if (whole.isEmpty() || whole == "0") return mark; // nobody groups the thousands of nothing
    const bool threeFollow = number.size() - last - 1 == 3;
    return threeFollow && mark != decimalMark(Fmt::settings().numberStyle) ? QChar() : mark;
}

} // namespace

const AppSettings& Fmt::settings() { return otherSettings ? *otherSettings : *shopSettings(); }
void Fmt::use(std::shared_ptr<const AppSettings> settings) { shopSettings() = std::move(settings); }
Fmt::Scope::Scope(const AppSettings& settings)
    : before(std::exchange(otherSettings, &settings)) {}
Fmt::Scope::~Scope() { otherSettings = before; }

QString fmtNumber(double number, int decimals) {
    if (!std::isfinite(number)) return "–";
    decimals = std::max(decimals, 0);
    const double scaled = std::round(std::fabs(number) * std::pow(10, decimals));
    if (!std::isfinite(scaled)) return QString::number(number);
    const QString digits = QString::number(scaled, 'f', 0).rightJustified(decimals + 1, '0');
    const NumberStyle style = Fmt::settings().numberStyle;

    QString text = digits.chopped(decimals);
    for (qsizetype at = text.size() - 3; at > 0; at -= 3) text.insert(at, groupMark(style));
    if (decimals) text += decimalMark(style) + digits.right(decimals);
    return number < 0 ? "-" + text : text;
}

QString fmtMoney(double amount) {
    const AppSettings& shop = Fmt::settings();
    const QString number = fmtNumber(std::fabs(amount), shop.currencyDecimals);
    const QString symbol = shop.currencySymbol.isEmpty() ? shop.currency : shop.currencySymbol;
    const QString sign = amount < 0 ? "-" : "";
    if (!shop.symbolBefore) return sign + number + " " + symbol;
    const char16_t last = symbol.isEmpty() ? u'\0' : symbol.back().toLower().unicode();
    return sign + symbol + (last >= 'a' && last <= 'z' ? " " : "") + number;
}

QString fmtNum(double number) {
    if (isWhole(number) && std::isfinite(number)) return QString::number(number + 0.0, 'f', 0);
    return fmtNumber(number, isWhole(number * 10) ? 1 : 2);
}

QString fmtTax(double percent) { return Fmt::settings().taxLabel() + " " + fmtNum(percent) + "%"; }

QString fmtDate(Time time) {
    const QDate date = time.date();
    const QString y = QString::number(date.year()), m = two(date.month()), d = two(date.day());
    switch (Fmt::settings().dateStyle) {
    case DateStyle::dmyDot: return d + "." + m + "." + y;
    case DateStyle::dmySlash: return d + "/" + m + "/" + y;
    case DateStyle::dmyDash: return d + "-" + m + "-" + y;
    case DateStyle::mdySlash: return m + "/" + d + "/" + y;
    case DateStyle::ymdDash: break;
    }
    return y + "-" + m + "-" + d;
}

QString fmtTime(Time time) {
    const int hour = time.hour();
    const QString minute = two(time.minute());
    if (Fmt::settings().clock24) return two(hour) + ":" + minute;
    return QString::number(hour % 12 ? hour % 12 : 12) + ":" + minute + (hour < 12 ? " AM" : " PM");
}

QString fmtDateTime(Time time) { return fmtDate(time) + " " + fmtTime(time); }

QString shortDay(Time time) {
    static const QRegularExpression year("[./-]?\\b\\d{4}\\b[./-]?");
    return fmtDate(time).remove(year).trimmed();
}

QString relativeTime(Time at, Time now) {
    const auto since = now - at;
    if (since < 1min) return tr("just now");
    if (since < 1h) return tr("{n} min ago", {{"n", since / 1min}});
    if (at >= now.startOfDay()) return tr("{n} h ago", {{"n", since / 1h}});
    if (at >= now.startOfDay().plusDays(-1)) return tr("yesterday");
    return fmtDate(at);
}

QString fmtBytes(double count) {
    if (count < 0) return "unknown";
    const char* const units[]{"B", "KB", "MB", "GB", "TB", "PB"};
    size_t unit = 0;
    for (; count >= 1024 && unit + 1 < std::size(units); ++unit) count /= 1024;
    const int decimals = unit && count < 100 ? 1 : 0;
    const double scale = decimals ? 10 : 1;
    return QString::number(std::floor(count * scale + 0.5) / scale, 'f', decimals) + " " + units[unit];
}

QString fmtHours(Time::Span duration) {
    const qint64 minutes = duration / 1min;
    return QString::number(minutes / 60) + ":" + two(int(std::abs(minutes % 60)));
}

std::optional<double> readNum(const QString& typed) {
    QString number = typed;
    number.removeIf([](QChar c) { return c.isSpace() || c == u'\'' || c == u'’'; });
    const QChar mark = decimalMarkIn(number);
    number.removeIf([mark](QChar c) { return (c == '.' || c == ',') && c != mark; });
    if (!mark.isNull()) number.replace(mark, '.');
    bool isNumber = false;
    const double value = number.toDouble(&isNumber);
    return isNumber && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

QString digitsOf(const QString& text) {
    QString digits;
    for (const QChar c : text)
        if (c >= '0' && c <= '9') digits += c;
    return digits;
}
