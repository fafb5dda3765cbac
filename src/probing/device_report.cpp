/*
 * Turns the rows that a phone reader collected into a verdict, a profile, a file name and the
 * checks of a scan. Each result is worked out from the report's fields when asked for, so it
 * follows later changes to the sections. The free functions at the end grade single readings
 * before they become rows. Their limits therefore decide what the verdict counts and what status
 * each check gets.
 */
#include "probing/device_report.h"

#include "models/format.h"

#include <QRegularExpression>
#include <cmath>

namespace {
// Lower-cases first, because the pattern keeps only a-z and digits. "Find My (Activation Lock)"
// becomes "find_my_activation_lock": each run of other characters turns into one underscore, and
// the one left at the end is removed.
QString slug(const QString& text) {
    static const QRegularExpression others("[^a-z0-9]+"), ends("^_+|_+$");
    return text.toLower().replace(others, "_").remove(ends);
}

// A phone says what it likes: nothing of it may lead to another folder.
QString forFileName(const QString& text) {
    // Dots and slashes are replaced too, so "../a" becomes "-a". Underscores also go, which leaves
    // them free to separate the parts in fileStem.
    static const QRegularExpression others("[^A-Za-z0-9]+");
    return QString(text).replace(others, "-").left(60);
}

CheckStatus checkStatusOf(RowStatus status) {
    switch (status) {
    case RowStatus::normal: return CheckStatus::pass;
    case RowStatus::attention: return CheckStatus::warn;
    case RowStatus::fail: return CheckStatus::fail;
    case RowStatus::unknown: return CheckStatus::notTested;
    case RowStatus::info: break;
    }
    return CheckStatus::info;
}
} // namespace

QList<ReportRow> DeviceReport::rows() const {
    QList<ReportRow> all;
    for (const ReportSection& section : sections) all += section.rows;
    return all;
}

int DeviceReport::count(RowStatus status) const {
    // Kept in a variable because rows() builds a new list at each call, and begin() and end() must
    // belong to the same one.
    const QList<ReportRow> all = rows();
    return int(
        std::count_if(all.begin(), all.end(), [=](const ReportRow& row) { return row.status == status; }));
}

// The worst group wins: one failed row and three needing attention give "1 problem found", without
// a word on the three.
QString DeviceReport::verdict() const {
    if (const int n = problems()) return trn(n, "1 problem found", "{n} problems found");
    if (const int n = attention()) return trn(n, "1 item needs attention", "{n} items need attention");
    if (const int n = count(RowStatus::unknown))
        return trn(n, "No problems found · 1 item to confirm", "No problems found · {n} items to confirm");
    return tr("No problems found");
}

OrderedMap<QString> DeviceReport::profile() const {
    OrderedMap<QString> known;
    // The IMEI stands in for a missing serial number; values still empty are dropped below.
    const OrderedMap<QString> all{{"brand", brand},
                                  {"model", model},
                                  {"serial", serial.isEmpty() ? imei : serial},
                                  {"os", QString::fromLatin1(nameOf(os).data())},
                                  {"osVersion", osVersion}};
    for (const auto& [name, value] : all)
        if (!value.isEmpty()) known[name] = value;
    return known;
}

QString DeviceReport::fileStem() const {
    return forFileName(model) + '_' + forFileName(serial.isEmpty() ? id.left(8) : serial) + '_' +
           at.toQt().toString("yyyyMMdd-HHmm");
}

// Keys come from the English title and label, as in "a.usb.battery.charge_cycles", so rewording a
// label changes its key. Info rows get weight 0 whatever weight the row carries.
QList<CheckResult> DeviceReport::toChecks() const {
    QList<CheckResult> checks;
    for (const ReportSection& section : sections)
        for (const ReportRow& row : section.rows)
            checks.append({.key = "a.usb." + slug(section.title) + '.' + slug(row.label),
                           .category = "USB · " + section.title,
                           .label = row.label,
                           .status = checkStatusOf(row.status),
                           .detail = row.value,
                           .weight = row.status == RowStatus::info ? 0 : row.weight,
                           .automated = true});
    return checks;
}

ScanResult DeviceReport::toScan() const { return {"USB " + platform, profile(), toChecks(), at}; }

RowStatus batteryHealthStatus(std::optional<int> percent) {
    if (!percent) return RowStatus::unknown;
    return *percent >= 80 ? RowStatus::normal : *percent >= 70 ? RowStatus::attention : RowStatus::fail;
}

// Missing, zero and negative capacities give no result, which also prevents a division by zero.
// 2800 of 3200 mAh is 87.5 %, rounded to 88.
std::optional<int> batteryHealth(std::optional<qint64> full, std::optional<qint64> design) {
    if (full.value_or(0) < 1 || design.value_or(0) < 1) return {};
    return int(std::clamp(std::round(double(*full) / double(*design) * 100), 0.0, 150.0));
}

RowStatus normalUpTo(qint64 limit, std::optional<qint64> value) {
    if (!value) return RowStatus::unknown;
    return *value <= limit ? RowStatus::normal : RowStatus::attention;
}

// The total must be above zero. The status uses the unrounded share, so 9.6 % is shown as 10% but
// still needs attention.
ReportRow freeSpaceRow(double available, double total) {
    const double share = available / total;
    return {trLater("Free space"), QString("%1 (%2%)").arg(fmtBytes(available)).arg(std::round(100 * share)),
            share < 0.1 ? RowStatus::attention : RowStatus::normal, 1};
}

ReportSection partsToConfirm(const QString& unlocking, const QString& howTo) {
    ReportSection parts{trLater("Parts (confirm on device)"), {}};
    for (const QString& part :
         {QString(trLater("Display")), QString(trLater("Battery")), QString(trLater("Rear camera")),
          QString(trLater("Front camera")), unlocking, QString(trLater("Mainboard"))})
        parts.rows.append({part, howTo, RowStatus::unknown, part == "Mainboard" ? 3 : 2, true});
    return parts;
}
