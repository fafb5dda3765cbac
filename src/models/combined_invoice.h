#pragma once

#include "models/new_id.h"
#include "util/time.h"

#include <QStringList>
#include <vector>

struct AppSettings;
struct Job;

// One invoice for several jobs of a customer; they all carry its number.
struct CombinedInvoice {
    QString id = newId();
    QString number;
    QString customerId;
    QStringList jobIds; // in billing order
    Time date = Time::now();
    int dueDays = 14;

    Time dueDate() const { return date + dueDays * std::chrono::hours(24); }

    // Not those whose invoice was credited in full, nor the cancelled ones: nobody owes anything for them.
    bool bills(const Job& job) const;
    double balance(const std::vector<const Job*>& jobs, const AppSettings& settings) const;

    template <class V> void fields(V& v);
};
