#pragma once

#include "reports/job_blocks.h"

// What was found and done, for the customer.
QByteArray buildServiceReport(const JobRecords& records, const Issuer& issuer);

// Trimmed, without blank ones.
QStringList boardNoteTexts(const Job& job);
