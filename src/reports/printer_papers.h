#pragma once

#include "reports/print_service.h"

#include <QSize>

// What a printer tells about its papers. Sizes are in hundredths of a millimetre.
struct PrinterPapers {
    struct Paper {
        QByteArray name;
        QSize size;
    };
    QList<Paper> listed;
    Paper usual, nearest; // nearest to the wanted size
    // Between these, printers for rolls cut any length.
    QSize smallestCut, largestCut;
};

// Without name and cut the printer takes its usual paper.
struct PaperChoice {
    QByteArray name;
    QSize cut;
    bool fitted = false; // the page is made smaller where the paper is
};

QSize hundredths(QSizeF points);
PaperChoice paperFor(const PrintJob& job, const PrinterPapers& papers);
