#pragma once

#include "data/business_report.h"
#include "reports/issuer.h"

// The figures of a period for the shop's bookkeeping, in the language of its screens.
QByteArray buildBusinessReportPdf(const BusinessReport& report, const Issuer& issuer);
QString businessReportCsv(const BusinessReport& report, const AppSettings& settings);

// A sum of many amounts: the dust that their fractions leave is neither money nor a minus.
QString fmtSum(double sum);
// 01.03.2026 – 31.03.2026
QString periodLabel(const BusinessReport& report);
// 3,2 days
QString fmtDays(std::optional<double> days);
