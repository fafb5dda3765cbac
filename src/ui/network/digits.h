#pragma once

#include "ui/kit/element.h"

// The four digits that both computers show, so that the owner lets in the right one.
Element digitsToCompare(const QString& words, const QString& digits);
