#pragma once

#include "data/store.h"
#include "reports/job_blocks.h"

template <class RecordRef> auto copyOf(const RecordRef& record) {
    using Record = std::remove_cvref_t<decltype(*record)>;
    return record ? std::optional<Record>(*record) : std::nullopt;
}

// Several jobs of a customer on one invoice, as copies.
struct CombinedBill {
    CombinedInvoice invoice;
    std::optional<Customer> customer;
    QList<JobRecords> jobs; // those that left it are still listed
};

CombinedBill combinedBill(const AppStore& store, const CombinedInvoice& invoice);

QString fileNameOf(const CombinedInvoice& invoice);
QByteArray buildCombinedInvoice(const CombinedBill& bill, const Issuer& issuer);
