#pragma once

class QPainter;
class QRectF;

// Whether the person uses the keyboard at this moment: only then does the focus need to be seen.
bool keyboardInUse();
void countAsKeyboard(); // pressed through a screen reader, by somebody who uses no mouse

void paintFocusRing(QPainter& painter, const QRectF& around, double radius);
