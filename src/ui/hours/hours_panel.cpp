#include "ui/hours/hours_panel.h"
#include "data/records.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/hours/time_entry_dialog.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"

constexpr size_t mostShown = 200;

static Records<TimeEntry> entriesBetween(Time from, Time to) {
    const Time now = Time::now();
    const auto isWithin = [&](const TimeEntry& one) {
        return one.start < to && one.end.value_or(now) > from;
    };
    return newestFirst(recordsWhere(store->timeEntries, isWithin), &TimeEntry::start);
}

static Element personRow(const QString& name, Time::Span worked) {
    return row({text(name).cut().grow(), text(fmtHours(worked)).weight(theme::semibold)}).padding(0, 3);
}

static Element entryRow(const Ref<TimeEntry>& entry) {
    QStringList about{fmtTime(entry->start) + "–" + (entry->end ? fmtTime(*entry->end) : tr("now")),
                      fmtHours(entry->duration())};
    if (entry->edited) about << tr("changed by hand");
    if (!entry->note.isEmpty()) about << entry->note;
    const QString who = entry->person + " · " + fmtDate(entry->start), when = about.join(" · ");
    if (!store->isOwner())
        return column({text(who).weight(theme::semibold).cut(), caption(when).cut()}).padding(0, 5);
    return listRow({.title = who, .subtitle = when}).padding(0, 5).reach(10).onTap([id = entry->id] {
        return showTimeEntryDialog(id);
    });
}

Element hoursPanel(Time from, Time to) {
    const auto add = when(store->isOwner(), [] {
        return flush(textButton(
            tr("Add hours"), [] { return showTimeEntryDialog({}); }, "add"));
    });
    Elements all{sectionTitle(tr("Hours worked"), add)};
    const auto totals = store->hoursByPerson(from, to);
    if (totals.isEmpty()) {
        all.push_back(text(tr("Nobody clocked in during this period. Staff clock in and out from the button "
                              "at the bottom of the menu."))
                          .color(theme::secondary));
        return panel(column(std::move(all)), 22);
    }
    std::map<QString, Time::Span> byName(totals.begin(), totals.end());
    for (const auto& [name, worked] : byName) all.push_back(personRow(name, worked));
    const Records<TimeEntry> entries = entriesBetween(from, to);
    const auto end = entries.begin() + ptrdiff_t(std::min(entries.size(), mostShown));
    const auto list = [newest = Records<TimeEntry>(entries.begin(), end)] {
        return column(each(newest, entryRow));
    };
    all.push_back(space(6));
    all.push_back(expandable(trn(double(entries.size()), "1 entry", "{n} entries"), {}, list));
    return panel(column(std::move(all)), 22);
}
