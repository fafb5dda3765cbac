#pragma once

#include "reports/report_service.h"
#include "ui/documents/preview.h"

// A paper of the shop's own, made in the background and shown ready to print. A failure is told by a short
// message.
Task<> previewPaper(FinishedDocument document, ReportService::Make make);

// Says that a document could not be made: "Could not create the document: …".
void tellDocumentFailed(std::exception_ptr error);
