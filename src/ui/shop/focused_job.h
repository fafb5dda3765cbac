#pragma once

#include "data/store.h"

// The job that the menus' commands act on: the one selected in a list, or whose page is open.
class FocusedJob {
public:
    Ref<Job> job() const { return store->job(id); } // none when there is none, or no longer
    void set(const QString& jobId);
    void letGo(const QString& jobId); // unless it is another one by now
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changed.listen(std::move(action));
    }

private:
    QString id;
    Notifier changed;
};
FocusedJob& focusedJob();
