#include "ui/counter/gift_cards.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/documents/sale_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/picker.h"
#include "ui/kit/view.h"
#include "ui/shop/money_methods.h"
#include "util/money.h"

namespace {

class SellDialog : public View {
public:
    explicit SellDialog(LeaveWith<QString> leave)
        : leave(std::move(leave)) {}

private:
    Element build() override {
        Choices<QString> methods;
        for (const QString& one : moneyMethods()) methods.push_back({one, one});
        return dialogPanel(
            {.title = tr("Sell a gift card"),
             .body =
                 column({field(tr("Value ({currency})", {{"currency", store->settings.currency}}), value)
                             .large()
                             .autofocus()
                             .onChange([this](const QString&) { refresh(); })
                             .onSubmit([this] { sell(); }),
                         picker(tr("Paid by"), method, methods,
                                [this](const QString& chosen) {
                                    method = chosen;
                                    refresh();
                                }),
                         caption(tr("A gift card has no {tax} when it is sold. {tax} is paid on what it is "
                                    "used for. It is valid for 3 years.",
                                    {{"tax", tr(store->settings.taxName)}}))})
                     .gap(14),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(tr("Sell and print"), [this] { sell(); }).enabled(isComplete())},
             .width = 380});
    }

    bool isComplete() const { return parseNum(value.text()) > 0 && !method.isEmpty(); }

    void sell() {
        if (!isComplete()) return;
        const Ref<GiftCard> card =
            edit([&](AppStore& shop) { return shop.sellGiftCard(method, parseNum(value.text())); },
                 {.needs = Permission::counter});
        leave(card->id);
    }

    const LeaveWith<QString> leave;
    FieldText value;
    QString method = moneyMethods().value(0);
};

class PayDialog : public View {
public:
    explicit PayDialog(LeaveWith<QString> leave)
        : leave(std::move(leave)) {}

private:
    Element build() override {
        const bool ready = card && problem.isEmpty();
        const QString balance =
            ready ? tr("Balance {amount}, valid until {date}",
                       {{"amount", fmtMoney(card->balance)}, {"date", fmtDate(card->expires)}})
                  : QString();
        const auto next = [this, ready] { ready ? leave(code.text()) : check(); };
        return dialogPanel({.title = tr("Pay with a gift card"),
                            .body = column({field(tr("Gift card code"), code)
                                                .autofocus()
                                                .error(problem)
                                                .onChange([this](const QString&) {
                                                    card.reset();
                                                    refresh();
                                                })
                                                .onSubmit(next),
                                            text(balance).color(theme::good).minHeight(theme::scaled(20))})
                                        .gap(8),
                            .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                                        filledButton(ready ? tr("Use the gift card") : tr("Check"), next)
                                            .enabled(ready || !code.isBlank())},
                            .width = 380});
    }

    void check() {
        card = store->giftCardByCode(code.text());
        problem = !card ? tr("No gift card with this code.")
                  : card->expiredAt(Time::now())
                      ? tr("This gift card expired on {date}.", {{"date", fmtDate(card->expires)}})
                  : card->isOverdrawn() ? tr("This gift card has paid {amount} more than it held.",
                                             {{"amount", fmtMoney(-card->balance)}})
                  : card->balance <= moneyTolerance ? tr("This gift card has been used up.")
                                                    : QString();
        refresh();
    }

    const LeaveWith<QString> leave;
    FieldText code;
    Ref<GiftCard> card; // that the last check found
    QString problem;
};

} // namespace

Task<> sellGiftCard() {
    const auto sold =
        co_await ask<QString>([](const LeaveWith<QString>& leave) { return view<SellDialog>(leave); });
    if (sold) co_await printGiftCard(*sold);
}

Task<> payJobWithGiftCard(QString jobId) {
    const auto code =
        co_await ask<QString>([](const LeaveWith<QString>& leave) { return view<PayDialog>(leave); });
    if (!code || !store->job(jobId)) co_return;
    const auto paid = edit([&](AppStore& shop) { return shop.payWithGiftCard(shop.job(jobId), *code); });
    if (paid)
        snack(tr("{amount} paid with gift card {code}",
                 {{"amount", fmtMoney(paid->amount)}, {"code", paid->note}}));
}
