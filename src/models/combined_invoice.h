#pragma once

#include "models/new_id.h"
#include "util/time.h"

#include <QStringList>

// One invoice for several jobs of a customer; they all carry its number.
struct CombinedInvoice {
    QString id = newId();
    QString number;
    QString customerId;
    QStringList jobIds; // in billing order
    Time date = Time::now();
    int dueDays = 14;

    Time dueDate() const { return date + dueDays * std::chrono::hours(24); }

    template <class V> void fields(V& v);
};
