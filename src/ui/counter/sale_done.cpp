#include "ui/counter/sale_done.h"
#include "data/store.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/documents/sale_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/keys.h"
#include "ui/kit/layer.h"
#include "util/money.h"

static Element saleDone(const Sale& sale, const LeaveWith<bool>& leave) {
    const auto print = [id = sale.id] { return printSaleReceipt(id); };
    QString which = sale.number;
    if (!sale.method.isEmpty()) which += " · " + store->settings.methodLabel(sale.method);
    Elements words{icon("check_circle", 44, theme::good), space(10),
                   heading(tr("Paid · {amount}", {{"amount", fmtMoney(sale.amountPaid())}}))
                       .font(20, theme::semibold, -0.3)
                       .align(Qt::AlignHCenter),
                   space(4), caption(which).align(Qt::AlignHCenter)};
    if (const double change = sale.tendered.value_or(0) - sale.amountPaid();
        sale.tendered && change > moneyTolerance)
        words.insert(words.end(),
                     {space(20), text(tr("Change to give: {amount}", {{"amount", fmtMoney(change)}}))
                                     .font(28, theme::semibold, -0.6)
                                     .lineHeight(1.25)
                                     .color(theme::paleMint)
                                     .align(Qt::AlignHCenter)});
    const Focus done; // Return closes the dialog, and the next sale can begin
    done.take();
    return withKeys(
        {{QKeySequence::Print, action(print)}},
        dialogPanel({.body = column(std::move(words)).across(Across::center),
                     .actions = {textButton(tr("Share"), [id = sale.id] { return shareSaleReceipt(id); }),
                                 outlinedButton(tr("Print receipt"), print, "print"),
                                 filledButton(tr("Done"), [leave] { leave(); }).focus(done)},
                     .width = 420}));
}

Task<> showSaleDoneDialog(QString saleId) {
    const Ref<Sale> sale = store->find<Sale>(saleId);
    if (!sale) co_return;
    co_await ask<bool>([&](const LeaveWith<bool>& leave) { return saleDone(*sale, leave); });
}
