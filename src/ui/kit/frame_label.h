#pragma once

#include <QString>

class QPainter;

// The label that stands in the top border of a field, half of it above the field.
constexpr int labelRise = 8;
void paintFrameLabel(QPainter& painter, const QString& label, int fieldWidth);
