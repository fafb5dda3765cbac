#include "ui/customers/combined_invoice_dialog.h"
#include "data/business_report.h"
#include "data/edit.h"
#include "data/records.h"
#include "models/format.h"
#include "ui/documents/combined_invoice_paper.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/scroll.h"
#include "ui/kit/switches.h"
#include "ui/kit/view.h"
#include "ui/shop/allowed.h"

#include <QScopedValueRollback>
#include <QSet>

namespace {

class CombinedInvoiceDialog : public View {
public:
    CombinedInvoiceDialog(const QString& customerId, LeaveWith<QString> leave)
        : customerId(customerId)
        , leave(std::move(leave)) {
        for (const Ref<Job>& job : store->invoiceableJobs(customerId)) offered << job->id;
        chooseAll();
        follow(*store, [this] {
            if (!isIssuing) dropBilled();
            refresh();
        });
    }

private:
    Element build() override;
    Element jobRow(const Job& job);
    Records<Job> jobs() const; // those offered, oldest first
    Records<Job> chosenJobs() const;
    void chooseAll() { chosen = QSet<QString>(offered.begin(), offered.end()); }
    void chooseFinishedLastMonth();
    bool dropBilled();
    void issue();

    const QString customerId;
    const LeaveWith<QString> leave;
    QStringList offered;
    QSet<QString> chosen;
    QString notice; // why some have left the list
    bool isIssuing = false;
};

Records<Job> CombinedInvoiceDialog::jobs() const {
    Records<Job> found;
    for (const QString& id : offered)
        if (const Ref<Job> job = store->job(id)) found.push_back(job);
    return found;
}

Records<Job> CombinedInvoiceDialog::chosenJobs() const {
    return recordsWhere(jobs(), [this](const Job& job) { return chosen.contains(job.id); });
}

Element CombinedInvoiceDialog::build() {
    const Records<Job> billed = chosenJobs();
    double sum = 0;
    for (const Ref<Job>& job : billed) sum += job->totals(store->settings).gross;
    const auto quick = [this](const QString& label, auto choose) {
        return chip(label, [this, choose] {
            choose();
            refresh();
        });
    };
    const Records<Job> shown = jobs();
    const Element rows = list(int(shown.size()), [this, shown](int i) { return jobRow(*shown[size_t(i)]); })
                             .gap(4)
                             .usualHeight(56);
    // Below the jobs, where it stays in sight however many there are.
    const auto total = row({text(trn(double(billed.size()), "1 job", "{n} jobs")).weight(theme::bold),
                            text(fmtMoney(sum)).font(20, theme::bold, -0.3)})
                           .minHeight(44)
                           .grow();
    return dialogPanel(
        {.title = tr("One invoice for several jobs"),
         .body = column({caption(tr("Jobs with parts or labour that are not invoiced yet. The invoice gets "
                                    "the next number in your series.")),
                         wrap({quick(tr("All"), [this] { chooseAll(); }),
                               quick(tr("Finished last month"), [this] { chooseFinishedLastMonth(); }),
                               quick(tr("None\4jobs"), [this] { chosen.clear(); })}),
                         when(!notice.isEmpty(), [&] { return problem(notice).font(13); }), rows})
                     .gap(14),
         .actions = {total, textButton(tr("Cancel"), [this] { leave(); }),
                     filledButton(tr("Issue invoice"), [this] { issue(); }).enabled(!billed.empty())},
         .width = 520});
}

Element CombinedInvoiceDialog::jobRow(const Job& job) {
    const Ref<Device> device = store->device(job.deviceId);
    QStringList about{labelOf(job.status), job.repairTitle, fmtMoney(job.totals(store->settings).gross)};
    about.removeAll({});
    return checkBox(job.number + " · " + (device ? device->title() : QString()), about.join(" · "),
                    chosen.contains(job.id),
                    [this, id = job.id](bool wanted) {
                        wanted ? void(chosen << id) : void(chosen.remove(id));
                        refresh();
                    })
        .key(job.id);
}

void CombinedInvoiceDialog::chooseFinishedLastMonth() {
    const TimeRange lastMonth = rangeOf(ReportPeriod::lastMonth, Time::now());
    chosen.clear();
    for (const Ref<Job>& job : jobs()) {
        const Time finished = job->completedAt.value_or(job->createdAt);
        if (finished >= lastMonth.from && finished < lastMonth.to) chosen << job->id;
    }
}

// Another computer may have billed, cancelled or deleted a job meanwhile. True when one has left the list.
bool CombinedInvoiceDialog::dropBilled() {
    QSet<QString> billable;
    for (const Ref<Job>& job : store->invoiceableJobs(customerId)) billable << job->id;
    QStringList gone;
    for (const QString& id : QStringList(offered)) {
        if (billable.contains(id)) continue;
        const Ref<Job> job = store->job(id);
        gone << (job ? job->number : tr("A deleted job"));
        offered.removeAll(id);
        chosen.remove(id);
    }
    if (!gone.isEmpty())
        notice = tr("No longer to be invoiced, and taken off the list: {jobs}", {{"jobs", gone.join(", ")}});
    return !gone.isEmpty();
}

void CombinedInvoiceDialog::issue() {
    if (dropBilled()) return refresh(); // the person sees that first
    if (!allowed(Permission::invoices) || !mainReachable()) return;
    QString invoice;
    {
        const QScopedValueRollback issuing(isIssuing, true); // what is billed here needs no notice
        invoice =
            edit([&](AppStore& shop) { return shop.issueCombinedInvoice(customerId, chosenJobs())->id; });
    }
    leave(invoice);
}

} // namespace

Task<> billTogether(QString customerId) {
    if (!mainReachable()) co_return;
    const auto dialog = [customerId](LeaveWith<QString> leave) {
        return view<CombinedInvoiceDialog>(customerId, leave);
    };
    if (const auto invoice = co_await ask<QString>(dialog)) co_await previewCombinedInvoice(*invoice);
}
