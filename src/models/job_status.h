#pragma once

#include "models/enum_texts.h"

// Testing is known only from older files, and reads as repairing.
enum class JobStatus : quint8 {
    intake,
    diagnosing,
    awaitingApproval,
    repairing,
    testing,
    ready,
    collected,
    cancelled
};
constexpr auto textsOf(JobStatus) {
    return std::array{EnumText{"intake", trLater("Checked in")},
                      EnumText{"diagnosing", trLater("Diagnosis")},
                      EnumText{"awaitingApproval", trLater("Waiting for customer")},
                      EnumText{"repairing", trLater("In repair")},
                      EnumText{"testing", trLater("In repair")},
                      EnumText{"ready", trLater("Ready to collect")},
                      EnumText{"collected", trLater("Collected")},
                      EnumText{"cancelled", trLater("Cancelled")}};
}

constexpr bool isOpen(JobStatus status) { return status < JobStatus::collected; }

// The place on the progress line, 0 to 5.
constexpr int stepOf(JobStatus status) { return std::array{0, 1, 2, 3, 3, 4, 5, 5}[size_t(status)]; }
