/*
 * Makes the receipt of a sale, for a roll or for A4 according to the shop's setting.
 * `buildSaleReceipt` sets up a `Receipt`, whose methods each return the blocks of one section, and
 * an empty list where a section doesn't apply. The sections are joined in printing order, the
 * goodbye is added after them, and `slipDocument` makes the document. Amounts come from the sale's
 * totals and from what was paid, which can differ by rounding.
 */
#include "reports/sale_receipt.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/money_blocks.h"
#include "reports/pdf_kit.h"
#include "reports/slip.h"
#include "util/money.h"

#include <cmath>

using namespace paper;

namespace {

// Holds what the sections share. The first three members are references that must outlive it. The
// others are set from them in the order of declaration, so `settings` has to stay before `format`,
// and `format` before `small`.
struct Receipt {
    const Sale& sale;
    const std::optional<Customer>& customer;
    const Issuer& issuer;
    const AppSettings& settings = issuer.settings;
    const ReceiptFormat format = settings.receiptFormat;
    const TextStyle small = slipSmall(format);

    BlockPtr centered(const QString& content, const TextStyle& style) const {
        return text(content, style, {.align = Align::center});
    }

    Blocks voidMark() const {
        // A sale that stands has no mark, and the receipt begins with its facts.
        if (!sale.voidedAt) return {};
        Blocks blocks{centered(tr("VOID"), {.color = slipColor(format, red), .size = 18, .bold = true})};
        if (!sale.voidReason.trimmed().isEmpty()) blocks.push_back(centered(sale.voidReason, small));
        return blocks;
    }

    Blocks about() const {
        return slipFacts(format, {{tr("Date"), fmtDateTime(sale.at)},
                                  {tr("Served by"), sale.seller},
                                  {tr("Customer"), customer ? customer->name : QString()}});
    }

    Blocks totals() const {
        Blocks rows;
        // Under the margin scheme the receipt shows the gross total and a note in place of the
        // usual totals, which get the sale's lines as well.
        if (sale.marginScheme)
            rows = {slipPair(tr("Total"), fmtMoney(sale.totals().gross), slipTotal),
                    text(tr("Margin scheme - second-hand goods"), small)};
        else
            rows = slipTotals(format, sale.totals(), sale.lines);
        // The gross total is first brought to the form in which it is printed, so that the
        // rounding shown is the difference between two amounts the customer can see.
        const double rounding = roundingBetween(printed(sale.totals().gross), sale.amountPaid());
        if (rounding != 0)
            add(rows, {slipPair(tr("Rounding"), fmtMoney(rounding), small),
                       slipPair(tr("To pay"), fmtMoney(sale.amountPaid()), slipBold)});
        return {slipSums(format, rows)};
    }

    Blocks payment() const {
        const double amount = sale.amountPaid();
        const QString method = sale.method.isEmpty() ? QStringLiteral("–") : settings.methodName(sale.method);
        Blocks rows{slipPair(tr("Paid by {method}", {{"method", method}}), fmtMoney(amount))};
        // Only a sale that recorded the money handed over has these rows. With 50.00 for 42.50 the
        // change is 7.50; with the exact amount the row is left out. The tolerance keeps tiny
        // remainders of floating point from showing as change.
        if (sale.tendered) {
            rows.push_back(slipPair(tr("Received\4cash"), fmtMoney(*sale.tendered)));
            if (const double change = *sale.tendered - amount; change > moneyTolerance)
                rows.push_back(slipPair(tr("Change\4money given back"), fmtMoney(change), slipBold));
        }
        // Points are shown only if the shop both gives and redeems them, and from one whole point
        // on. They are rounded down: 12.7 shows as 12.
        if (customer && settings.loyaltyEvery > 0 && settings.pointValue > 0 && customer->points >= 1)
            rows.push_back(slipPair(tr("Your loyalty points"), fmtNum(std::floor(customer->points)), small));
        return {slipSums(format, rows)};
    }

    Blocks goodbye() const {
        Blocks blocks{space(10), centered(tr("Thank you!"), slipBold)};
        if (!settings.website.trimmed().isEmpty()) blocks.push_back(centered(settings.website, small));
        // The invitation to review has to know whether it goes on a sheet or a roll; every format
        // but A4 counts as a roll here.
        const Printed printed = format == ReceiptFormat::a4 ? Printed::onSheet : Printed::onRoll;
        if (receiptAsksForReview(sale)) add(blocks, PdfKit(issuer).reviewInvite(true, printed));
        return blocks;
    }
};

} // namespace

// A customer whose sale was voided isn't asked for a review.
bool receiptAsksForReview(const Sale& sale) { return !sale.voidedAt; }

QString fileNameOf(const Sale& sale) { return "Receipt_" + sale.number + ".pdf"; }

QByteArray buildSaleReceipt(const Sale& sale, const std::optional<Customer>& customer, const Issuer& issuer) {
    // Only the three references are given; the remaining members take their defaults from the
    // issuer.
    const Receipt receipt{sale, customer, issuer};
    const ReceiptFormat format = receipt.format;
    Blocks content = slipSections(format, {receipt.voidMark(), receipt.about(), slipLines(format, sale.lines),
                                           receipt.totals(), receipt.payment()});
    add(content, receipt.goodbye());
    return slipDocument({tr("Receipt"), sale.number, content}, format, issuer);
}
