#include "ui/customers/combined_invoices.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/customers/record_page.h"
#include "ui/documents/combined_invoice_paper.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/shop/open.h"
#include "util/money.h"

static void showInvoiceMenu(const QString& id, bool isPaid) {
    MenuItems items{{tr("Preview / print"), [id] { return previewCombinedInvoice(id); }, "print"},
                    {tr("Share"), [id] { return shareCombinedInvoice(id); }, "ios_share"}};
    if (!isPaid) items.push_back({tr("Record payment"), [id] { return takeInvoicePayment(id); }, "payments"});
    showMenu(std::move(items));
}

static Element invoiceRow(const CombinedInvoice& invoice) {
    const double open = store->invoiceBalance(invoice);
    const bool paid = open <= moneyTolerance, overdue = !paid && Time::now() > invoice.dueDate();
    const QRgb color = paid ? theme::good : overdue ? theme::error : theme::warning;
    const QString state =
        paid ? tr("Paid")
             : tr("{amount} due {date}", {{"amount", fmtMoney(open)}, {"date", fmtDate(invoice.dueDate())}});
    const QStringList about{fmtDate(invoice.date), trn(double(invoice.jobIds.size()), "1 job", "{n} jobs"),
                            state};
    const QString title = invoice.number + " · " + fmtMoney(store->invoiceTotal(invoice));
    const auto more =
        iconButton("more_vert", tr("More"), [id = invoice.id, paid] { showInvoiceMenu(id, paid); })
            .size(32, 40)
            .of(invoice.number);
    return inSection(panel(row({iconBadge("receipt_long", color),
                                column({text(title).weight(theme::semibold).cut(),
                                        caption(about.join(" · "))
                                            .color(overdue ? theme::error : theme::secondary)
                                            .cut()})
                                    .grow(),
                                more}),
                           0))
        .key(invoice.id)
        .onTap([id = invoice.id] { return previewCombinedInvoice(id); });
}

Element combinedInvoices(const QString& customerId) {
    const Records<CombinedInvoice> invoices = store->invoicesOfCustomer(customerId);
    if (invoices.empty()) return {};
    return section(tr("Combined invoices"), {},
                   column(each(invoices, [](const auto& invoice) { return invoiceRow(*invoice); })).gap(6));
}
