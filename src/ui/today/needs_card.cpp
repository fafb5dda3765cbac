#include "data/store.h"
#include "ui/kit/labels.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/today/cards.h"

namespace {

QRgb colorOf(NeedKind kind) {
    switch (kind) {
    case NeedKind::late: return theme::rose;
    case NeedKind::readyLong:
    case NeedKind::quoteExpired: return theme::amber;
    case NeedKind::unpaid: return theme::notice;
    }
    return theme::amber;
}

MessageKind messageFor(NeedAction action) {
    switch (action) {
    case NeedAction::delayMessage: return MessageKind::delay;
    case NeedAction::remind: return MessageKind::collect;
    case NeedAction::sendQuote: return MessageKind::quote;
    case NeedAction::paymentReminder: return MessageKind::reminder;
    case NeedAction::call: break;
    }
    return MessageKind::custom;
}

Element button(const Job& job, NeedAction action) {
    if (action == NeedAction::call) return callButton(job);
    return smallButton(labelOf(action),
                       [id = job.id, kind = messageFor(action)] { return writeMessage(id, kind); });
}

Element needRow(const Need& need) {
    const QRgb color = colorOf(need.kind);
    const auto why = text(labelOf(need.kind) + " · " + need.detail).font(12.5, theme::semibold).color(color);
    const auto buttons = each(need.actions, [&](NeedAction action) { return button(*need.job, action); });
    return rowOf(wordsAndButtons(colorStrip(color),
                                 {Text(why).cut(), nameLine(need.customer), aboutLine(need.device)}, buttons),
                 [id = need.job->id] { openJob(id); })
        .key(need.job->id);
}

Element backupRow(BackupProblem problem) {
    const bool failed = problem == BackupProblem::failed, maySet = store->can(Permission::prices);
    const QRgb color = failed ? theme::rose : theme::amber;
    const QString title =
        failed ? tr("The automatic backup failed") : tr("The second copy of the backup was not made");
    const QString about = !maySet  ? tr("Tell the owner. Only the owner can open the backup settings.")
                          : failed ? tr("No new backup was saved. Open the backup settings to see why.")
                                   : tr("The backup itself was made. Check the folder for the second copy.");
    const Elements words{text(title).weight(theme::semibold).color(color).lines(2),
                         text(about).font(12.5).color(theme::secondary).lines(3)};
    const auto open = [] { openSettings(SettingsTopic::backup); };
    if (!maySet)
        return padded({0, 8, 0, 8}, wordsAndButtons(colorStrip(color), words, {}))
            .name("today-backup-problem");
    return rowOf(wordsAndButtons(colorStrip(color), words, {smallButton(tr("Backup settings"), open)}), open)
        .name("today-backup-problem");
}

} // namespace

Element needsCard(const TodayModel& today) {
    if (today.needs.isEmpty() && !today.backupProblem)
        return panel(row({icon("check_circle", 20, theme::mint), text(tr("Nothing urgent.")).grow()}).gap(10))
            .padding(18, 14);
    Elements rows;
    if (today.backupProblem) rows.push_back(backupRow(*today.backupProblem));
    for (const Need& need : today.needs) rows.push_back(needRow(need));
    const Element more = when(today.moreNeeds > 0, [&] {
        return linkAtEnd(tr("+{n} more", {{"n", today.moreNeeds}}), [] { openJobs(JobFilter::attention); });
    });
    return listCard(tr("Needs you now"), more, std::move(rows));
}
