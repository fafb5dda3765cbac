#pragma once

#include "models/job.h"
#include "ui/kit/element.h"

// What is known of the job's device: from its record, from the last scan, and from the job.
Element deviceFacts(const Job& job);
