#pragma once

#include "reports/job_blocks.h"
#include "reports/paper/pdf.h"

paper::PageFormat labelFormat(LabelSize size);
// Label texts grow with the height of the label.
double labelScale(LabelSize size);

// The sticker on the device or its bag.
QByteArray buildLabel(const JobRecords& records, const Issuer& issuer);
