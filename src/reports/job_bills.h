#pragma once

#include "reports/job_blocks.h"

// The price that a customer is asked to approve.
QByteArray buildQuote(const JobRecords& records, const Issuer& issuer);
// A draft until the job has an invoice number.
QByteArray buildInvoice(const JobRecords& records, const Issuer& issuer);
