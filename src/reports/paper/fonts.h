#pragma once

typedef struct _PangoContext PangoContext;

namespace paper {

// Lays out text in Noto Sans, with the system's fonts for scripts that it lacks.
// Each thread has a context of its own, because Pango's font maps can't be shared.
PangoContext* textContext();

} // namespace paper
