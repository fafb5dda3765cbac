#include "data/demo_data.h"
#include "data/edit.h"
#include "data/getting_started.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/today/cards.h"

namespace {

// The newest one that isn't a sample has something to print.
void openJobToPrint() {
    Ref<Job> newest;
    for (const Ref<Job>& job : store->jobs)
        if (!store->settings.demoIds.contains(job->id) && (!newest || job->createdAt > newest->createdAt))
            newest = job;
    newest ? openJob(newest->id) : openPage(jobsPage);
}

Task<> begin(StartStep step) {
    switch (step) {
    case StartStep::shop: openSettings(SettingsTopic::shop); break;
    case StartStep::device: co_await startNewJob({}); break;
    case StartStep::printed: openJobToPrint(); break;
    case StartStep::backup: co_await backupNow(); break;
    case StartStep::customers: co_await importCustomers(); break;
    }
}

Element stepRow(const StartProgress& at) {
    const QRgb ink = at.done ? theme::secondary : theme::white;
    const Element words = column({text(labelOf(at.step)).weight(theme::semibold).color(ink).struck(at.done),
                                  text(hintOf(at.step)).font(12.5).color(theme::secondary)});
    const Element mark = at.done ? icon("check_circle", 22, theme::mint)
                                 : icon("radio_button_unchecked", 22, theme::secondary);
    const QString name = "start-" + QString::fromLatin1(nameOf(at.step).data());
    if (at.done) return row({mark, filling(words)}).padding(0, 8).name(name);
    return rowOf(row({mark, filling(words), icon("chevron_right", 20, theme::secondary)}),
                 [step = at.step] { return begin(step); })
        .name(name);
}

void hide() {
    edit([](AppStore& shop) { shop.settings.gettingStartedDismissed = true; });
    snack(tr("You can show it again under Settings › Your shop."));
}

void lookAround() {
    edit([](AppStore& shop) { loadDemoData(shop); });
    snack(tr("Sample data added"));
}

} // namespace

Element gettingStartedCard() {
    if (!gettingStartedVisible(*store)) return {};
    const auto steps = gettingStarted(*store);
    const auto done = std::ranges::count_if(steps, &StartProgress::done);
    Elements rows = each(steps, stepRow);
    if (store->customers.empty())
        rows.push_back(
            row({flush(textButton(tr("Or look around with sample data first"), lookAround, "science"))}));
    const QString progress =
        tr("{done} of {total} done", {{"done", int(done)}, {"total", int(steps.size())}});
    return listCard(tr("Get ready"),
                    row({caption(progress), iconButton("close", tr("Hide"), hide, theme::secondary)
                                                .size(24, 24)
                                                .room(10)
                                                .of(tr("Get ready"))}),
                    std::move(rows));
}
