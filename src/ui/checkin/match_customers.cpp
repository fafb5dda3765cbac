#include "ui/checkin/match_customers.h"
#include "models/format.h"

#include <algorithm>

Records<Customer> matchCustomers(const QString& typed, int limit) {
    const QString wanted = typed.trimmed().toLower();
    if (wanted.isEmpty()) return {};
    const auto holds = [&](const QString& text) { return text.contains(wanted, Qt::CaseInsensitive); };

    struct Match {
        QString name;
        size_t place; // among equal names, those stored first
    };
    std::vector<Match> matches;
    for (size_t i = 0; i < store->customers.size(); ++i) {
        const Customer& customer = *store->customers[i];
        if (holds(customer.name) || holds(customer.email) || holds(customer.contactPerson) ||
            phoneMatches(customer.phone, wanted))
            matches.push_back({customer.name.toLower(), i});
    }
    const size_t count = std::min(matches.size(), size_t(limit));
    std::partial_sort(
        matches.begin(), matches.begin() + std::ptrdiff_t(count), matches.end(),
        [](const Match& a, const Match& b) { return std::tie(a.name, a.place) < std::tie(b.name, b.place); });
    Records<Customer> found;
    for (size_t i = 0; i < count; ++i) found.push_back(store->customers[matches[i].place]);
    return found;
}
