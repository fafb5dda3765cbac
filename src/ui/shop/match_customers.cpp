#include "ui/shop/match_customers.h"
#include "data/search_index.h"

Records<Customer> matchCustomers(const QString& typed, int limit) {
    if (typed.trimmed().isEmpty()) return {};
    Records<Customer> found = store->search().customers(typed, SearchIndex::CustomerTexts::contactPerson);
    const auto count = std::min(ptrdiff_t(found.size()), ptrdiff_t(limit));
    std::ranges::partial_sort(found, found.begin() + count, [](const auto& a, const auto& b) {
        return a->name.compare(b->name, Qt::CaseInsensitive) < 0;
    });
    found.resize(size_t(count));
    return found;
}
