#include "ui/customers/customers_page.h"
#include "data/search_index.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"

PageHeader CustomersPage::header() {
    const QString count = trn(double(store->customers.size()), "1 private or business customer",
                              "{n} private and business customers");
    return pageHeader(tr("Customers"), count,
                      {outlinedButton(
                           tr("Import"), [] { return importCustomers(); }, "upload"),
                       filledButton(
                           tr("New customer"), [this] { start(addCustomer()); }, "person_add")});
}

QString CustomersPage::searchHint() const { return tr("Search name, registration no., phone, email…"); }

Choices<CustomerKind> CustomersPage::kinds() const {
    return {{CustomerKind::private_, labelOf(CustomerKind::private_)},
            {CustomerKind::business, labelOf(CustomerKind::business)}};
}

Records<Customer> CustomersPage::search(const QString& typed) const {
    return store->search().customersByName(typed);
}

Panel CustomersPage::tile(const Customer& customer) const { return customerTile(customer); }
void CustomersPage::open(const QString& id) const { startFlow(openCustomer(id)); }

Element CustomersPage::nothingFound() {
    if (!store->customers.empty())
        return emptyState("people_outline", tr("No matches"), tr("Try a different search."),
                          outlinedButton(tr("Clear search"), [this] { clearSearch(); }));
    return emptyState("people_outline", tr("No customers yet"),
                      tr("Add private customers or companies, or import your list from a spreadsheet. Each "
                         "device and job belongs to a customer."),
                      outlinedButton(
                          tr("New customer"), [this] { start(addCustomer()); }, "person_add"));
}

// Also one that was known already and is chosen in the dialog.
Task<> CustomersPage::addCustomer() {
    const auto id = co_await shown(editCustomer({}));
    if (id) startFlow(openCustomer(*id));
}
