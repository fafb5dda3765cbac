/*
 * Lays out the closing of a day in the shop's receipt format. `buildDayReport` collects sections
 * for the facts, the money received, the drawer and a note, joins them, and adds the line for a
 * signature at the end. The expected cash is taken from the record as it stands; only the
 * difference from the counted cash is worked out here.
 */
#include "reports/day_report.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/slip.h"
#include "util/money.h"

#include <algorithm>
#include <cmath>

using namespace paper;

namespace {

Blocks received(const CashUp& day, ReceiptFormat format) {
    // The entries are copied into a list because the record is const and they are to be sorted by
    // amount, largest first. Methods with equal amounts keep their order.
    QList<OrderedMap<double>::Entry> methods(day.byMethod.begin(), day.byMethod.end());
    std::ranges::stable_sort(methods, std::greater(), &OrderedMap<double>::Entry::second);
    Blocks rows;
    if (methods.isEmpty())
        rows.push_back(text(tr("Nothing received."), {.color = slipColor(format, muted), .size = 8.5}));
    for (const auto& [method, amount] : methods) rows.push_back(slipPair(method, fmtMoney(amount)));
    add(rows, {slipPair(tr("Total"), fmtMoney(day.total()), {.color = black, .size = 10, .bold = true}),
               slipPair(tr("Counter sales"), QString::number(day.salesCount), slipSmall(format)),
               slipPair(tr("Repair payments"), QString::number(day.paymentsCount), slipSmall(format))});
    return rows;
}

BlockPtr difference(double amount, ReceiptFormat format) {
    // Less than half a cent either way is a fraction left by adding, not a difference. Otherwise
    // the label carries the sign and the amount is printed without it: 195.00 counted against
    // 200.00 expected gives -5.00, shown as "Short" with 5.00.
    const bool right = std::fabs(amount) < 0.005;
    const QString label = right ? tr("Difference") : amount > 0 ? tr("Over") : tr("Short");
    return slipPair(label, fmtMoney(std::fabs(amount)),
                    {.color = slipColor(format, right ? green : red), .size = 8.5, .bold = true});
}

Blocks drawer(const CashUp& day, ReceiptFormat format) {
    Blocks rows{slipPair(tr("Float"), fmtMoney(day.cashFloat))};
    // Shown as a minus, since this money left the drawer; the row is dropped when nothing was paid
    // out.
    if (day.paidOut > moneyTolerance)
        rows.push_back(slipPair(tr("Paid out (purchases)"), fmtMoney(-day.paidOut)));
    rows.push_back(slipPair(tr("Expected in drawer"), fmtMoney(day.expectedCash)));
    // This asks whether a count was entered, not whether it is above zero: a drawer counted as
    // 0.00 still gets its difference.
    if (day.countedCash)
        add(rows, {slipPair(tr("Counted"), fmtMoney(*day.countedCash)),
                   difference(*day.countedCash - day.expectedCash, format)});
    else
        rows.push_back(text(tr("Cash not counted."), {.color = slipColor(format, muted), .size = 8.5}));
    return rows;
}

Blocks signatureLine(ReceiptFormat format) {
    return {space(34), slipLine(format), space(2),
            text(tr("Signature"), {.color = slipColor(format, muted), .size = 7})};
}

} // namespace

QString fileNameOf(const CashUp& day) {
    // The ISO form, such as 2026-03-31, makes the files sort by day when they are sorted by name.
    return "Day-report_" + day.day.date().toString(Qt::ISODate) + ".pdf";
}

QByteArray buildDayReport(const CashUp& day, const Issuer& issuer) {
    const ReceiptFormat format = issuer.settings.receiptFormat;
    std::vector<Blocks> sections{slipFacts(
        format,
        {{tr("Day"), fmtDate(day.day)}, {tr("Closed\4the day"), fmtDateTime(day.at)}, {tr("By"), day.by}})};
    for (const Blocks& group : slipGroups(format, {{tr("Received\4money"), received(day, format)},
                                                   {tr("Cash drawer"), drawer(day, format)}}))
        sections.push_back(group);
    if (!day.note.trimmed().isEmpty()) sections.push_back({text(day.note, slipText)});

    Blocks content = slipSections(format, sections);
    // Added after the sections are joined, so the space for signing follows the last of them
    // without being a section itself.
    add(content, signatureLine(format));
    return slipDocument({tr("Day report"), fmtDate(day.day), content}, format, issuer);
}
