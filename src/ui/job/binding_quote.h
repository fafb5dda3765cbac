#pragma once

#include "util/task.h"

#include <QString>

// The quote as the European repair information form, which binds the shop for at least 30 days.

// Asks for what the form still needs, gives it, and shows it ready to print.
Task<> giveBindingQuote(QString jobId);
// The form has been handed over already.
Task<> markFormGiven(QString jobId);
