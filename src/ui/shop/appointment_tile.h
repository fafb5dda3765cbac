#pragma once

#include "models/appointment.h"
#include "ui/kit/element.h"

// A booked time with what can be done about it: remind the customer, start the job when they are here.
struct AppointmentTile {
    bool customer = true, date = false; // whether it says so
};
Element appointmentTile(const Appointment& appointment, AppointmentTile says);
