/*
 * Turns a credit note into a PDF, on A4 or as a receipt slip, from the same sequence of sections.
 * `buildCreditNote` settles the format and the sign of the amounts first, then stacks the facts,
 * the credited lines, the totals and what became of the money. Both it and `headingOf` ask
 * `isStorno`, so the wording of the heading and the sign of the amounts change together.
 */
#include "reports/credit_note_paper.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/money_blocks.h"
#include "reports/slip.h"
#include "util/money.h"

#include <cmath>

using namespace paper;

namespace {

// In Romania an invoice is taken back by another invoice with negative amounts.
bool isStorno(const CreditNotePaper& paper, const QString& countryCode) {
    // A credited counter sale has no job number, so even in Romania it keeps the credit note
    // heading and positive amounts.
    return paper.note.storno && countryCode == "RO" && paper.jobNumber;
}

// What became of the credited money. One note can show several of these entries, for example a
// part deducted from what was owed and the rest refunded or kept as credit.
Blocks settlement(const CreditNotePaper& paper, const AppSettings& settings, ReceiptFormat format) {
    const CreditNote& note = paper.note;
    const auto given = [&](const QString& label, double amount) -> Blocks {
        if (format != ReceiptFormat::a4) return {slipPair(label, fmtMoney(amount))};
        return {amountBox(label, amount), space(6)};
    };
    Blocks blocks;
    // This entry and the sentence at the end exclude each other: with `Settlement::none` the
    // deduction is stated in words, without an amount.
    if (note.settlement != Settlement::none && note.deducted() > 0)
        blocks.push_back(keptWithNext(given(tr("Deducted from the amount owed"), note.deducted())));
    if (note.refundAmount != 0)
        add(blocks, given(tr("Refunded by {method}", {{"method", settings.methodName(note.refundMethod)}}),
                          note.refundAmount));
    // Rounding can go either way, so its size is compared, not its sign; amounts within the
    // tolerance are left out.
    if (std::fabs(note.refundRounding) > moneyTolerance)
        add(blocks,
            {slipSums(format, {slipPair(tr("Rounding"), fmtMoney(note.refundRounding), slipSmall(format))})});
    if (note.movedToCredit != 0) {
        const QString name = paper.customer ? paper.customer->name : QString();
        add(blocks, given(tr("Kept as credit for {name}", {{"name", name}}), note.movedToCredit));
    }
    if (note.settlement == Settlement::none)
        blocks.push_back(
            text(tr("Deducted from the amount owed."), {.color = slipColor(format, muted), .size = 8}));
    return blocks;
}

} // namespace

QString fileNameOf(const CreditNote& note) { return "Credit_note_" + note.number + ".pdf"; }

CreditNoteHeading headingOf(const CreditNotePaper& paper, const QString& countryCode) {
    const CreditNote& note = paper.note;
    const QString date = note.originalDate ? fmtDate(*note.originalDate) : QString();
    // The storno sentence is Romanian in whatever language the document is made, while the title
    // beside it is translated.
    if (isStorno(paper, countryCode))
        return {tr("Invoice"), "Storno la factura " + note.originalNumber + " din " + date};
    const Params original{{"number", note.originalNumber}, {"date", date}};
    return {tr("Credit note"), paper.jobNumber ? tr("Credits invoice {number} of {date}", original)
                                               : tr("Credits receipt {number} of {date}", original)};
}

QByteArray buildCreditNote(const CreditNotePaper& paper, const Issuer& issuer) {
    const CreditNote& note = paper.note;
    const AppSettings& settings = issuer.settings;
    // A credit for a job's invoice is on A4 whatever the settings say; only one for a counter sale
    // follows the shop's receipt format.
    const ReceiptFormat format = paper.jobNumber ? ReceiptFormat::a4 : settings.receiptFormat;
    const CreditNoteHeading heading = headingOf(paper, settings.countryCode);

    // The sign goes on the unit price and leaves the quantity alone: 2 at 50.00 becomes 2 at
    // -50.00, so -100.00. The sum below takes the same sign; changing only one of them would make
    // the lines and totals disagree.
    const double sign = isStorno(paper, settings.countryCode) ? -1 : 1;
    QList<LineItem> lines;
    for (const CreditLine& line : note.lines)
        lines.push_back(
            {.description = line.description, .qty = line.qty, .unitPrice = sign * line.unitPrice});
    // The tax rate and the kind of prices come from the note itself, not from the current
    // settings, so changing the settings later doesn't alter its totals.
    const Totals totals = Totals::of(note.pricesIncludeTax, sign * note.lineSum(), note.taxRate);

    Blocks about{text(heading.line, {.color = slipColor(format, ink), .size = 10, .bold = true}),
                 space(format == ReceiptFormat::a4 ? 8 : 4)};
    add(about, slipFacts(format, {{tr("Date"), fmtDate(note.date)},
                                  {tr("Customer"), paper.customer ? paper.customer->name : QString()},
                                  {settings.registrationTitle(),
                                   paper.customer ? paper.customer->registrationNo : QString()},
                                  {tr("Job"), paper.jobNumber.value_or(QString())},
                                  {tr("Reason"), note.reason}}));
    const Blocks content = slipSections(format, {about,
                                                 slipLines(format, lines),
                                                 {slipSums(format, slipTotals(format, totals, lines))},
                                                 settlement(paper, settings, format)});
    return slipDocument({heading.title, note.number, content}, format, issuer);
}
