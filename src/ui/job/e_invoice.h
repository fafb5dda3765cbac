#pragma once

#include "models/job.h"
#include "util/task.h"

// Electronic invoices and credit notes, as Danish businesses and public bodies want them.

bool sendsEInvoices(const Job& job);
// Write the file and show it; what is missing is told instead.
Task<> exportEInvoice(QString jobId);
Task<> exportECreditNote(QString jobId, QString noteId);
