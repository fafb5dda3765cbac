#include "ui/job/e_invoice.h"
#include "data/job_invoice.h"
#include "data/store.h"
#include "reports/oioubl.h"
#include "ui/documents/real_number.h"
#include "ui/documents/reports.h"
#include "ui/documents/shop_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"

namespace {

void tellProblems(const QString& title, const QStringList& problems) {
    openLayer(
        [=](const Leave& leave) {
            return dialogPanel(
                {.title = title,
                 .body = column(each(problems, [](const QString& one) { return text(one); })).gap(8),
                 .actions = {textButton(tr("Close"), [leave] { leave(); })}});
        },
        {});
}

Task<> save(QString xml, QString fileName) {
    QString path;
    try {
        path = co_await reports().saveBytes(xml.toUtf8(), fileName);
    } catch (const std::exception&) {
        co_return tellDocumentFailed(std::current_exception());
    }
    snack(tr("Saved {name}. Send it through your NemHandel or e-invoicing service.", {{"name", fileName}}));
    co_await handOver({path});
}

Ref<Customer> customerOf(const Ref<Job>& job) { return store->customer(job->customerId); }

std::optional<CreditNote> noteOf(const QString& jobId, const QString& noteId) {
    const Ref<Job> job = store->job(jobId);
    if (!job) return {};
    const auto found = std::ranges::find(job->creditNotes, noteId, &CreditNote::id);
    return found == job->creditNotes.end() ? std::nullopt : std::optional(*found);
}

Task<bool> numbered(std::function<QString()> number) {
    const bool came = co_await realNumberCame(number);
    if (!came) snack(tr("The number follows when the main computer is back."));
    co_return came;
}

} // namespace

bool sendsEInvoices(const Job& job) {
    const Ref<Customer> customer = store->customer(job.customerId);
    return store->settings.countryCode == "DK" && customer && customer->kind == CustomerKind::business;
}

Task<> exportEInvoice(QString jobId) {
    const auto number = [jobId] {
        const Ref<Job> job = store->job(jobId);
        return job ? job->invoiceNumber.value_or(QString()) : QString();
    };
    const bool came = co_await numbered(number);
    const Ref<Job> job = store->job(jobId);
    if (!came || !job) co_return;
    const Ref<Customer> customer = customerOf(job);
    const QStringList problems =
        oioublProblems(*job, customer.get(), store->settings, combinedInvoiceOf(*store, *job).get());
    if (!problems.isEmpty()) co_return tellProblems(tr("E-invoice (OIOUBL)"), problems);
    co_await save(buildOioublInvoice(*job, customer.get(), store->settings), oioublFileName(*job));
}

Task<> exportECreditNote(QString jobId, QString noteId) {
    const auto number = [jobId, noteId] {
        const auto note = noteOf(jobId, noteId);
        return note ? note->number : QString();
    };
    const bool came = co_await numbered(number);
    const auto note = noteOf(jobId, noteId);
    if (!came || !note) co_return;
    const Ref<Customer> customer = customerOf(store->job(jobId));
    const QStringList problems = oioublProblems(*note, customer.get(), store->settings);
    if (!problems.isEmpty()) co_return tellProblems(tr("E-credit note (OIOUBL)"), problems);
    co_await save(buildOioublCreditNote(*note, customer.get(), store->settings), oioublFileName(*note));
}
