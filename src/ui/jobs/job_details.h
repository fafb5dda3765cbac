#pragma once

#include "models/job.h"
#include "ui/kit/box.h"

// The summary of one job beside the list: what is asked at the counter, without opening the job.
Element jobDetails(const Job& job, Action close);
