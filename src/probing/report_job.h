#pragma once

#include "data/store.h"
#include "probing/device_report.h"

// A new repair job for the phone, whose report becomes the job's diagnosis. A phone that the customer has
// been in with before is found by its serial number.
Ref<Job> createJobFrom(const DeviceReport& report, const QString& customerId, AppStore& shop);
