#pragma once

typedef struct _cairo cairo_t;
typedef struct _PangoLayoutLine PangoLayoutLine;

namespace paper {

// Draws a line at the canvas's present point, so that it can be searched and copied as it was typed. Readers
// of a PDF take widely spaced letters for words of their own, and turn round what is written from right to
// left.
void drawLine(cairo_t* canvas, PangoLayoutLine* line);

} // namespace paper
