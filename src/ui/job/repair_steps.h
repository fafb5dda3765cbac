#pragma once

#include "data/repair_templates.h"
#include "models/job.h"
#include "ui/kit/element.h"

// The steps of a repair, in an order of the technician's own.
Element stepList(const Job& job);
void addStep(const QString& jobId, const QString& label);
// Adds the steps that aren't there yet, and names the repair after the template.
void useTemplate(const QString& jobId, const RepairTemplate& chosen);

int stepsDone(const Job& job);
double shareDone(const Job& job);
