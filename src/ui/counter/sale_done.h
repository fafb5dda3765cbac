#pragma once

#include "util/task.h"

#include <QString>

// What was paid and the change to give, with the receipt to print or share. Gives the code that a scanner
// typed meanwhile: the next customer's first article.
Task<QString> showSaleDoneDialog(QString saleId);
