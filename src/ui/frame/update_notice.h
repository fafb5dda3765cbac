#pragma once

#include "ui/kit/view.h"

// Says that there is a newer version of the program, once that is known.
class UpdateNotice : public View {
public:
    UpdateNotice();

private:
    Element build() override;
};
