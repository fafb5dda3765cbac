#pragma once

#include "ui/kit/field.h"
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

// On a page with a list: letters that no field takes look for something there.
inline Keys searchedByTyping(const FieldText& search, std::vector<Key> keys, Element page,
                             std::function<void()> changed) {
    return Keys(std::move(keys), std::move(page)).onText([search, changed](const QString& typed) {
        FieldText(search).set(typed);
        search.focus();
        changed();
    });
}
