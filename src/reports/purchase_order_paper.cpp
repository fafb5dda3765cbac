#include "reports/purchase_order_paper.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/money_blocks.h"
#include "reports/pdf_kit.h"

using namespace paper;

namespace {

// `foot` may be empty, which is how a table without a total is made. The lines keep the order they
// have in the purchase order.
BlockPtr orderedItems(const QList<OrderLine>& lines, Blocks foot) {
    constexpr Align right = Align::right;
    constexpr TextStyle faint{.color = muted, .size = 8.5};
    // Costs that nobody knows are left open.
    const auto money = [](double amount) {
        // An unknown unit cost of 0 also empties the line's total, as 3 x 0 is 0 again. A cost of
        // 4.50 for 3 pieces shows 4.50 and 13.50.
        return tableCell(amount > 0 ? fmtMoney(amount) : QString(), cellText, right);
    };
    std::vector<Blocks> rows{{tableCell(tr("Item"), cellTitle), tableCell(tr("SKU"), cellTitle),
                              tableCell(tr("Qty"), cellTitle, right),
                              tableCell(tr("Unit cost"), cellTitle, right),
                              tableCell(tr("Total"), cellTitle, right)}};
    for (const OrderLine& line : lines)
        rows.push_back({tableCell(line.description), tableCell(line.sku, faint),
                        tableCell(QString::number(line.qty), cellText, right), money(line.unitCost),
                        money(line.qty * line.unitCost)});
    return table({.shares = {5, 2, 1.2, 1.8, 1.8}, .headerFill = panel}, std::move(rows), std::move(foot));
}

Blocks expectedTotal(const PurchaseOrder& order, const AppSettings& settings) {
    // Written as a negation so that a total that isn't a number is left out too, along with 0 and
    // less.
    if (!(order.total() > 0)) return {};
    const QString label = tr("Expected total (excl. {tax})", {{"tax", settings.taxLabel()}});
    return {space(6), underAmounts({sumRow(label, fmtMoney(order.total()), {.bold = true})})};
}

} // namespace

QByteArray buildPurchaseOrder(const PurchaseOrder& order, const Issuer& issuer) {
    const AppSettings& settings = issuer.settings;
    const Params number{{"number", order.number}};
    // An order not yet sent carries the present date, and one without a name in `by` carries the
    // shop's.
    Blocks body{
        boxOfFacts({labelled(tr("Supplier"), order.supplier.isEmpty() ? "-" : order.supplier),
                    labelled(tr("Date"), fmtDate(order.sentAt.value_or(Time::now()))),
                    labelled(tr("Ordered by"), order.by.isEmpty() ? settings.businessName : order.by)}),
        heading(tr("Please deliver")), orderedItems(order.lines, expectedTotal(order, settings))};
    add(body, section(tr("Notes"), order.notes));
    add(body,
        {space(14), text(tr("Please confirm the order and expected delivery date, and quote {number} on the "
                            "delivery note and invoice.",
                            number),
                         {.color = muted, .size = 8.5})});
    return PdfKit(issuer).a4Document(tr("Purchase order {number}", number), order.number,
                                     tr("Purchase order"), std::move(body));
}
