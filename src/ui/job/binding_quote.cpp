#include "ui/job/binding_quote.h"
#include "models/format.h"
#include "reports/repair_form.h"
#include "ui/documents/job_papers.h"
#include "ui/documents/shop_papers.h"
#include "ui/job/job_view.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"

namespace {

// The form as it would be given now, with what follows from the job filled in.
RepairFormData formOf(Job& job) {
    return prefillRepairForm(job, store->settings, customerOf(job), store->device(job.deviceId).get());
}

// Asks for what the job itself can tell; the rest it can only name.
class MissingFields : public View {
public:
    MissingFields(LeaveWith<bool> leave, const Job& job, const RepairFormData& data)
        : leave(std::move(leave))
        , form(job, [this] { refresh(); }) {
        for (const RepairFormRow& row : data.rows())
            if (row.missing)
                (isAsked(row.key) ? asked : elsewhere) << (isAsked(row.key) ? row.key : row.label);
        form.submit = [this] { save(); };
    }

private:
    static bool isAsked(const QString& key) { return key == "f" || key == "d.defect" || key == "d.repair"; }

    Element build() override {
        Elements parts{
            text(tr("The EU form needs a few more details before it can be given.")).color(theme::secondary)};
        if (asked.contains("f"))
            parts.push_back(form.input(tr("Days to complete"), &Job::formDays).autofocus());
        if (asked.contains("d.defect"))
            parts.push_back(
                form.input(tr("Nature of the defect"), &Job::problem).autofocus(parts.size() == 1));
        if (asked.contains("d.repair"))
            parts.push_back(
                form.input(tr("Type of repair suggested"), &Job::repairTitle).autofocus(parts.size() == 1));
        if (!elsewhere.isEmpty())
            parts.push_back(column(
                {text(tr("Fill in before issuing: {fields}", {{"fields", elsewhere.join(", ")}}))
                     .weight(theme::semibold),
                 caption(tr("Shop details are under Settings, Your shop. The device is on the job."))}));
        return dialogPanel(
            {.title = tr("30-day quote"),
             .body = column(std::move(parts)).gap(14),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(tr("Give the 30-day quote"), [this] { save(); }).enabled(canSave())}});
    }

    bool canSave() const {
        return elsewhere.isEmpty() && form.isSound() &&
               (!asked.contains("f") || form->formDays.value_or(0) >= 1) &&
               (!asked.contains("d.defect") || !form->problem.isEmpty()) &&
               (!asked.contains("d.repair") || !form->repairTitle.isEmpty());
    }
    void save() {
        if (!canSave()) return;
        leave(changeJob(form->id, [this](Job& job) { form.saveTo(job); }));
    }

    const LeaveWith<bool> leave;
    Form<Job> form;
    QStringList asked, elsewhere;
};

Task<bool> askForMissing(Job job, RepairFormData form) {
    const auto answer = co_await ask<bool>(
        [=](const LeaveWith<bool>& leave) { return view<MissingFields>(leave, job, form); });
    co_return answer.value_or(false);
}

// The finished form; none when it couldn't be made, which has been told.
Task<std::optional<FinishedDocument>> makeForm(Job job) {
    try {
        co_return co_await jobPaper(job, JobDoc::repairForm);
    } catch (const std::exception&) {
        tellDocumentFailed(std::current_exception());
    }
    co_return std::nullopt;
}

// As the paper says it.
void recordGiven(AppStore& shop, const Job& given) {
    Job& own = shop.change(shop.job(given.id));
    own.formDays = given.formDays;
    own.formValidityDays = given.formValidityDays;
    own.formIssuedAt = given.formIssuedAt;
    AppStore::touch(own);
}

} // namespace

Task<> giveBindingQuote(QString jobId) {
    if (!store->job(jobId)) co_return;
    Job job = *store->job(jobId);
    RepairFormData form = formOf(job);
    if (!form.missing().isEmpty()) {
        const bool filled = co_await askForMissing(job, form);
        if (!filled || !store->job(jobId)) co_return;
        job = *store->job(jobId);
        if (!formOf(job).missing().isEmpty()) co_return;
    }
    job.formIssuedAt = Time::now();
    form = formOf(job);
    const auto paper = co_await makeForm(job);
    if (!paper || !store->job(jobId)) co_return;
    edit([&](AppStore& shop) {
        recordGiven(shop, job);
        shop.addNote(shop.job(jobId),
                     tr("30-day quote given as the European Repair Information Form, valid until {date}",
                        {{"date", fmtDate(form.validUntil)}}),
                     true);
        if (!shop.job(jobId)->quoteSentAt) shop.markQuoteSent(shop.job(jobId));
    });
    co_await previewDocument(*paper);
    if (store->job(jobId)) offerMessage(jobId, MessageKind::quote);
}

Task<> markFormGiven(QString jobId) {
    if (!store->job(jobId)) co_return;
    Job job = *store->job(jobId);
    job.formIssuedAt = Time::now();
    const auto paper = co_await makeForm(job);
    if (!paper || !store->job(jobId)) co_return;
    edit([&](AppStore& shop) {
        recordGiven(shop, job);
        shop.addNote(shop.job(jobId), tr("European Repair Information Form given to the customer"), true);
    });
}
