#pragma once

#include "reports/paper/pdf.h"
#include "util/task.h"

#include <QByteArray>
#include <QString>

struct FinishedDocument {
    QByteArray pdf;
    QString fileName;
    paper::PageFormat format; // of the paper that the printer is asked for
    QString title = {};       // the file name when empty
};

// Shows the pages as they will be printed, and prints, shares and saves them. Ends when the page is closed.
Task<> previewDocument(FinishedDocument document);
