#pragma once

#include "util/task.h"

#include <QString>

// The invoice for several jobs, shown ready to print or handed on. A failure is told by a short message.
Task<> previewCombinedInvoice(QString invoiceId);
Task<> shareCombinedInvoice(QString invoiceId);
