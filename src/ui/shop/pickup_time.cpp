#include "ui/shop/pickup_time.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "ui/kit/pick_time.h"
#include "ui/shop/allowed.h"

Task<> pickPickupTime(QString jobId) {
    const Ref<Job> job = store->job(jobId);
    if (!job || !mayChangeData()) co_return;
    const QTime nextHour(std::min(Time::now().hour() + 1, 23), 0);
    const QTime start = job->pickupAt ? QTime(job->pickupAt->hour(), job->pickupAt->minute()) : nextHour;
    const auto chosen = co_await pickTime({.title = tr("Customer comes at…"), .start = start});
    if (!chosen || !store->job(jobId)) co_return;
    const Time now = Time::now();
    const Time at = Time::local(now.year(), now.month(), now.day(), chosen->hour(), chosen->minute());
    edit([&](AppStore& shop) { shop.setPickup(shop.job(jobId), at); });
}
