#pragma once

#include "ui/kit/field.h"
#include "ui/kit/view.h"

// The shop's whole library of manuals, schematics and boards, for all devices.
class SchematicsPage : public View {
public:
    SchematicsPage();

private:
    Element build() override;
    Element library();

    FieldText query;
};
