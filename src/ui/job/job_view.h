#pragma once

#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"

#include <cmath>

// Changes a job, unless it was deleted meanwhile; tells whether it was still there.
template <class Change> bool changeJob(const QString& jobId, Change change) {
    return edit([&](AppStore& shop) {
        const Ref<Job> job = shop.job(jobId);
        if (!job) return false;
        Job& own = shop.change(job);
        change(own);
        shop.touch(own);
        return true;
    });
}

// For a field with a number of days: the nearest whole one within these bounds, the least when it is empty.
inline QString wholeDays(const QString& typed, double least, double most) {
    const auto days = typed.isEmpty() ? least : readNum(typed);
    return days ? QString::number(std::clamp(std::round(*days), least, most), 'f', 0) : typed;
}

// A part of the job page. Its fields write into the job while somebody types.
class JobView : public View {
protected:
    explicit JobView(const QString& jobId)
        : id(jobId) {
        follow(*store, [this] {
            if (const Ref<Job> now = job()) form.follow(*now);
            refresh();
        });
    }
    Ref<Job> job() const { return store->job(id); }
    Ref<Device> device() const {
        const Ref<Job> now = job();
        return now ? store->device(now->deviceId) : Ref<Device>();
    }

    const QString id;
    Form<Job> form{job() ? *job() : Job(), [this] { save(); }};

private:
    void save() {
        refresh();
        if (!form.isEdited()) return;
        try {
            changeJob(id, [this](Job& own) { form.saveReadableTo(own); });
        } catch (...) {
            form.undo(); // it isn't stored, so it doesn't stand there
            throw;
        }
    }
};
