#pragma once

#include "ui/kit/element.h"

Element overviewTab(const QString& jobId);
