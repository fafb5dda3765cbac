#include "data/store.h"

// Measurements on a job's circuit boards.

static BoardReading* readingOf(Job& job, const QString& id) {
    const auto found = std::ranges::find(job.readings, id, &BoardReading::id);
    return found == job.readings.end() ? nullptr : &*found;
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
    live(job)->readings.removeIf([id = reading.id](const BoardReading& own) { return own.id == id; });
    changed();
}

void AppStore::markGood(Ref<Job> job, const BoardReading& reading, bool good) {
    BoardReading* own = readingOf(*live(job), reading.id);
    if (!own || own->goodBoard == good) return;
    own->goodBoard = good;
    changed();
}
