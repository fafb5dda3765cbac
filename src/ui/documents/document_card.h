#pragma once

#include "reports/job_doc.h"
#include "ui/kit/element.h"

// One of a job's papers, to print, share or save.
struct DocumentCardOptions {
    bool enabled = true;
    QString subtitle = {}; // in place of what the paper is
};
Element documentCard(const QString& jobId, JobDoc doc, DocumentCardOptions options = {});
