#pragma once

#include "models/device.h"
#include "models/scan_result.h"
#include "util/errors.h"
#include "util/task.h"

#include <QSet>

// The Mac's system tools could not be run: a translated text.
class DiagnosticsException : public ShownError {
    using ShownError::ShownError;
};

// Examines the computer that the program runs on. Nothing on it is changed.
class DiagnosticsEngine {
public:
    // It asks the Mac's own tools; tests pretend to have them.
#ifdef Q_OS_MACOS
    static inline bool available = true;
#else
    static inline bool available = false;
#endif
    static Task<ScanResult> scanThisDevice(); // throws DiagnosticsException
    static QSet<DeviceOs> hostOs() { return {DeviceOs::macos}; }
};
