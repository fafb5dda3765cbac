#pragma once

#include "models/line_item.h"
#include "models/settings.h"
#include "models/totals.h"
#include "reports/document_blocks.h"
#include "reports/paper/pdf.h"

// What the counter prints: on a roll as long as its content, in black alone, because receipt printers lose
// greys; or on A4 with the shop's header and footer.
struct Slip {
    QString title, number;
    paper::Blocks content;
};
QByteArray slipDocument(const Slip& slip, ReceiptFormat format, const Issuer& issuer);

// The paper that the printer is asked for.
paper::PageFormat receiptPrintFormat(ReceiptFormat format);

namespace paper {

constexpr TextStyle slipText{.color = black, .size = 8.5},
    slipBold{.color = black, .size = 8.5, .bold = true}, slipTotal{.color = black, .size = 11, .bold = true};
TextStyle slipSmall(ReceiptFormat format);
// Black on rolls.
Color slipColor(ReceiptFormat format, Color onSheet);

BlockPtr slipPair(const QString& left, const QString& right, const TextStyle& style = slipText);
BlockPtr slipLine(ReceiptFormat format);
// A line with room around it.
BlockPtr slipRule(ReceiptFormat format);

// The parts of a slip, apart from each other; those without content are left out.
Blocks slipSections(ReceiptFormat format, const std::vector<Blocks>& sections);
struct SlipFact {
    QString label, value;
};
// Those with a value.
Blocks slipFacts(ReceiptFormat format, const QList<SlipFact>& facts);
struct SlipGroup {
    QString title;
    Blocks rows;
};
// Below each other on a roll, beside each other on A4: one section for each, or one for all.
std::vector<Blocks> slipGroups(ReceiptFormat format, const std::vector<SlipGroup>& groups);
Blocks slipLines(ReceiptFormat format, const QList<LineItem>& lines);
Blocks slipTotals(ReceiptFormat format, const Totals& totals, const QList<LineItem>& lines);
// Rows that end under the amounts of the lines, and on A4 stay with the last of these.
BlockPtr slipSums(ReceiptFormat format, const Blocks& rows);

} // namespace paper
