#include "ui/shop/focused_job.h"

FocusedJob& focusedJob() {
    static FocusedJob focused;
    return focused;
}

void FocusedJob::set(const QString& jobId) {
    if (std::exchange(id, jobId) != jobId) changed.notify();
}

void FocusedJob::letGo(const QString& jobId) {
    if (id == jobId) set({});
}
