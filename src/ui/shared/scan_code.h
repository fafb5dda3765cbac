#pragma once

#include "util/task.h"

#include <QString>
#include <optional>

struct ScanRequest {
    QString title = {}, hint = {}; // of a job label when empty
};

// Reads one QR code or barcode with the camera. The code's text, or none when the page was left without one.
Task<std::optional<QString>> scanCode(ScanRequest request = {});
