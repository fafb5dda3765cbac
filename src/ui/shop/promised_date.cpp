#include "ui/shop/promised_date.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/pick_time.h"
#include "ui/shop/allowed.h"

Task<> pickPromisedDate(QString jobId) {
    const Ref<Job> job = store->job(jobId);
    if (!job || !mayChangeData()) co_return;
    const int year = Time::now().year();
    const auto day =
        co_await pickDate({.title = tr("Promised to the customer"),
                           .start = job->promisedAt ? job->promisedAt->date() : Time::now().date(),
                           .first = QDate(year - 1, 1, 1),
                           .last = QDate(year + 2, 1, 1)});
    const Ref<Job> now = store->job(jobId);
    if (!day || !now) co_return;
    const Time promised = Time::local(day->year(), day->month(), day->day(), 17);
    edit([&](AppStore& shop) {
        shop.change(now).promisedAt = promised;
        shop.addNote(now, tr("Promised for {date}", {{"date", fmtDate(promised)}}), true);
    });
}
