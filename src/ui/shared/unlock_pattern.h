#pragma once

#include "ui/kit/element.h"
#include "util/task.h"

#include <QList>
#include <QString>
#include <optional>

// The pattern drawn through nine dots that unlocks a phone. The dots are numbered row by row from the top
// left; a pattern is written as the dots in the order drawn: 1-5-9.

QList<int> parsePattern(const QString& text);

// A drawing of the pattern.
Element patternPicture(const QString& pattern, int size);

// Asks for a pattern; none when the dialog was left without one.
Task<std::optional<QString>> capturePattern();
