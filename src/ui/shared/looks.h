#pragma once

#include "models/check_result.h"
#include "models/customer.h"
#include "models/device.h"
#include "models/job_status.h"
#include "ui/kit/labels.h"

// How the records look: the colour of a status, the icon of a device.

QRgb stageColor(JobStatus status);     // strong: dots, bars, columns
QRgb stageTextColor(JobStatus status); // lighter, for text on dark ground
QRgb checkColor(CheckStatus status);
QString deviceIcon(DeviceType type);
QString customerIcon(CustomerKind kind);
QString contactLine(const Customer& customer); // phone and e-mail

inline Box stagePill(JobStatus status) {
    return pill(labelOf(status), stageColor(status), stageTextColor(status));
}
