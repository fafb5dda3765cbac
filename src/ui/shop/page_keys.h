#pragma once

#include "ui/kit/keys.h"
#include "ui/shop/open.h"

// The phone rings while a job or a customer is open: searching and checking in work there as on every page of
// the main frame.
inline Element withPageKeys(Element page) {
    const Action search = action([] { return searchEverywhere(); });
    return withKeys({{QKeySequence(Qt::CTRL | Qt::Key_K), search},
                     {QKeySequence(Qt::META | Qt::Key_K), search},
                     {QKeySequence(Qt::CTRL | Qt::Key_N), action([] { return startNewJob({}); })}},
                    std::move(page));
}
