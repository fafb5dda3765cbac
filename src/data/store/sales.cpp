#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

#include <cmath>

// Selling over the counter.

Ref<Sale> AppStore::createSale(const QList<LineItem>& lines, const QString& method,
                               const SaleOptions& options) {
    const Edit edit(*this);
    refuseVoucher(method);
    Sale sale;
    sale.number = issueNumber(NumberKind::receipt);
    sale.lines = lines;
    sale.method = method;
    sale.customerId = options.customerId;
    sale.seller = actor();
    sale.tendered = options.tendered;
    sale.marginScheme = options.marginScheme;
    if (options.marginScheme) {
        sale.marginTaxRate = settings.taxRate;
    } else {
        sale.taxRate = settings.taxRate;
        sale.pricesIncludeTax = settings.pricesIncludeTax;
    }
    const double gross = sale.totals().gross;
    // To the last fraction of a cent, so that total and rounding together are whole coins.
    if (isCashMethod(method))
        sale.rounding = std::round((roundCash(gross, settings.cashRounding) - gross) * 1e6) / 1e6;

    for (const LineItem& line : lines) moveStock(line.itemId, -line.qty);
    addPoints(sale.customerId, pointsFor(gross) - pointsFor(-gross));
    log(tr("Counter sale {number}: {amount}",
           {{"number", sale.number}, {"amount", fmtMoney(sale.amountPaid())}}));
    return add(std::move(sale));
}
