#pragma once

typedef struct _cairo cairo_t;
typedef struct _PangoLayoutLine PangoLayoutLine;

namespace paper {

// Draws a line at the canvas's present point. Readers of a PDF take widely spaced letters for words of their
// own, so each word of such text also carries its letters as a whole.
void drawLine(cairo_t* canvas, PangoLayoutLine* line);

} // namespace paper
