#pragma once

#include "data/store.h"
#include "util/awaitable.h"

// The one way for a screen to change the shop's data:
//
//     edit([&](AppStore& shop) { shop.setStatus(shop.job(jobId), JobStatus::ready); });
//     edit([&](AppStore& shop) { shop.change(shop.job(jobId)).problem = typed; });
//     edit([&](AppStore& shop) { shop.settings.taxRate = rate; }, {.needs = Permission::prices});
//
// All of it is done or nothing, and what the function returns is handed on. It throws ShopError, before it
// has begun, while the data is open elsewhere or when the person lacks the right; buttons, fields and flows
// show that as a short message.
template <class Change> auto edit(Change change, EditOptions options = {}) {
    static_assert(!Awaitable<std::invoke_result_t<Change, AppStore&>>, "nobody waits within an edit");
    AppStore& shop = shopKeeper();
    const AppStore::Edit whole(shop, options);
    return change(shop);
}
