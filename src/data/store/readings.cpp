#include "data/store.h"

// Measurements on a job's circuit boards.

// Readings of older files may have no id: those are known by what they say.
static qsizetype placeOfReading(const Job& job, const BoardReading& reading) {
    const auto found = std::ranges::find_if(job.readings, [&](const BoardReading& own) {
        return own.id == reading.id && (!own.id.isEmpty() || sameRecord(own, reading));
    });
    return found == job.readings.end() ? -1 : found - job.readings.begin();
}

void AppStore::addReading(Ref<Job> job, const BoardReading& reading) {
    job = live(job);
    BoardReading& added = job->readings.emplaceBack(reading);
    if (added.by.isEmpty()) added.by = actor();
    log(tr("{job}: {kind} {value} on {where}", {{"job", job->number},
                                                {"kind", labelOf(added.kind)},
                                                {"value", added.display()},
                                                {"where", added.where()}}));
    changed();
}

void AppStore::removeReading(Ref<Job> job, const BoardReading& reading) {
    job = live(job);
    if (const qsizetype place = placeOfReading(*job, reading); place >= 0) job->readings.removeAt(place);
    changed();
}

void AppStore::markGood(Ref<Job> job, const BoardReading& reading, bool good) {
    job = live(job);
    const qsizetype place = placeOfReading(*job, reading);
    if (place < 0 || job->readings.at(place).goodBoard == good) return;
    job->readings[place].goodBoard = good;
    changed();
}
