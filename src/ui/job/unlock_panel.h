#pragma once

#include "ui/kit/element.h"

// How the device unlocks, and the terms that the customer accepts.
Element unlockPanel(const QString& jobId);
