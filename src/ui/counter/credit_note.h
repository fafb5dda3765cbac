#pragma once

#include "util/task.h"

#include <QString>

// Take back a counter sale or a job's invoice: all of it, some lines, or an amount.
Task<> creditASale(QString saleId);
Task<> creditAJob(QString jobId);
