/*
 * Makes a PDF with one label page for each item, in the order given. Page format and text scale
 * both come from the shop's label size, and tag sets name, location, bars, code and price below
 * each other at that scale. The bars and the text under them show the same code.
 */
#include "reports/price_tags.h"

#include "l10n/l10n.h"
#include "models/article_number.h"
#include "models/format.h"
#include "reports/job_label.h"
#include "reports/paper/code.h"
#include "reports/paper/layout.h"
#include "reports/paper/text.h"

using namespace paper;

namespace {

QString codeOf(const PriceItem& item) {
    // The barcode goes before the article's own number, and one of blanks counts as missing. An
    // item with neither gives an empty code.
    const QString barcode = item.barcode.trimmed(), code = barcode.isEmpty() ? item.sku.trimmed() : barcode;
    const QString complete = completeArticleNumber(code);
    return complete.isEmpty() ? code : complete;
}

// The bars have a line of their own: beside the price they would be too thin for a label printer.
BlockPtr tag(const PriceItem& item, double scale, double width) {
    const QString code = codeOf(item);
    // Sizes are written for a scale of 1: the name's 7.5 becomes 15 at a scale of 2.
    const auto style = [&](double size, bool bold = false) {
        return TextStyle{.color = black, .size = size * scale, .bold = bold};
    };
    return column({text(item.name, style(7.5, true), {.maxLines = 2}),
                   item.location.isEmpty() ? nullptr : text(item.location, style(5.5), {.maxLines = 1}),
                   spring(), articleCode(code, width, 22 * scale), space(2 * scale),
                   row({flexible(text(code, style(5.5), {.fits = true})), gap(6),
                        atMost(0.7, text(fmtMoney(item.price), style(12, true), {.fits = true}))},
                       Stand::baseline)});
}

} // namespace

PageFormat priceTagFormat(const AppSettings& settings) { return labelFormat(settings.labelSize); }

QByteArray buildPriceTags(const QList<PriceItem>& items, const Issuer& issuer) {
    const PageFormat format = priceTagFormat(issuer.settings);
    Pdf pdf(tr("Price tags"), {});
    for (const PriceItem& item : items)
        pdf.addPage(format,
                    tag(item, labelScale(issuer.settings.labelSize), format.width - format.margins.across()));
    return pdf.finish();
}
