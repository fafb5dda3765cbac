#pragma once

#include "util/task.h"

#include <QString>

// Lets the person choose the date promised to the customer.
Task<> pickPromisedDate(QString jobId);
