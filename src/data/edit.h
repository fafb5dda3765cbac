#pragma once

#include "data/store.h"
#include "util/awaitable.h"

// The one way for a screen to change the shop's data:
//
//     edit([&](AppStore& shop) { shop.setStatus(shop.job(jobId), JobStatus::ready); });
//
//     edit([&](AppStore& shop) {
//         Job& job = shop.change(shop.job(jobId));
//         job.promisedAt = day;
//         shop.addNote(shop.job(jobId), tr("Promised for {date}", {{"date", fmtDate(day)}}), true);
//     }, {.needs = Permission::prices});
//
// All of it is done, or none: when it throws, everything is as it was. It doesn't even begin, but throws
// ShopError, while the data is open elsewhere or when the person lacks the right; whatever a screen starts shows
// that as a short message. What the function returns is handed on.
template <class Change> auto edit(Change change, EditOptions options = {}) {
    static_assert(!Awaitable<std::invoke_result_t<Change, AppStore&>>, "nobody waits within an edit");
    AppStore& shop = shopKeeper();
    const AppStore::Edit whole(shop, options);
    return change(shop);
}
