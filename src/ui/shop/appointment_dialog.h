#pragma once

#include "util/task.h"

#include <QString>

// Books a time at which a customer brings a device, or changes one that is booked.
Task<> showAppointmentDialog(QString customerId, QString appointmentId = {});
