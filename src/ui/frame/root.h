#pragma once

#include "ui/kit/view.h"

// What fills the window.
class Root : public View {
    Element build() override;
};
