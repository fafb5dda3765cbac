#pragma once

#include "models/records.h"
#include "ui/kit/element.h"

struct Job;

// The latest service reports, each to open, print and share.
Element serviceReports(const Records<Job>& jobs);
