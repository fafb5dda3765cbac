#pragma once

#include "reports/job_blocks.h"
#include "reports/paper/pdf.h"

// The documents of a repair job.
enum class JobDoc { intake, repairForm, label, quote, invoice, report };

struct JobDocText {
    // English; translated where they are shown.
    const char *title, *description;
};
JobDocText textOf(JobDoc doc);
QString fileNameOf(JobDoc doc, const Job& job);
// The paper that the printer is asked for.
paper::PageFormat formatOf(JobDoc doc, const AppSettings& settings);
// The PDF, in the customer's language.
QByteArray build(JobDoc doc, const JobRecords& records, const Issuer& issuer);
