/*
 * Shows the page of one job: its problem and readings together, and the manuals of its device
 * beside or below them. showBench puts the page up as a layer and waits until it is left, so its
 * caller goes on only after the page has closed.
 */
#include "ui/bench/bench_page.h"
#include "data/store.h"
#include "l10n/l10n.h"
#include "ui/bench/readings.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/shop/manuals_panel.h"
#include "ui/shop/tiles.h"

namespace {

class BenchPage : public View {
public:
    BenchPage(LeaveWith<bool> leave, QString jobId)
        : leave(std::move(leave))
        , id(std::move(jobId)) {
        follow(*store);
    }

private:
    Element build() override {
        // The page holds just the id and looks the job up at each build. A job deleted while its
        // page is open leaves a short page that can still be closed.
        const Ref<Job> job = store->job(id);
        if (!job)
            return fullPage({.title = tr("Bench"),
                             .close = [this] { leave(); },
                             .body = centered(text(tr("This job was deleted.")))});
        const Element work = column({problemCard(*job), readingsCard(id)}).gap(12);
        const Element manuals = manualsPanel({.deviceId = job->deviceId, .jobId = id});
        // The columns share the width 6 to 5; in a narrow window the manuals follow below.
        const auto body = isWide()
                              ? row({column({work}).grow(6), column({manuals}).grow(5)}).across(Across::start)
                              : column({work, manuals}).gap(12);
        return fullPage(
            {.title = tr("Bench") + " · " + job->number,
             .close = [this] { leave(); },
             .body = scroll(padded({pagePadding(), pagePadding(), pagePadding(), pagePadding()}, body)),
             .subtitle = deviceOf(*job).title});
    }
    static Element problemCard(const Job& job) {
        // A problem of nothing but spaces counts as none and leaves no card.
        if (job.problem.trimmed().isEmpty()) return {};
        return panel(column({title(tr("Problem")), text(job.problem)}).gap(6)).padding(22, 18);
    }
    const LeaveWith<bool> leave;
    const QString id;
};

} // namespace

Task<> showBench(QString jobId) {
    co_await ask<bool>([jobId](const LeaveWith<bool>& leave) { return view<BenchPage>(leave, jobId); },
                       {.kind = LayerKind::page});
}
