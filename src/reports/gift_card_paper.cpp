/*
 * Makes a gift card in the shop's receipt format: first the barcode with its code in plain
 * characters, then the value, the last valid day and how to use the card. Both sections are
 * centred at a limited width, so the card looks alike on a roll and on A4.
 */
#include "reports/gift_card_paper.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/slip.h"

using namespace paper;

QByteArray buildGiftCardPdf(const GiftCard& card, const Issuer& issuer) {
    const ReceiptFormat format = issuer.settings.receiptFormat;
    // As wide as the larger roll, on A4 too.
    const auto inTheMiddle = [](const BlockPtr& block, double width = 198) {
        // The box sets the width and the column around it does the centring; a block passed in
        // without a box would have no width of its own to centre.
        return column({box(block, {.width = width})}, Align::center);
    };
    const BlockPtr bars = code128(card.code, {.barHeight = 46});
    const Blocks code{
        space(6), inTheMiddle(bars), space(4),
        text(card.code, {.color = black, .size = 14, .bold = true}, {.align = Align::center, .fits = true})};
    const Blocks worth{inTheMiddle(column({slipPair(tr("Value"), fmtMoney(card.amount), slipBold),
                                           slipPair(tr("Valid until"), fmtDate(card.expires))})),
                       space(8),
                       inTheMiddle(text(tr("Use it to pay for repairs. Show this code when you pay."),
                                        slipSmall(format), {.align = Align::center}),
                                   108)};
    // The amount stands where other slips pass their number or date.
    return slipDocument({tr("Gift card"), fmtMoney(card.amount), slipSections(format, {code, worth})}, format,
                        issuer);
}
