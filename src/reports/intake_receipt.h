#pragma once

#include "reports/job_blocks.h"

// What the customer takes home when a device is left at the shop.
QByteArray buildIntakeReceipt(const JobRecords& records, const Issuer& issuer);
