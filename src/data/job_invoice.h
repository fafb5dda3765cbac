#pragma once

#include "data/store.h"

// The combined invoice that a job is billed on. None when that was deleted, or the job has another number
// since.
Ref<CombinedInvoice> combinedInvoiceOf(const AppStore& store, const Job& job);

// What is still to pay on the job's invoice, which may bill other jobs too. Never negative.
double amountToPay(const AppStore& store, const Job& job);

// What the customer has paid too much: for a cancelled job all that was paid. What other jobs on the same
// invoice still need isn't too much.
double amountToGiveBack(const AppStore& store, const Job& job);
// The negative payment that gives it back, in cash to the smallest coin.
Payment paymentBack(const AppStore& store, const Job& job, const QString& method);
