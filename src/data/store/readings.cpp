#include "data/store.h"
#include "models/fields.h"

// Measurements on a job's circuit boards.

// Readings of older files may have no id: those are known by what they say.
static qsizetype placeOfReading(const Job& job, const BoardReading& reading) {
    const auto found = std::ranges::find_if(job.readings, [&](const BoardReading& own) {
        return own.id == reading.id && (!own.id.isEmpty() || sameRecord(own, reading));
    });
    return found == job.readings.end() ? -1 : found - job.readings.begin();
}

void AppStore::addReading(Ref<Job> job, const BoardReading& reading) {
    const Edit edit(*this);
    Job& own = change(job);
    BoardReading& added = own.readings.emplaceBack(reading);
    if (added.by.isEmpty()) added.by = actor();
    log(tr("{job}: {kind} {value} on {where}", {{"job", own.number},
                                                {"kind", labelOf(added.kind)},
                                                {"value", added.display()},
                                                {"where", added.where()}}));
}

void AppStore::removeReading(Ref<Job> job, const BoardReading& reading) {
    const Edit edit(*this);
    Job& own = change(job);
    if (const qsizetype place = placeOfReading(own, reading); place >= 0) own.readings.removeAt(place);
}

void AppStore::markGood(Ref<Job> job, const BoardReading& reading, bool good) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    const qsizetype place = placeOfReading(*job, reading);
    if (place < 0 || job->readings.at(place).goodBoard == good) return;
    Job& own = change(job);
    own.readings[place].goodBoard = good;
}
