#pragma once

#include "probing/device_report.h"
#include "ui/shared/looks.h"

inline QRgb colorOf(RowStatus status) {
    switch (status) {
    case RowStatus::normal: return checkColor(CheckStatus::pass);
    case RowStatus::attention: return checkColor(CheckStatus::warn);
    case RowStatus::fail: return checkColor(CheckStatus::fail);
    case RowStatus::unknown: return theme::secondary;
    case RowStatus::info: break;
    }
    return theme::white;
}
