#include "ui/counter/sale_done.h"
#include "data/store.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/documents/sale_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/keys.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"
#include "util/money.h"

namespace {

// On a computer that isn't the main one the real number comes a moment later.
class SaleNumber : public View {
public:
    explicit SaleNumber(Ref<Sale> sale)
        : sale(std::move(sale)) {
        follow(*store);
    }

private:
    Element build() override {
        if (const Ref<Sale> now = store->find<Sale>(sale->id)) sale = now;
        QString which = sale->number;
        if (!sale->method.isEmpty()) which += " · " + store->settings.methodLabel(sale->method);
        return caption(which).align(Qt::AlignHCenter);
    }

    Ref<Sale> sale;
};

Element saleDone(const Ref<Sale>& done, const LeaveWith<QString>& leave) {
    const Sale& sale = *done;
    const auto print = [id = sale.id] { return printSaleReceipt(id); };
    Elements words{icon("check_circle", 44, theme::good), space(10),
                   heading(tr("Paid · {amount}", {{"amount", fmtMoney(sale.amountPaid())}}))
                       .font(20, theme::semibold, -0.3)
                       .align(Qt::AlignHCenter),
                   space(4), view<SaleNumber>(done)};
    if (const double change = sale.tendered.value_or(0) - sale.amountPaid();
        sale.tendered && change > moneyTolerance)
        words.insert(words.end(),
                     {space(20), text(tr("Change to give: {amount}", {{"amount", fmtMoney(change)}}))
                                     .font(28, theme::semibold, -0.6)
                                     .lineHeight(1.25)
                                     .color(theme::paleMint)
                                     .align(Qt::AlignHCenter)});
    const Focus next; // Return closes the dialog, and the next sale can begin
    next.take();
    const auto typed = std::make_shared<QString>();
    return withKeys({{QKeySequence::Print, action(print)}},
                    dialogPanel(
                        {.body = column(std::move(words)).across(Across::center),
                         .actions = {textButton(tr("Share"), [id = sale.id] { return shareSaleReceipt(id); }),
                                     outlinedButton(tr("Print receipt"), print, "print"),
                                     filledButton(tr("Done"), [=] { leave(*typed); }).focus(next)},
                         .width = 420}))
        .onText([typed, next](const QString& text) {
            *typed += text;
            next.take(); // from a button that was pressed before: the scanner's Return isn't for that one
        });
}

} // namespace

Task<QString> showSaleDoneDialog(QString saleId) {
    const Ref<Sale> sale = store->find<Sale>(saleId);
    if (!sale) co_return QString();
    const auto typed =
        co_await ask<QString>([&](const LeaveWith<QString>& leave) { return saleDone(sale, leave); });
    co_return typed.value_or(QString());
}
