#include "ui/job/edit_checks.h"
#include "data/checklists.h"
#include "ui/job/job_view.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/shop/record_dialog.h"

static qsizetype placeOf(const QList<CheckResult>& checks, const CheckResult& check) {
    const auto found = std::ranges::find_if(
        checks, [&](const CheckResult& one) { return one.key == check.key && one.label == check.label; });
    return found == checks.end() ? -1 : found - checks.begin();
}

void changeCheck(const QString& jobId, const CheckResult& check, std::function<void(CheckResult&)> change) {
    changeJob(jobId, [&](Job& job) {
        if (const qsizetype place = placeOf(job.checks, check); place >= 0) change(job.checks[place]);
    });
}

// --- Details ---

namespace {

struct Edited {
    bool removed = false;
    QString detail = {};
};

class CheckDialog : public View {
public:
    CheckDialog(LeaveWith<Edited> leave, const CheckResult& check)
        : leave(std::move(leave))
        , check(check)
        , detail(check.detail) {}

private:
    Element build() override {
        Elements actions =
            cancelAndSave([this] { leave(); }, [this] { leave(Edited{.detail = detail.trimmed()}); });
        if (check.isCustom() || check.automated)
            actions.insert(actions.begin(),
                           {riskyButton(tr("Remove"), [this] { leave(Edited{.removed = true}); }), fill()});
        return dialogPanel({.title = trLabel(check.label),
                            .body = field(tr("Details / measurement"), detail).lines(1, 3).autofocus(),
                            .actions = std::move(actions)});
    }
    const LeaveWith<Edited> leave;
    const CheckResult check;
    const FieldText detail;
};

void removeCheck(const QString& jobId, const CheckResult& check) {
    qsizetype place = -1;
    CheckResult removed;
    changeJob(jobId, [&](Job& job) {
        place = placeOf(job.checks, check);
        if (place >= 0) removed = job.checks.takeAt(place);
    });
    if (place < 0) return;
    offer(tr("Removed {line}", {{"line", trLabel(check.label)}}), tr("Undo"), [=] {
        changeJob(jobId, [&](Job& job) {
            if (placeOf(job.checks, removed) < 0)
                job.checks.insert(std::min(place, job.checks.size()), removed);
        });
    });
}

} // namespace

Task<> editCheck(QString jobId, CheckResult check) {
    const auto edited = co_await ask<Edited>(
        [check](const LeaveWith<Edited>& leave) { return view<CheckDialog>(leave, check); });
    if (!edited) co_return;
    if (edited->removed) co_return removeCheck(jobId, check);
    changeCheck(jobId, check, [&](CheckResult& own) { own.detail = edited->detail; });
}

// --- The whole list ---

Task<> addCheck(QString jobId) {
    const auto typed = co_await promptText({.title = tr("Add custom check"),
                                            .label = tr("What was tested?"),
                                            .initial = {},
                                            .confirmLabel = tr("Add")});
    const QString label = typed.value_or(QString()).trimmed();
    if (label.isEmpty()) co_return;
    changeJob(jobId, [&](Job& job) {
        job.checks.append({.key = "c." + newId(), .category = "Custom", .label = label, .detail = {}});
    });
}

void passUntested(const QString& jobId) {
    QList<CheckResult> marked;
    const Ref<Job> now = store->job(jobId);
    if (!now) return;
    for (const CheckResult& check : now->checks)
        if (!check.automated && check.status == CheckStatus::notTested) marked << check;
    if (marked.isEmpty()) return;
    const auto turn = [jobId, marked](CheckStatus from, CheckStatus to) {
        changeJob(jobId, [&](Job& job) {
            for (const CheckResult& check : marked)
                if (const qsizetype place = placeOf(job.checks, check);
                    place >= 0 && job.checks[place].status == from)
                    job.checks[place].status = to;
        });
    };
    turn(CheckStatus::notTested, CheckStatus::pass);
    offer(trn(double(marked.size()), "{n} check marked as {status}", "{n} checks marked as {status}",
              {{"status", labelOf(CheckStatus::pass)}}),
          tr("Undo"), [turn] { turn(CheckStatus::pass, CheckStatus::notTested); });
}

// Results stay with the checks that the new list has too; the others would go.
static int resultsLost(const Job& job) {
    const Ref<Device> device = store->device(job.deviceId);
    const QList<CheckResult> fresh = checklistFor(device ? device->type : DeviceType::other);
    return int(std::ranges::count_if(job.checks, [&](const CheckResult& check) {
        const bool recorded = check.status != CheckStatus::notTested || !check.detail.isEmpty();
        return recorded && !check.automated && !check.isCustom() &&
               std::ranges::find(fresh, check.key, &CheckResult::key) == fresh.end();
    }));
}

Task<> reloadChecklist(QString jobId) {
    const Ref<Job> now = store->job(jobId);
    if (!now) co_return;
    if (const int lost = resultsLost(*now)) {
        Question question{.title = tr("Reload the checklist?"),
                          .message = trn(lost, "1 recorded result isn't on the new checklist and is removed.",
                                         "{n} recorded results aren't on the new checklist and are removed."),
                          .confirmLabel = tr("Reload"),
                          .cancelLabel = {},
                          .destructive = true};
        if (!co_await confirm(question)) co_return;
    }
    edit([&](AppStore& shop) {
        if (const Ref<Job> job = shop.job(jobId)) shop.reloadChecklist(job);
    });
}
