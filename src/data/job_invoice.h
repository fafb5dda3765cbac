#pragma once

#include "data/store.h"

// The combined invoice that a job is billed on. None when that was deleted, or the job has another number
// since.
Ref<CombinedInvoice> combinedInvoiceOf(const AppStore& store, const Job& job);

// What is still to pay on the job's invoice, which may bill other jobs too. Never negative.
double amountToPay(const AppStore& store, const Job& job);
