#pragma once

#include "util/task.h"

#include <QString>

// Reminds a customer of an appointment in one of the ways that reach them.
Task<> remindAppointment(QString appointmentId);
