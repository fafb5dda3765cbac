#include "ui/frame/root.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

Element Root::build() { return centered(text("Quelmo").font(28, theme::medium, -0.6)); }
