#pragma once

#include "models/customer.h"
#include "models/device.h"
#include "models/job.h"
#include "ui/kit/panel.h"

// The rows that show a record in every list. A tap opens the record.

struct JobTileOptions {
    bool customer = true; // say whose it is
    bool selected = false;
    Action tap = {}; // in place of opening the job
};
Panel jobTile(const Job& job, JobTileOptions options);

Panel deviceTile(const Device& device, bool withOwner);
Panel customerTile(const Customer& customer);

// What a tile says of the job's device, also when it was deleted.
struct DeviceLook {
    QString title, icon;
};
DeviceLook deviceOf(const Job& job);
QString customerOf(const Job& job); // empty when there is none
