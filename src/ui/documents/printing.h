#pragma once

#include "reports/print_service.h"
#include "ui/documents/preview.h"

// The printer to offer for this paper: the one that printed it last on this computer, else the usual one.
QString printerFor(const paper::PageFormat& format, const QList<Printer>& printers);

// Prints in the background and tells what came of it.
Task<> printDocument(FinishedDocument document, QString printer, int copies);
