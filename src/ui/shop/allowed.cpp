#include "ui/shop/allowed.h"
#include "data/store.h"
#include "ui/kit/messages.h"

bool mayChangeData() {
    if (!store->readOnly()) return true;
    snack(tr("The data is open on another computer. Nothing can be changed here."));
    return false;
}

bool allowed(Permission permission) {
    if (store->can(permission)) return true;
    snack(tr("This needs the permission \"{permission}\". Ask the owner.",
             {{"permission", labelOf(permission)}}));
    return false;
}

QString needsMainText() { return tr("Needs the main computer, which is off. Try again when it's back."); }

bool mainReachable() {
    if (store->canUseMain()) return true;
    snack(needsMainText());
    return false;
}

bool allowedAsOwner() {
    if (store->isOwner()) return mayChangeData();
    snack(tr("Only an owner can change staff and PINs."));
    return false;
}
