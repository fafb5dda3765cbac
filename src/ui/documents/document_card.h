#pragma once

#include "reports/job_doc.h"
#include "ui/kit/element.h"

// One of a job's papers, to print, share and save.
struct DocumentCardOptions {
    bool enabled = true;
    QString subtitle = {}; // in place of the document's own description
};
Element documentCard(const QString& jobId, JobDoc doc, DocumentCardOptions options = {});
