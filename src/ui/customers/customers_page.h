#pragma once

#include "ui/customers/records_page.h"

// All customers of the shop, by name.
class CustomersPage : public RecordsPage<Customer, CustomerKind> {
    PageHeader header() override;
    QString searchHint() const override;
    Choices<CustomerKind> kinds() const override;
    CustomerKind kindOf(const Customer& customer) const override { return customer.kind; }
    Records<Customer> search(const QString& typed) const override;
    Panel tile(const Customer& customer) const override;
    void open(const QString& id) const override;
    Element nothingFound() override;
    Task<> addCustomer();
};
