#include "ui/shop/customer_field.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/suggesting.h"
#include "ui/shared/looks.h"
#include "ui/shop/match_customers.h"
#include "ui/shop/open.h"

QString customerName(const QString& id) {
    const Ref<Customer> customer = store->customer(id);
    return customer ? customer->name : QString();
}

static Records<Customer> firstCustomers(const QString& typed) {
    Records<Customer> found = typed.trimmed().isEmpty() ? store->customersSorted() : matchCustomers(typed, 8);
    if (found.size() > 8) found.resize(8);
    return found;
}

Element CustomerField::build() {
    const auto typedAnew = [this](const QString& text) {
        if (!parts.chosen.isEmpty() && text != customerName(parts.chosen)) parts.choose({});
    };
    const auto search = field(tr("Customer"), parts.typed)
                            .hint(tr("Name, phone or email"))
                            .icon("search")
                            .autofocus(parts.autofocus)
                            .error(parts.error)
                            .onChange(typedAnew)
                            .onSubmit(parts.submit);
    const auto find = [this](const QString& typed) {
        std::vector<Suggestion> all;
        for (const Ref<Customer>& one : firstCustomers(typed))
            all.push_back({customerIcon(one->kind), one->name, contactLine(*one),
                           [this, id = one->id] { choose(id); }});
        return all;
    };
    return row({column({suggestingField(search, find)}).grow(),
                iconButton("person_add", tr("New customer"), [this] { start(addCustomer()); })})
        .across(Across::start);
}

void CustomerField::choose(const QString& id) {
    parts.typed.set(customerName(id));
    parts.choose(id);
}

Task<> CustomerField::addCustomer() {
    const auto id = co_await shown(editCustomer({}));
    if (id) choose(*id);
}
