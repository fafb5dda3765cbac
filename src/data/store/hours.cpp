#include "data/store.h"
#include "models/format.h"

// The time clock.

Ref<TimeEntry> AppStore::openTimeEntry(const QString& person) const {
    const auto running = std::ranges::find_if(
        timeEntries, [&](const Ref<TimeEntry>& entry) { return entry->person == person && !entry->end; });
    return running == timeEntries.end() ? Ref<TimeEntry>() : *running;
}

Ref<TimeEntry> AppStore::clockIn(const QString& person) {
    const Edit edit(*this);
    if (const Ref<TimeEntry> running = openTimeEntry(person)) return running;
    const Ref<TimeEntry> entry = add(TimeEntry{.person = person});
    log(tr("{person} clocked in", {{"person", person}}));
    return entry;
}

Ref<TimeEntry> AppStore::clockOut(const QString& person) {
    const Edit edit(*this);
    const Ref<TimeEntry> entry = openTimeEntry(person);
    if (!entry) return {};
    change(entry).end = Time::now();
    const Ref<TimeEntry> ended = stored(entry);
    log(tr("{person} clocked out ({hours})", {{"person", person}, {"hours", fmtHours(ended->duration())}}));
    return ended;
}

void AppStore::saveTimeEntry(Ref<TimeEntry> entry, std::optional<Time> end, const QString& note, Time start) {
    const Edit edit(*this);
    TimeEntry edited = *storedOrGiven(entry);
    edited.start = start;
    edited.end = end;
    edited.note = note;
    edited.edited = true;
    log(tr("Hours for {person} changed", {{"person", edited.person}}));
    put(std::move(edited));
}

void AppStore::deleteTimeEntry(Ref<TimeEntry> entry) {
    const Edit edit(*this);
    if (!erase(entry)) return;
    log(tr("Hours for {person} deleted", {{"person", entry->person}}));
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
