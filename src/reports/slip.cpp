/*
 * Builds receipts as PDF bytes and supplies the blocks from which callers compose their content.
 * The helpers in paper that take a ReceiptFormat choose between plain rows below each other for
 * rolls, and panels, boxes side by side and page-break hints for A4. slipDocument then wraps the
 * finished content: on A4 it hands everything to PdfKit, on a roll it puts the shop, title and
 * number above it and draws one strip. The content passes through unchanged, so it has to be built
 * for the same format that slipDocument gets.
 */
#include "reports/slip.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/money_blocks.h"
#include "reports/pdf_kit.h"

#include <algorithm>

using namespace paper;

namespace {

// Shared by the PDF and the page that the printer is asked for, so that both leave the same edge
// free.
constexpr double rollMargin = 5 * perMillimetre;

// Anything but roll58 gets 80 mm, even A4, so callers have to deal with A4 before they ask.
double rollWidth(ReceiptFormat format) { return (format == ReceiptFormat::roll58 ? 57 : 80) * perMillimetre; }

BlockPtr centered(const QString& content, const TextStyle& style) {
    return text(content, style, {.align = Align::center});
}

Blocks shopOnRoll(const Issuer& issuer) {
    const AppSettings& settings = issuer.settings;
    Blocks blocks;
    if (const Picture logo = PdfKit(issuer).shopLogo(Printed::onRoll)) {
        // The height stays 30 and the width follows the aspect within limits: 2 gives 60, 6 would
        // give 180 and is held at 130, 0.5 would give 15 and is raised to 30.
        const double width = std::clamp(settings.logoAspect * 30, 30.0, 130.0);
        blocks = {column({picture(logo, width, 30)}, Align::center), space(4)};
    }
    const QString name = settings.businessName.isEmpty() ? tr("Receipt") : settings.businessName;
    blocks.push_back(centered(name, {.color = black, .size = 12, .bold = true}));
    QStringList lines{settings.address, settings.city, settings.phone};
    // The title goes in only together with a number; alone it would pass the blank check below and
    // be printed with nothing after it.
    if (!settings.registrationNo.trimmed().isEmpty())
        lines.push_back(settings.registrationTitle() + " " + settings.registrationNo);
    // slipSmall only tells A4 from rolls, so roll80 gives the right style for the narrow roll too.
    for (const QString& line : lines)
        if (!line.trimmed().isEmpty()) blocks.push_back(centered(line, slipSmall(ReceiptFormat::roll80)));
    blocks.push_back(space(6));
    return blocks;
}

} // namespace

QByteArray slipDocument(const Slip& slip, ReceiptFormat format, const Issuer& issuer) {
    const QString documentTitle = slip.title + " " + slip.number;
    if (format == ReceiptFormat::a4)
        return PdfKit(issuer).a4Document(documentTitle, slip.number, slip.title, slip.content);

    Blocks roll = shopOnRoll(issuer);
    add(roll, {centered(slip.title.toUpper(), {.color = black, .size = 9, .bold = true}),
               centered(slip.number, {.color = black, .size = 8}), slipRule(format)});
    add(roll, slip.content);
    if (!PdfKit::isQuelmo(issuer.settings))
        add(roll, {space(10), column({PdfKit::madeWith(6, black)}, Align::center)});

    Pdf pdf(documentTitle, issuer.settings.businessName);
    pdf.addRoll(rollWidth(format), rollMargin, column(roll));
    return pdf.finish();
}

PageFormat receiptPrintFormat(ReceiptFormat format) {
    if (format == ReceiptFormat::a4) return a4(Sides::all(20 * perMillimetre));
    return {rollWidth(format), 297 * perMillimetre, Sides::all(rollMargin)};
}

namespace paper {

TextStyle slipSmall(ReceiptFormat format) { return {.color = slipColor(format, muted), .size = 7.5}; }

Color slipColor(ReceiptFormat format, Color onSheet) { return format == ReceiptFormat::a4 ? onSheet : black; }

BlockPtr slipPair(const QString& left, const QString& right, const TextStyle& style) {
    // The right text may take up to 65% of the width; the left one gets what remains after the
    // gap.
    return box(
        row({flexible(text(left, style)), gap(6), atMost(0.65, text(right, style, {.align = Align::right}))}),
        {.padding = Sides::even(0, 1)});
}

Blocks slipSections(ReceiptFormat format, const std::vector<Blocks>& sections) {
    Blocks blocks;
    for (const Blocks& section : sections) {
        if (section.empty()) continue;
        // Asks whether anything was added so far, not whether this is the first section: if the
        // first one is empty, the second still starts without a separator.
        if (!blocks.empty())
            blocks.push_back(format == ReceiptFormat::a4 ? keptWithNext({space(10)}) : slipRule(format));
        add(blocks, section);
    }
    return blocks;
}

Blocks slipFacts(ReceiptFormat format, const QList<SlipFact>& facts) {
    const bool onSheet = format == ReceiptFormat::a4;
    Blocks rows;
    for (const SlipFact& fact : facts)
        if (!fact.value.trimmed().isEmpty())
            rows.push_back(onSheet ? labelled(fact.label, fact.value) : slipPair(fact.label, fact.value));
    // Without rows there is no panel either, rather than an empty filled box.
    if (!onSheet || rows.empty()) return rows;
    // Rounded up, so the left half gets the odd one: 5 facts are split into 3 and 2.
    const auto middle = rows.begin() + std::ptrdiff_t((rows.size() + 1) / 2);
    const BlockPtr halves =
        row({flexible(column({rows.begin(), middle})), gap(30), flexible(column({middle, rows.end()}))});
    return {box(halves, {.padding = {10, 10, 10, 8}, .fill = panel, .radius = 6})};
}

std::vector<Blocks> slipGroups(ReceiptFormat format, const std::vector<SlipGroup>& groups) {
    // Both forms are built in one pass and the format picks one at the end. On A4 the groups share
    // one section, so slipSections puts no separator between them; on a roll each group is a
    // section and gets a rule.
    std::vector<Blocks> sections;
    Cells boxes;
    for (const SlipGroup& group : groups) {
        if (!boxes.empty()) boxes.push_back(gap(10));
        boxes.push_back(flexible(titledBox(group.title, group.rows)));
        sections.push_back({text(group.title, slipBold)});
        add(sections.back(), group.rows);
    }
    return format == ReceiptFormat::a4 ? std::vector<Blocks>{{row(boxes, Stand::equal)}} : sections;
}

Blocks slipLines(ReceiptFormat format, const QList<LineItem>& lines) {
    Blocks blocks;
    for (const LineItem& item : lines) {
        const QString price = "  " + fmtNum(item.qty) + " × " + fmtMoney(item.unitPrice);
        const BlockPtr content =
            column({text(item.description, slipBold), slipPair(price, fmtMoney(item.qty * item.unitPrice))});
        if (format != ReceiptFormat::a4) {
            blocks.push_back(content);
            continue;
        }
        const Blocks ruled{box(content, {.padding = Sides::even(4, 6)}), line(rule)};
        // Compares addresses, so an equal line earlier in the list isn't taken for the last; the
        // loop has to go by reference for this. The last line is kept with what follows, so that
        // the sums don't start a page without it.
        blocks.push_back(&item == &lines.back() ? keptWithNext(ruled) : unbroken(column(ruled)));
    }
    return blocks;
}

Blocks slipTotals(ReceiptFormat format, const Totals& totals, const QList<LineItem>& lines) {
    const TextStyle small = slipSmall(format);
    // Figures that are rounded one by one may not add up to the printed whole. This gives a row
    // for the difference, or null if there is none, so the returned list can hold null blocks.
    const auto rounding = [&](double parts, double whole) {
        const double missing = roundingBetween(parts, whole);
        return missing == 0 ? nullptr : slipPair(tr("Rounding"), fmtMoney(missing), small);
    };
    // With includesTax the line prices already contain the tax, so their sum is held against
    // gross, otherwise against net.
    const BlockPtr ofLines = rounding(printedSum(lines), totals.includesTax ? totals.gross : totals.net);
    const BlockPtr ofTaxes = rounding(printed(totals.net) + printed(totals.tax), totals.gross);
    const BlockPtr total = slipPair(tr("Total"), fmtMoney(totals.gross), slipTotal);
    const QString tax = fmtTax(totals.rate);
    // Each rounding row stands by the figures it explains: ofLines ahead of the sums, ofTaxes
    // after both net and tax.
    if (totals.includesTax)
        return {ofLines, total, slipPair(tr("Of which {tax}", {{"tax", tax}}), fmtMoney(totals.tax), small),
                slipPair(tr("Net"), fmtMoney(totals.net), small), ofTaxes};
    return {ofLines, slipPair(tr("Subtotal"), fmtMoney(totals.net)), slipPair(tax, fmtMoney(totals.tax)),
            ofTaxes, total};
}

BlockPtr slipSums(ReceiptFormat format, const Blocks& rows) {
    return format == ReceiptFormat::a4 ? keptWithNext({underAmounts(rows)}) : column(rows);
}

BlockPtr slipLine(ReceiptFormat format) { return format == ReceiptFormat::a4 ? line(rule) : rollLine(); }

BlockPtr slipRule(ReceiptFormat format) { return column({space(4), slipLine(format), space(4)}); }

} // namespace paper
