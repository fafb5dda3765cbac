#pragma once

#include <QString>

// Adds the shop's fee for coming to the customer, and for the way, to a job.
void showCalloutDialog(const QString& jobId);
