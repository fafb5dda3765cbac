#pragma once

#include "ui/kit/field.h"
#include "ui/kit/view.h"

// A field in which one customer is chosen: found while one types, or taken in anew with the button beside it.
class CustomerField : public View {
public:
    struct Parts {
        FieldText typed;
        QString chosen;                             // the customer's id
        std::function<void(const QString&)> choose; // with an empty id when the text names nobody any more
        QString error = {};
        bool autofocus = true;
        Action submit = {};
    };
    explicit CustomerField(Parts parts)
        : parts(std::move(parts)) {}
    void update(Parts now) { parts = std::move(now); }

private:
    Element build() override;
    void choose(const QString& id);
    Task<> addCustomer();
    Parts parts;
};
inline Placed customerField(CustomerField::Parts parts) { return view<CustomerField>(std::move(parts)); }

QString customerName(const QString& id); // empty when there is none
