#pragma once

#include "models/job.h"
#include "ui/kit/box.h"

// The summary of one job beside the list: what is asked at the counter, without opening the job.
Element jobDetails(const Job& job, Action close);

// How late something is: "5 min", "2 h 30 min", "3 days".
QString lateBy(std::chrono::microseconds time);
