#pragma once

#include "ui/kit/element.h"

Element repairTab(const QString& jobId);
