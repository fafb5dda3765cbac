#pragma once

#include "ui/kit/element.h"

// The shop's computers, in the settings.
Element networkPanel();

QString platformName(const QString& platform);
