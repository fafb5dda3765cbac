#pragma once

#include "models/cash_up.h"
#include "reports/issuer.h"

// What came in on a day, and what the drawer held when it was closed.
QByteArray buildDayReport(const CashUp& day, const Issuer& issuer);
QString fileNameOf(const CashUp& day);
