#pragma once

#include "models/enum_texts.h"
#include "models/new_id.h"
#include "util/time.h"

enum class CustomerKind : quint8 { private_, business };
constexpr auto textsOf(CustomerKind) {
    return std::array{EnumText{"private", trLater("Private")}, EnumText{"business", trLater("Business")}};
}

struct Customer {
    QString id = newId();
    CustomerKind kind = CustomerKind::private_;
    QString language; // of the customer's documents; empty: the shop's
    QString name;     // the company's for a business
    QString contactPerson;
    QString registrationNo;
    QString ean; // location number for e-invoices
    QString email;
    QString phone;
    QString address;
    QString notes;
    bool anonymised = false; // the personal data has been removed
    double credit = 0;
    double points = 0;
    Time createdAt = Time::now();

    QString initials() const;

    template <class V> void fields(V& v);
};
