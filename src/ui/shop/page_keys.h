#pragma once

#include "l10n/l10n.h"
#include "ui/kit/controls.h"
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

// --- On a page with a list ---

inline Action searchingFor(const QString& typed, const FieldText& search, std::function<void()> changed) {
    return [=] {
        FieldText(search).set(typed);
        changed();
    };
}
// Letters that no field takes look for something there, and Escape shows everything again.
inline Keys searchedByTyping(const FieldText& search, std::vector<Key> keys, Element page,
                             std::function<void()> changed) {
    const auto searching = [search] { return !search.text().isEmpty(); };
    keys.push_back({QKeySequence(Qt::Key_Escape), searchingFor({}, search, changed), searching});
    return Keys(std::move(keys), std::move(page)).onText([search, changed](const QString& typed) {
        searchingFor(typed, search, changed)();
        search.focus();
    });
}
// At the end of the search field: a page stays as it was left, also with a search long forgotten.
inline Element searchEnder(const FieldText& search, std::function<void()> changed) {
    if (search.text().isEmpty()) return {};
    return iconButton("close", tr("Clear"), searchingFor({}, search, changed), theme::secondary)
        .oneStop()
        .focusable(false);
}
