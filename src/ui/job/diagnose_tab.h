#pragma once

#include "ui/kit/element.h"

Element diagnoseTab(const QString& jobId);
