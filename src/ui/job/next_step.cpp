#include "ui/job/next_step.h"
#include "data/edit.h"
#include "data/job_invoice.h"
#include "models/format.h"
#include "ui/job/job_actions.h"
#include "ui/kit/controls.h"
#include "ui/kit/in_place.h"
#include "ui/kit/page_parts.h"
#include "ui/shop/open.h"
#include "ui/shop/quote_answer.h"
#include "util/money.h"

namespace {

struct Step {
    QString prompt;
    Elements buttons; // the white one last
};

double totalOf(const Job& job) { return job.totals(store->settings).gross; }

// --- What the buttons do ---

void startDiagnosis(const QString& id) {
    edit([&](AppStore& shop) { shop.setStatus(shop.job(id), JobStatus::diagnosing); });
    openJob(id, JobTab::diagnose);
}

void repairWithoutQuote(const QString& id) {
    edit([&](AppStore& shop) { shop.approveQuote(shop.job(id)); });
    openJob(id, JobTab::repair);
}

Task<> acceptQuote(QString id) {
    co_await customerSaidYes(id);
    if (store->job(id)) openJob(id, JobTab::repair);
}

Task<> markReady(QString id) {
    edit([&](AppStore& shop) { shop.setStatus(shop.job(id), JobStatus::ready); });
    co_await tellCustomer(id, MessageKind::ready);
}

// --- One for each place where a job can stand ---

Step checkedIn(const Job& job) {
    const auto diagnose = [id = job.id] { startDiagnosis(id); };
    if (job.intakeSignature)
        return {tr("Checked in and signed"), {filledButton(tr("Start diagnosis"), diagnose, "troubleshoot")}};
    return {tr("Finish the check-in with the customer"),
            {outlinedButton(tr("Start diagnosis"), diagnose),
             filledButton(
                 tr("Photos and signature"), [id = job.id] { openJob(id, JobTab::checkIn); }, "draw")}};
}

Step inDiagnosis(const Job& job) {
    const bool priced = !job.lineItems.isEmpty();
    const QString send = priced ? tr("Send quote") + " · " + fmtMoney(totalOf(job)) : tr("Send quote");
    return {priced ? tr("Diagnosis done?") : tr("Add parts and labour, then send the quote"),
            {textButton(tr("Repair without a quote"), [id = job.id] { repairWithoutQuote(id); }),
             filledButton(
                 send, [id = job.id] { return sendQuote(id); }, "send")}};
}

Step waitingForAnswer(const Job& job) {
    return {tr("Did the customer say yes to {amount}?", {{"amount", fmtMoney(totalOf(job))}}),
            {outlinedButton(tr("Customer said no"), [id = job.id] { return customerSaidNo(id); }),
             filledButton(
                 tr("Customer said yes"), [id = job.id] { return acceptQuote(id); }, "check_circle")}};
}

Step inRepair(const Job& job) {
    return {tr("Repaired and tested?"),
            {filledButton(
                tr("Mark ready and tell the customer"), [id = job.id] { return markReady(id); },
                "check_circle")}};
}

Step readyToCollect(const Job& job) {
    const double balance = job.balance(store->settings), back = amountToGiveBack(*store, job);
    const QString prompt = balance > moneyTolerance
                               ? tr("{amount} to pay at collection", {{"amount", fmtMoney(balance)}})
                           : back > 0 ? tr("{amount} to give back", {{"amount", fmtMoney(back)}})
                                      : tr("Paid, ready to hand over");
    return {prompt,
            {filledButton(
                tr("Collect"), [id = job.id] { return collectJob(id); }, "shopping_bag")}};
}

Step stepFor(const Job& job) {
    switch (job.status) {
    case JobStatus::intake: return checkedIn(job);
    case JobStatus::diagnosing: return inDiagnosis(job);
    case JobStatus::awaitingApproval: return waitingForAnswer(job);
    case JobStatus::ready: return readyToCollect(job);
    default: return inRepair(job);
    }
}

} // namespace

Element nextStep(const Job& job) {
    if (!isOpen(job.status)) return {};
    Step step = stepFor(job);
    step.buttons.push_back(iconButton("chat_bubble_outline", tr("Message customer"),
                                      [id = job.id] { return messageCustomer(id); }));
    const Element prompt = text(step.prompt).color(theme::secondary);
    // Other buttons at each step: the second half of a double click must not press what took the place.
    const Element buttons =
        wrap(step.buttons).along(Along::end).grow().key(QString::fromUtf8(nameOf(job.status)));
    return inPlace([=](const Place& place) -> Element {
        const int side = place.isWide() ? 28 : 16;
        return bottomBar(wrap({prompt, buttons}), {side, 9, side, 10});
    });
}
