#pragma once

#include "models/job.h"
#include "ui/kit/element.h"

// The bar at the foot of the job's page, with what usually comes next. None once the job is closed.
Element nextStep(const Job& job);
