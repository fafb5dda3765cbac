#pragma once

#include "reports/job_doc.h"
#include "ui/documents/preview.h"
#include "util/task.h"

// The papers of a repair job, made and shown ready to print. A failure is told by a short message.

// One of them, finished. Throws when it can't be made.
Task<FinishedDocument> jobPaper(Job job, JobDoc doc);

Task<> previewJobDoc(QString jobId, JobDoc doc);
// The same for who tells it otherwise: gives what went wrong, or nothing.
Task<QString> tryToPreview(QString jobId, JobDoc doc);
inline Task<> printJobLabel(QString jobId) { return previewJobDoc(std::move(jobId), JobDoc::label); }

// After a check-in: the receipt, then the label, each until its preview is closed.
Task<> printCheckIn(QString jobId);
