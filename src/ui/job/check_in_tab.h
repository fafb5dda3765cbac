#pragma once

#include "ui/kit/element.h"

Element checkInTab(const QString& jobId);
