#include "ui/job/repair_form_panel.h"
#include "models/format.h"
#include "reports/repair_form.h"
#include "ui/documents/document_card.h"
#include "ui/job/binding_quote.h"
#include "ui/job/job_view.h"
#include "ui/job/money_panels.h"
#include "ui/kit/controls.h"
#include "ui/kit/page_parts.h"
#include "ui/shop/tiles.h"

namespace {

class RepairFormPanel : public JobView {
public:
    explicit RepairFormPanel(const QString& jobId)
        : JobView(jobId) {}

private:
    Element build() override {
        const Ref<Job> job = this->job();
        if (!job) return {};
        const auto given = when(job->formIssuedAt, [&] {
            return greyPill(tr("Given {date}", {{"date", fmtDate(*job->formIssuedAt)}}));
        });
        return column({wrap({heading(tr("Repair information form (EU)")).weight(theme::semibold), given})
                           .gap(10, 4),
                       caption(tr("Issue the EU Repair Information Form: a binding 30-day quote. It is your "
                                  "choice to offer it. Once given it is free for the customer and its "
                                  "conditions hold for 30 calendar days.")),
                       validity(*job), times(), when(job->lineItems.isEmpty(), [&] { return price(); }),
                       replacement(), texts(),
                       row({outlinedButton(job->formIssuedAt ? tr("Given again today")
                                                             : tr("Mark as given today"),
                                           [id = id] { return markFormGiven(id); })}),
                       documentCard(id, JobDoc::repairForm)})
            .gap(14);
    }

    Element validity(const Job& job) const {
        const RepairFormData data = repairFormData(job, store->settings, customerOf(job), device().get());
        const Params dates{{"from", fmtDate(data.issued)},
                           {"until", fmtDate(data.validUntil)},
                           {"date", fmtDate(data.validUntil)}};
        Elements all{text(job.formIssuedAt ? tr("Issued {from}, valid until {date}.", dates)
                                           : tr("Issued today, it is valid until {date}.", dates))};
        if (const QStringList missing = data.missing(); !missing.isEmpty())
            all.push_back(text(tr("Fill in before issuing: {fields}", {{"fields", missing.join(", ")}}))
                              .weight(theme::semibold)
                              .color(theme::warning));
        return column(std::move(all)).gap(6);
    }

    Element times() {
        const auto atLeast30 = [](const QString& typed) { return wholeDays(typed, 30, 3650); };
        return pairOf(
            form.input(tr("Days to complete"), &Job::formDays),
            form.input(tr("Valid for (days)"), &Job::formValidityDays, atLeast30).help(tr("Minimum 30")),
            {.from = 360, .below = 14});
    }

    Params money() const {
        return {{"tax", store->settings.taxLabel()}, {"currency", store->settings.currency}};
    }
    Element price() {
        return column({form.input(tr("How the price is calculated"), &Job::formPriceMethod)
                           .help(tr("Only needed while there are no parts or labour lines, e.g. \"labour per "
                                    "hour plus parts\"")),
                       form.input(tr("Maximum price incl. {tax} ({currency})", money()), &Job::formMaxPrice)})
            .gap(14);
    }
    Element replacement() {
        Elements all{form.turn(tr("Temporary replacement device offered"), {}, &Job::formReplacement)};
        if (form->formReplacement)
            all.push_back(
                form.input(tr("Cost of replacement incl. {tax} ({currency}, empty = free)", money()),
                           &Job::formReplacementCost,
                           [](const QString& typed) { return typed.isEmpty() ? "0" : typed; }));
        return column(std::move(all)).gap(14);
    }
    Element texts() {
        return column({form.input(tr("Extra services and their cost (removal, installation, transport…)"),
                                  &Job::formAncillary)
                           .lines(2, 6)
                           .help(tr("Leave empty for none")),
                       form.input(tr("Additional information (optional)"), &Job::formAdditional)
                           .lines(2, 6)
                           .help(tr("Anything else the customer should know before accepting"))})
            .gap(14);
    }
};

} // namespace

Element repairFormPanel(const QString& jobId) { return view<RepairFormPanel>(jobId).key(jobId); }
