#pragma once

#include "models/check_result.h"
#include "models/device.h"

#include <QList>

// The built-in checks of a device type, none of them answered yet. Their keys are the same at every call and
// in every language, so that answers carry over when a checklist is loaded anew.
QList<CheckResult> checklistFor(DeviceType type);
