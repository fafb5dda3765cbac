#include "ui/job/payment_dialog.h"
#include "data/edit.h"
#include "data/job_invoice.h"
#include "models/format.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/view.h"
#include "ui/shop/money_methods.h"
#include "ui/shop/record_dialog.h"
#include "util/money.h"

namespace {

// A job, or the combined invoice that it is on, now: it may have been put there, or deleted, meanwhile.
struct Bill {
    Ref<Job> job;
    Ref<CombinedInvoice> invoice;

    static Bill ofJob(const QString& id) {
        const Ref<Job> job = store->job(id);
        if (const Ref<CombinedInvoice> invoice = job ? combinedInvoiceOf(*store, *job) : nullptr)
            return {{}, invoice};
        return {job, {}};
    }
    static Bill ofInvoice(const QString& id) { return {{}, store->combinedInvoice(id)}; }

    double due() const {
        if (invoice) return store->invoiceBalance(*invoice);
        return job ? job->owed(store->settings) : 0;
    }
    // Why nobody can pay it any more.
    QString problem() const {
        if (invoice)
            return store->liveJobsOfInvoice(*invoice).empty()
                       ? tr("No job is left on invoice {number}. Nothing was recorded.",
                            {{"number", invoice->number}})
                       : QString();
        return job ? QString() : tr("This job was deleted meanwhile. Nothing was recorded.");
    }
    void take(Payment payment) const {
        edit([&](AppStore& shop) {
            if (invoice)
                return shop.payCombined(invoice, payment.at, payment.method, payment.note, payment.amount);
            payment.rounding = shop.cashRoundingFor(job, payment.method, payment.amount);
            shop.addPayment(job, payment);
        });
    }
};
using FindBill = std::function<Bill()>;

class PaymentDialog : public View {
public:
    PaymentDialog(LeaveWith<bool> leave, FindBill bill, std::optional<double> suggested)
        : leave(std::move(leave))
        , bill(std::move(bill)) {
        const double start = suggested.value_or(this->bill().due());
        if (start > moneyTolerance) amount.set(fmtNumber(start, store->settings.currencyDecimals));
        amount.focus(true);
        // The money may be in somebody's hand already: this stays when the job is deleted elsewhere.
        this->leave.ask([]() -> Task<bool> { co_return true; });
        follow(*store);
    }

private:
    Element build() override {
        Elements parts{field(tr("Amount ({currency})", {{"currency", store->settings.currency}}), amount)
                           .error(problem)
                           .autofocus()
                           .onSubmit([this] { save(); })};
        if (!moneyMethods().isEmpty()) parts.push_back(methodChips());
        parts.push_back(row({text(tr("Date: {date}", {{"date", fmtDate(at)}})).grow(),
                             flush(textButton(tr("Change date"), [this] { return changeDate(); }))}));
        parts.push_back(field(tr("Note (optional)"), note).onSubmit([this] { save(); }));
        return dialogPanel({.title = tr("Record payment"),
                            .body = column(std::move(parts)).gap(14),
                            .actions = cancelAndSave([this] { leave(); }, [this] { save(); }),
                            .width = 420});
    }

    Element methodChips() {
        const auto one = [this](const QString& name) {
            return chip(store->settings.methodLabel(name), name == method,
                        [this, name] { method = name, problem.clear(), refresh(); });
        };
        return column({caption(tr("Method")), wrap(each(moneyMethods(), one))}).gap(8);
    }

    Task<> changeDate() {
        const auto day = co_await shown(pickDate({.title = tr("Date"),
                                                  .start = at.date(),
                                                  .first = QDate(2000, 1, 1),
                                                  .last = Time::now().plusDays(1).date()}));
        if (!day) co_return;
        const Time now = Time::now();
        at = Time::local(day->year(), day->month(), day->day(), now.hour(), now.minute());
        refresh();
    }

    void save() {
        const Bill now = bill();
        const double received = parseNum(amount.text());
        problem = !(received > 0)                                 ? tr("Enter the amount received")
                  : method.isEmpty() && !moneyMethods().isEmpty() ? tr("Choose how the customer paid.")
                                                                  : now.problem();
        refresh();
        if (!problem.isEmpty()) return;
        now.take({.at = at, .amount = received, .method = method, .note = note.trimmed()});
        leave();
    }

    const LeaveWith<bool> leave;
    const FindBill bill;
    FieldText amount, note;
    QString method, problem;
    Time at = Time::now();
};

Task<> pay(FindBill bill, std::optional<double> suggested) {
    co_await ask<bool>([bill, suggested](const LeaveWith<bool>& leave) {
        return view<PaymentDialog>(leave, bill, suggested);
    });
}

} // namespace

Task<> showPaymentDialog(QString jobId, std::optional<double> amount) {
    // What was suggested for one job says nothing of a combined invoice.
    if (Bill::ofJob(jobId).invoice) amount.reset();
    co_await pay([jobId] { return Bill::ofJob(jobId); }, amount);
}
Task<> showInvoicePaymentDialog(QString invoiceId) {
    co_await pay([invoiceId] { return Bill::ofInvoice(invoiceId); }, {});
}
