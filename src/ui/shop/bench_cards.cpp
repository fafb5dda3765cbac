#include "ui/shop/bench_cards.h"
#include "data/board.h"
#include "data/edit.h"
#include "data/job_names.h"
#include "data/known_good.h"
#include "models/format.h"
#include "ui/kit/labels.h"
#include "ui/shop/card.h"
#include "ui/shop/change_status.h"
#include "ui/shop/open.h"

namespace {

constexpr qsizetype mostRows = 6;

Element stepLine(int stage) {
    const QRgb lit = stage == 4 ? theme::mint : theme::indigo;
    Elements steps;
    for (int step = 1; step <= 4; ++step)
        steps.push_back(
            box({}).look({.fill = step <= stage ? lit : 0x1AFFFFFF, .radius = 2}).height(4).grow());
    return row(std::move(steps)).gap(4);
}

// --- One job ---

Task<> act(QString id, BenchAction action) {
    switch (action) {
    case BenchAction::take:
        edit([&](AppStore& shop) {
            if (const Ref<Job> job = shop.job(id)) shop.takeJob(job);
        });
        break;
    case BenchAction::sendQuote: openJob(id, JobTab::money); break;
    case BenchAction::markReady: co_await changeStatus(id, JobStatus::ready); break;
    case BenchAction::open: openJob(id); break;
    }
}

Press actionButton(const BenchJob& bench) {
    return smallButton(labelOf(bench.action),
                       [id = bench.job->id, action = bench.action] { return act(id, action); })
        .key(labelOf(bench.action)); // a double click must not do what comes next, too
}

Element benchRow(const BenchJob& bench, const Press& button, bool withPerson = false) {
    const Element person = when(withPerson, [&] { return personDisc(bench.job->technician); });
    const Element words =
        column({nameLine(bench.device), when(!bench.repair.isEmpty(), aboutLine(bench.repair)), space(6),
                stepLine(bench.stage)});
    return rowOf(wordsAndButtons(person, {words}, {button}), [id = bench.job->id] { openJob(id); })
        .key(bench.job->id);
}

Element count(const QList<BenchJob>& jobs, QRgb color) {
    return when(!jobs.isEmpty(), [&] { return pill(QString::number(jobs.size()), color); });
}

Element rowsFor(const QList<BenchJob>& jobs, std::function<Press(const BenchJob&)> button) {
    return rowsOf(each(jobs.first(std::min(mostRows, jobs.size())),
                       [&](const BenchJob& bench) { return benchRow(bench, button(bench)); }));
}

// --- On the benches ---

Element counts(const QList<Stage>& stages) {
    const auto sum = [&](std::initializer_list<JobStatus> which) {
        int all = 0;
        for (const Stage& stage : stages)
            if (std::ranges::find(which, stage.status) != which.end()) all += stage.count;
        return all;
    };
    const auto tile = [](int number, const QString& label) {
        return panel(column({text(QString::number(number)).font(18, theme::semibold).lineHeight(1.33),
                             fitting(label, 11.5, theme::regular, theme::secondary)}))
            .padding(10, 8)
            .grow();
    };
    const Element checkedIn = tile(sum({JobStatus::intake}), tr("Checked in")),
                  diagnosis =
                      tile(sum({JobStatus::diagnosing, JobStatus::awaitingApproval}), tr("Diagnosis")),
                  inRepair = tile(sum({JobStatus::repairing}), tr("In repair")),
                  ready = tile(sum({JobStatus::ready}), tr("Ready"));
    return byWidth([=](int room) -> Element {
        if (room >= theme::scaled(300)) return row({checkedIn, diagnosis, inRepair, ready}).gap(8);
        return column({row({checkedIn, diagnosis}).gap(8), row({inRepair, ready}).gap(8)}).gap(8);
    });
}

// --- My bench ---

Element readingRow(const BoardReading& reading, const QList<BoardReading>& goodOnes) {
    const auto value = readingNumber(reading.value, reading.kind);
    const auto good = knownGood(goodOnes, reading.net, reading.kind);
    const auto match =
        value && good ? compareReading(reading.kind, *value, good->median) : ReadingMatch::unknown;
    const Element mark = match == ReadingMatch::ok    ? icon("check_circle", 18, theme::mint)
                         : match == ReadingMatch::off ? icon("warning", 18, theme::amber)
                                                      : icon("remove_circle_outline", 18, theme::secondary);
    QStringList words{reading.net.isEmpty() ? reading.part : reading.net, reading.display()};
    words.removeAll({});
    const auto goodValue = [&] {
        const int decimals = std::abs(good->median) < 10 ? 2 : 0;
        return aboutLine(tr("good {value}", {{"value", fmtNumber(good->median, decimals)}}));
    };
    return row({mark, text(words.join(" · ")).font(13).cut().grow(), when(good, goodValue)})
        .gap(8)
        .padding(0, 3);
}

Element latestReadings(const Job& job) {
    if (job.readings.isEmpty()) return quietLine(tr("No readings yet."));
    QList<BoardReading> latest = job.readings;
    std::ranges::stable_sort(latest, std::greater(), &BoardReading::at);
    const Ref<Device> device = store->device(job.deviceId);
    const QList<BoardReading> good = device ? goodReadings(*store, *device) : QList<BoardReading>();
    return column(each(latest.first(std::min<qsizetype>(3, latest.size())),
                       [&](const BoardReading& reading) { return readingRow(reading, good); }));
}

// Its board where there is a file of it, else what was measured.
Task<> openBoardAndBench(QString jobId) {
    const Ref<Job> job = store->job(jobId);
    if (!job) co_return;
    if (const Ref<Device> device = store->device(job->deviceId))
        for (const Ref<ManualEntry>& manual : store->manualsFor(*device))
            if (manual->file && isBoardFileName(*manual->file))
                co_return co_await openManual(manual->id, {.deviceId = device->id, .jobId = jobId});
    co_await openBench(jobId);
}

Element workButtons(const Job& job) {
    return wrap(
        {smallButton(tr("Open the board and bench"), [id = job.id] { return openBoardAndBench(id); }),
         smallButton(tr("Add part or labour"), [id = job.id] { openJob(id, JobTab::money); }),
         smallButton(tr("Mark ready"), [id = job.id] { return changeStatus(id, JobStatus::ready); })});
}

} // namespace

Element benchesCard(const TodayModel& today) {
    Elements all{counts(today.stages), space(6)};
    for (const BenchJob& bench : today.benches) all.push_back(benchRow(bench, actionButton(bench), true));
    if (today.benches.isEmpty()) all.push_back(quietLine(tr("Nobody is working on a job right now.")));
    return card(tr("On the benches"), {}, std::move(all));
}

Element myBenchCard(const TodayModel& today) {
    if (!today.myBench)
        return card(tr("My bench"), {},
                    {quietLine(tr("Nothing on your bench. Take a job from the list below."))});
    const BenchJob& bench = *today.myBench;
    const Job& job = *bench.job;
    const QString problem = job.problem.trimmed();
    return card(tr("My bench"), pill(labelOf(job.status), theme::paleLavender),
                {text(bench.device).font(22, theme::semibold, -0.3).lineHeight(1.3),
                 caption(tr("Job {job}", {{"job", job.number}}) + " · " + customerName(*store, job)),
                 when(!problem.isEmpty(),
                      [&] {
                          return padded({0, 10, 0, 0}, text(problem).lines(3));
                      }),
                 space(12), stepLine(bench.stage), space(14), aboutLine(tr("Latest readings")), space(4),
                 latestReadings(job), space(14), workButtons(job)});
}

Element myQueueCard(const TodayModel& today) {
    QList<BenchJob> rest = today.myQueue;
    if (today.myBench)
        rest.removeIf([&](const BenchJob& bench) { return bench.job->id == today.myBench->job->id; });
    const auto button = [](const BenchJob& bench) {
        const QString& id = bench.job->id;
        if (stepOf(bench.job->status) < stepOf(JobStatus::repairing))
            return smallButton(tr("Start"), [id] { return changeStatus(id, JobStatus::repairing); });
        return smallButton(tr("Open"), [id] { openJob(id); });
    };
    if (rest.isEmpty()) return card(tr("My queue"), {}, {quietLine(tr("Nothing else waiting for you."))});
    Elements all{rowsFor(rest, button)};
    if (rest.first().job->promisedAt) // those without a promise come last
        all.push_back(
            padded({0, 4, 0, 0},
                   aboutLine(tr("Next promise {date}", {{"date", fmtDate(*rest.first().job->promisedAt)}}))));
    return card(tr("My queue"), count(rest, theme::lavender), std::move(all));
}

Element unassignedCard(const TodayModel& today) {
    const auto& jobs = today.unassigned;
    const Element rows =
        jobs.isEmpty() ? Element(quietLine(tr("Every job has someone on it."))) : rowsFor(jobs, actionButton);
    return card(tr("Nobody on it yet"), count(jobs, theme::amber), {rows});
}
