#pragma once

#include "ui/kit/element.h"

#include <QString>

// What the European repair information form says beyond the job's lines.
Element repairFormPanel(const QString& jobId);
