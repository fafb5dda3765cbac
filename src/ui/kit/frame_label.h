#pragma once

#include <QRgb>
#include <QString>

class QPainter;
class QRectF;

// How high a field with one line in it is.
int frameHeight();

// The label that stands in the top border of a field, half of it above the field.
int labelRise();
void paintFrameLabel(QPainter& painter, const QString& label, int fieldWidth);

// One line of plain text, cut to its place and centred vertically.
void paintLine(QPainter& painter, const QRectF& in, const QString& text, double size, QRgb color);
