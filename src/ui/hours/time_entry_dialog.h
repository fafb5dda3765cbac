#pragma once

#include "util/task.h"

#include <QString>

// Corrects one shift by hand, or adds one that nobody clocked when no id is given.
Task<> showTimeEntryDialog(QString entryId);
