#pragma once

#include "util/task.h"

#include <QString>
#include <optional>

// Takes what a customer pays for a job, or for a combined invoice, and stores it.
Task<> showPaymentDialog(QString jobId, std::optional<double> amount);
Task<> showInvoicePaymentDialog(QString invoiceId);
