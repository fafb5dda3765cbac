#pragma once

#include "probing/device_report.h"
#include "probing/outside_program.h"
#include "util/errors.h"

// Reads Android phones that allow this computer to debug them. Nothing on the phone is changed.
// Throws ToolMissingException without adb, and ShownError when the phone can't be read.
class AndroidReader {
public:
    static Task<QList<UsbDevice>> list(ProbeCancel::Signal cancel = {});
    static Task<DeviceReport> read(QString id, ProbeCancel::Signal cancel = {});
};
