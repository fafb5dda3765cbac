#pragma once

#include "ui/kit/element.h"

#include <QStringList>

// The top of a paper receipt, as it will look with what was typed so far.
struct ReceiptPreview {
    QString name;
    QStringList lines; // blank ones are left out
};
Element receiptPreview(ReceiptPreview shown);
