#pragma once

#include "util/task.h"

#include <QString>

// What the customer said to the quote. After a yes to a large repair the deposit can be taken at once.
Task<> customerSaidYes(QString jobId);
Task<> customerSaidNo(QString jobId);
