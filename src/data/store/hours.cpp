#include "data/store.h"
#include "models/format.h"

// The time clock.

Ref<TimeEntry> AppStore::openTimeEntry(const QString& person) const {
    const auto running = std::ranges::find_if(
        timeEntries, [&](const Ref<TimeEntry>& entry) { return entry->person == person && !entry->end; });
    return running == timeEntries.end() ? Ref<TimeEntry>() : *running;
}

Ref<TimeEntry> AppStore::clockIn(const QString& person) {
    if (const Ref<TimeEntry> running = openTimeEntry(person)) return running;
    const auto entry = std::make_shared<TimeEntry>(TimeEntry{.person = person});
    timeEntries.push_back(entry);
    log(tr("{person} clocked in", {{"person", person}}));
    changed();
    return entry;
}

Ref<TimeEntry> AppStore::clockOut(const QString& person) {
    const Ref<TimeEntry> entry = openTimeEntry(person);
    if (!entry) return {};
    entry->end = Time::now();
    log(tr("{person} clocked out ({hours})", {{"person", person}, {"hours", fmtHours(entry->duration())}}));
    changed();
    return entry;
}

void AppStore::saveTimeEntry(Ref<TimeEntry> entry, std::optional<Time> end, const QString& note, Time start) {
    entry->start = start;
    entry->end = end;
    entry->note = note;
    entry->edited = true;
    put(timeEntries, entry);
    log(tr("Hours for {person} changed", {{"person", entry->person}}));
    changed();
}

void AppStore::deleteTimeEntry(Ref<TimeEntry> entry) {
    if (!erase(timeEntries, entry)) return;
    log(tr("Hours for {person} deleted", {{"person", entry->person}}));
    changed();
}

OrderedMap<Time::Span> AppStore::hoursByPerson(Time from, Time to) const {
    const Time now = Time::now();
    OrderedMap<Time::Span> hours;
    for (const Ref<TimeEntry>& entry : timeEntries) {
        const Time::Span worked = std::min(entry->end.value_or(now), to) - std::max(entry->start, from);
        if (worked > Time::Span::zero()) hours[entry->person] += worked;
    }
    return hours;
}
