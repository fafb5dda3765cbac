#include "ui/shop/main_computer.h"
#include "data/store.h"
#include "ui/kit/messages.h"

bool mainIsThere() {
    if (store->canUseMain()) return true;
    snack(tr("Needs the main computer, which is off. Try again when it's back."));
    return false;
}

bool isMainComputer() {
    if (!store->memberClient) return true;
    snack(tr("This is done on the shop's main computer."));
    return false;
}
