#include "ui/job/unlock_panel.h"
#include "ui/job/job_view.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/switches.h"
#include "ui/shared/unlock_pattern.h"

namespace {

class UnlockPanel : public View {
public:
    explicit UnlockPanel(const QString& jobId)
        : id(jobId) {
        follow(*store, [this] {
            followCode();
            refresh();
        });
        followCode();
    }

private:
    Element build() override {
        const Ref<Job> job = store->job(id);
        if (!job) return {};
        return panel(column({title(tr("Unlocking")), kinds(*job), secret(*job), terms(*job)}).gap(14))
            .padding(22, 16);
    }

    // --- The lock ---

    Element kinds(const Job& job) {
        const Choices<UnlockKind> all{{UnlockKind::code, tr("Passcode")},
                                      {UnlockKind::pattern, tr("Pattern")},
                                      {UnlockKind::none, tr("None / not given")}};
        return wrap(each(all, [&](const Choice<UnlockKind>& one) {
            const bool chosen = one.value == job.unlockKind;
            return chip(one.label, chosen, [this, kind = one.value] { start(choose(kind)); })
                .role(Role::radio, chosen);
        }));
    }
    Task<> choose(UnlockKind kind) {
        Ref<Job> job = store->job(id);
        if (!job || job->unlockKind == kind) co_return;
        if (job->hasUnlockSecret()) {
            const bool wanted = co_await shown(
                confirm({.title = tr("Delete the passcode?"),
                         .message = tr("The passcode or pattern saved on this job is deleted when you change "
                                       "how the device is unlocked."),
                         .confirmLabel = tr("Delete"),
                         .destructive = true}));
            if (!wanted) co_return;
        }
        changeJob(id, [kind](Job& own) {
            own.unlockKind = kind;
            if (kind != UnlockKind::code) own.unlockCode.clear();
            if (kind != UnlockKind::pattern) own.unlockPattern.clear();
        });
    }

    Element secret(const Job& job) {
        const bool locked = job.unlockKind == UnlockKind::code || job.unlockKind == UnlockKind::pattern;
        if (job.status == JobStatus::collected && locked && !job.hasUnlockSecret())
            return text(tr("Deleted at hand-over.")).color(theme::secondary);
        if (job.unlockKind == UnlockKind::code) return passcode();
        if (job.unlockKind == UnlockKind::pattern) return pattern(job);
        return caption(tr("Ask for the code if you need to test the device after the repair."));
    }
    Element passcode() {
        const auto turn = [this] {
            isCodeShown = !isCodeShown;
            refresh();
        };
        return field(tr("Passcode, PIN or password"), code)
            .secret(!isCodeShown)
            .help(tr("Never printed. Deleted automatically when the device is handed over."))
            .trailing(iconButton(isCodeShown ? "visibility_off" : "visibility",
                                 isCodeShown ? tr("Hide") : tr("Show"), turn, theme::secondary)
                          .of(tr("Passcode, PIN or password")))
            .onChange([this](const QString& typed) {
                storedCode = typed;
                changeJob(id, [&](Job& own) { own.unlockCode = typed; });
            });
    }
    Element pattern(const Job& job) {
        const bool drawn = !job.unlockPattern.isEmpty();
        return column({wrap({when(drawn, [&] { return patternPicture(job.unlockPattern, 72); }),
                             outlinedButton(
                                 drawn ? tr("Draw again") : tr("Draw pattern"), [this] { start(draw()); },
                                 "pattern")})
                           .gap(16, 8),
                       caption(tr("Never printed. Deleted at hand-over."))})
            .gap(8);
    }
    Task<> draw() {
        const auto drawn = co_await shown(capturePattern());
        const Ref<Job> job = store->job(id);
        if (!drawn || !job || job->unlockKind != UnlockKind::pattern) co_return;
        changeJob(id, [&](Job& own) { own.unlockPattern = *drawn; });
    }
    // The code may be deleted or changed elsewhere.
    void followCode() {
        const Ref<Job> job = store->job(id);
        if (!job || job->unlockCode == storedCode) return;
        storedCode = job->unlockCode;
        if (storedCode.isEmpty() || !code.hasFocus()) code.set(storedCode);
    }

    // --- The terms ---

    // Those of the shop, and what the customer accepted before the shop changed them.
    static QStringList termsOf(const Job& job) {
        QStringList all = store->settings.intakeTerms + job.intakeTerms;
        all.removeDuplicates();
        return all;
    }
    void tick(const QStringList& terms, bool on) {
        changeJob(id, [&](Job& own) {
            for (const QString& term : terms) {
                own.intakeTerms.removeOne(term);
                if (on) own.intakeTerms << term;
            }
        });
    }
    Element terms(const Job& job) {
        const QStringList all = termsOf(job);
        const bool allTicked =
            std::ranges::all_of(all, [&](const QString& term) { return job.intakeTerms.contains(term); });
        const auto turnAll = when(!all.isEmpty(), [&] {
            return flush(textButton(allTicked ? tr("Untick all") : tr("Tick all"),
                                    [this, all, allTicked] { tick(all, !allTicked); }))
                .height(28)
                .room(8);
        });
        Elements rows{row({Line(column({title(tr("Terms the customer accepts"))})).grow(), turnAll})};
        for (const QString& term : all)
            rows.push_back(checkBox(term, job.intakeTerms.contains(term), [this, term](bool on) {
                               tick({term}, on);
                           }).key(term));
        if (all.isEmpty()) rows.push_back(caption(tr("Add check-in terms in Settings.")));
        rows.push_back(
            padded({0, 6, 0, 0},
                   caption(tr("Ticked terms are printed on the repair receipt above the signature."))));
        return padded({0, 10, 0, 0}, column(std::move(rows)).gap(2));
    }

    const QString id;
    FieldText code;
    QString storedCode;
    bool isCodeShown = false;
};

} // namespace

Element unlockPanel(const QString& jobId) { return view<UnlockPanel>(jobId); }
