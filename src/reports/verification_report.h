#pragma once

#include "probing/device_report.h"
#include "reports/issuer.h"

// What a phone told about itself, on a paper that its buyer or owner can trust. The reader's name may be
// empty.
QByteArray buildVerificationReport(const DeviceReport& report, const QString& readBy, const Issuer& issuer);
QString fileNameOf(const DeviceReport& report);
