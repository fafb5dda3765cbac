#include "ui/jobs/job_details.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/scroll.h"
#include "ui/shared/looks.h"
#include "ui/shop/change_status.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"
#include "util/money.h"

#include <QRegularExpression>

using namespace std::chrono;

// How late something is: "5 min", "2 h 30 min", "3 days".
static QString lateBy(microseconds time) {
    const auto hours = duration_cast<std::chrono::hours>(time).count();
    const Params params{{"h", QString::number(hours)},
                        {"min", QString::number(duration_cast<minutes>(time).count() % 60)}};
    if (hours >= 48) return trn(double(hours / 24), "1 day", "{n} days");
    return hours ? tr("{h} h {min} min", params) : tr("{min} min", params);
}

namespace {

Element header(const Job& job, Action close) {
    const DeviceLook device = deviceOf(job);
    const QString customer = store->customer(job.customerId) ? customerOf(job) : tr("Unknown customer");
    return row({iconBadge(device.icon, stageColor(job.status)),
                column({text(job.number + "  ·  " + fmtDate(job.createdAt))
                            .font(12)
                            .color(theme::secondary)
                            .cut(),
                        heading(device.title).font(16, theme::semibold, -0.2).lineHeight(1.3).lines(2),
                        caption(customer).cut()})
                    .grow(),
                iconButton("close", tr("Close job details"), std::move(close), theme::at(0.6, theme::white))})
        .across(Across::start)
        .padding({0, 0, -14, 0}); // the cross itself ends where everything else does
}

Element lateBanner(const Job& job) {
    const Time now = Time::now(), promised = *job.promisedAt;
    const QString when = promised.sameDay(now) ? fmtTime(promised) : fmtDateTime(promised);
    const QString message =
        tr("Promised {time}, now {late} late.", {{"time", when}, {"late", lateBy(now - promised)}});
    return box(row({icon("schedule", 18, theme::error), text(message).font(13).grow()}).gap(10))
        .look({.fill = theme::at(0.14, theme::error), .border = theme::at(0.3, theme::error), .radius = 12})
        .padding(12, 10);
}

// The four places that a customer understands.
int stageOf(JobStatus status) {
    if (status == JobStatus::intake) return 0;
    return status <= JobStatus::awaitingApproval ? 1 : status <= JobStatus::testing ? 2 : 3;
}

// Each name stands under the middle of its bar, the outer ones at the edges. Where they don't all fit, the
// one that was reached stands alone.
Element stageNames(int reached, int width) {
    constexpr JobStatus stages[]{JobStatus::intake, JobStatus::diagnosing, JobStatus::repairing,
                                 JobStatus::ready};
    constexpr double size = 11;
    constexpr int least = 6; // between two names
    const auto weight = [=](int place) { return place == reached ? theme::semibold : theme::regular; };
    const auto named = [&](int place) {
        const int own = widthOf(labelOf(stages[place]), size, weight(place));
        return std::pair(std::clamp((2 * place + 1) * width / 8 - own / 2, 0, std::max(0, width - own)), own);
    };
    bool allFit = true;
    for (int place = 1; place < 4; ++place) {
        const auto [before, length] = named(place - 1);
        allFit = allFit && before + length + least <= named(place).first;
    }
    Elements names;
    int end = 0;
    for (int place = 0; place < 4; ++place) {
        if (!allFit && place != reached) continue;
        auto [from, length] = named(place);
        if (place == 0) from = 0;
        if (place == 3) from = std::max(0, width - length);
        names.push_back(space(0).width(from - end));
        names.push_back(text(labelOf(stages[place]))
                            .font(size, weight(place))
                            .color(place == reached ? theme::white : theme::secondary)
                            .says(place == reached ? Says::words : Says::nothing) // the others aren't so
                            .cut()
                            .width(length));
        end = from + length;
    }
    return row(std::move(names)).gap(0);
}

Element stages(const Job& job) {
    const int reached = stageOf(job.status);
    Elements bars;
    for (int place = 0; place < 4; ++place) {
        const QRgb color = place <= reached ? stageColor(job.status) : theme::line;
        bars.push_back(box({}).look({.fill = color, .radius = 2}).height(4).grow());
    }
    const auto names = [reached](int width) { return stageNames(reached, width); };
    return column({row(std::move(bars)).gap(4), byWidth(names)}).gap(6);
}

Element fact(const QString& label, const QString& value, QRgb color = theme::white) {
    return column({text(label).font(12).color(theme::secondary).cut(),
                   text(value.isEmpty() ? QStringLiteral("–") : value).font(13).color(color).lines(2)})
        .gap(1)
        .grow();
}

Element facts(const Job& job) {
    const Ref<Device> device = store->device(job.deviceId);
    const QString promised = job.promisedAt ? fmtDateTime(*job.promisedAt) : QString();
    return column(
               {row({fact(tr("Technician"), job.technician),
                     fact(tr("Promised"), promised, job.isLate() ? theme::error : theme::white)})
                    .across(Across::start),
                row({fact(tr("Serial / IMEI"), device ? device->serial : QString()),
                     fact(tr("Passcode"), job.hasUnlockSecret() ? tr("Passcode given") : tr("No passcode"))})
                    .across(Across::start)})
        .gap(12);
}

Element partHeading(const QString& words) { return heading(words).font(12).color(theme::secondary); }

Element bill(const Job& job) {
    Elements all{partHeading(tr("Bill"))};
    for (const LineItem& line : job.lineItems) all.push_back(text(line.description).font(13).cut());
    const double paid = job.netPaid();
    all.push_back(padded({0, 4, 0, 4}, hairline()));
    all.push_back(row({text(tr("Total")).font(13, theme::bold).grow(),
                       text(fmtMoney(job.totals(store->settings).gross)).font(13, theme::bold)}));
    all.push_back(caption(paid > moneyTolerance ? tr("{amount} paid", {{"amount", fmtMoney(paid)}})
                                                : tr("Nothing paid yet")));
    return column(std::move(all)).gap(3);
}

Element latest(const Job& job) {
    // Not as a part of another number: 2026-0001 of INV-2026-0001.
    const QRegularExpression number("(?<![\\w-])" + QRegularExpression::escape(job.number) + "(?!\\d)",
                                    QRegularExpression::UseUnicodePropertiesOption);
    Elements all;
    for (auto entry = store->activity.rbegin(); entry != store->activity.rend() && all.size() < 2; ++entry)
        if ((*entry)->text.contains(job.number) && (*entry)->text.contains(number)) // the quick look first
            all.push_back(text(fmtTime((*entry)->at) + ", " + (*entry)->user + ": " + (*entry)->text)
                              .font(13)
                              .lines(2));
    if (all.empty()) return {};
    all.insert(all.begin(), partHeading(tr("Latest")));
    return column(std::move(all)).gap(3);
}

Element actions(const Job& job) {
    const QString id = job.id;
    const bool isInRepair = job.status == JobStatus::repairing || job.status == JobStatus::testing;
    const MessageKind kind =
        job.status == JobStatus::awaitingApproval ? MessageKind::quote : MessageKind::custom;
    const auto ready = when(isInRepair, [&] {
        return filledButton(tr("Mark ready"), [id] { return changeStatus(id, JobStatus::ready); });
    });
    const auto message = outlinedButton(tr("Message"), [id, kind] { return writeMessage(id, kind); }).grow();
    return column({ready, row({message, outlinedButton(tr("Open job"), [id] { openJob(id); }).grow()})});
}

} // namespace

Element jobDetails(const Job& job, Action close) {
    return scroll(column({header(job, std::move(close)), when(job.isLate(), [&] { return lateBanner(job); }),
                          stages(job), facts(job), bill(job), latest(job), fill(), actions(job)})
                      .gap(18)
                      .padding(20))
        .name("job-details");
}
