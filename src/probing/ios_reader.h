#pragma once

#include "probing/device_report.h"
#include "probing/outside_program.h"
#include "util/errors.h"

struct PairResult {
    bool ok = false;
    QString message; // translated
};

// Reads iPhones and iPads. Nothing on the device is changed, except that it trusts this computer after
// pairing. Throws ToolMissingException without the tools, and ShownError when the device can't be read.
class IosReader {
public:
    static Task<QList<UsbDevice>> list(ProbeCancel::Signal cancel = {});
    static Task<PairResult> pair(QString udid, ProbeCancel::Signal cancel = {});
    static Task<DeviceReport> read(QString udid, ProbeCancel::Signal cancel = {});
};

QString appleModelName(const QString& productType, const QString& deviceClass);
