#include "ui/shop/give_back.h"
#include "data/edit.h"
#include "data/job_invoice.h"
#include "models/format.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"
#include "ui/shop/allowed.h"
#include "ui/shop/money_methods.h"
#include "util/money.h"

namespace {

class GiveBackDialog : public View {
public:
    GiveBackDialog(LeaveWith<bool> leave, QString jobId)
        : leave(std::move(leave))
        , id(std::move(jobId)) {
        const Ref<Job> job = store->job(id);
        if (job && !job->payments.isEmpty()) method = usualWay(*job);
        follow(*store);
    }

private:
    // As the customer paid. What came from a credit or a gift card stays a credit.
    static QString usualWay(const Job& job) {
        const QString& last = job.payments.last().method;
        if (store->isVoucherMethod(last))
            return store->customer(job.customerId) ? store->settings.creditMethod : QString();
        for (const QString& one : moneyMethods())
            if (isSame(one, last)) return one;
        return {};
    }
    static bool isSame(const QString& a, const QString& b) {
        return store->settings.methodName(a) == store->settings.methodName(b);
    }

    Element build() override {
        const Ref<Job> job = store->job(id);
        const double excess = job ? amountToGiveBack(*store, *job) : 0;
        if (excess <= 0) return leave(), Element(); // it went back on another computer, or the job has gone
        amount = -paymentBack(*store, *job, method).amount;

        Elements ways;
        for (const QString& one : moneyMethods()) ways.push_back(way(store->settings.methodLabel(one), one));
        if (const Ref<Customer> customer = store->customer(job->customerId))
            ways.push_back(way(tr("Keep as credit for {name}", {{"name", customer->name}}),
                               store->settings.creditMethod));
        const bool isRounded = std::abs(amount - roundToCents(excess)) > moneyTolerance;
        const QString note = method.isEmpty() ? tr("Choose how the money goes back.")
                             : isRounded ? tr("Rounded to {amount} for cash", {{"amount", fmtMoney(amount)}})
                                         : QString();
        const QString title = tr("{amount} to give back", {{"amount", fmtMoney(excess)}});
        return dialogPanel(
            {.title = title,
             .body = column({wrap(std::move(ways)), caption(note).minHeight(theme::scaled(19))}).gap(12),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(tr("Give back {amount}", {{"amount", fmtMoney(amount)}}),
                                      [this] { giveBack(); })
                             .enabled(!method.isEmpty())},
             .width = 460});
    }

    Element way(const QString& label, const QString& one) {
        return chip(label, !method.isEmpty() && isSame(one, method), [this, one] {
            method = one;
            refresh();
        });
    }

    void giveBack() {
        if (!mainReachable()) return;
        const Ref<Job> job = store->job(id);
        // What is handed over is what was read, also when another computer was quicker.
        if (!job || -paymentBack(*store, *job, method).amount != amount) return refresh();
        edit([&](AppStore& shop) { shop.giveBack(job, method); }, {.needs = Permission::refunds});
        leave();
    }

    const LeaveWith<bool> leave;
    const QString id;
    QString method;    // empty: none chosen
    double amount = 0; // as shown
};

Task<> showGiveBack(QString jobId) {
    if (!mayChangeData() || !allowed(Permission::refunds) || !mainReachable()) co_return;
    co_await ask<bool>([jobId](const LeaveWith<bool>& leave) { return view<GiveBackDialog>(leave, jobId); });
}

} // namespace

Element overpaid(const Job& job) {
    const Params what{{"amount", fmtMoney(amountToGiveBack(*store, job))}};
    return wrap({text(tr("Overpaid by {amount}: refund or credit the customer.", what)).color(theme::warning),
                 flush(
                     textButton(tr("Give back {amount}", what), [id = job.id] { return showGiveBack(id); }))})
        .gap(20, 0);
}
