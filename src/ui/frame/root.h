#pragma once

#include "ui/kit/layer.h"
#include "ui/kit/view.h"

// What fills the window: the first setup, or the main frame, with the lock screen over all of it while nobody
// is signed in. The mark alone stands there until the shop's data is open.
class Root : public View {
public:
    Root();
    Element build() override;

private:
    void opened();
    void coverWhenLocked();
    bool isOpen = false;
    std::optional<Leave> cover;
};

// Tells the window that the store is there now.
void showOpenedStore();
