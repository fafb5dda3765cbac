#include "ui/settings/allowed.h"
#include "data/store.h"
#include "ui/frame/data_lock.h"
#include "ui/kit/messages.h"

bool allowed(Permission permission) {
    if (store->can(permission)) return true;
    snack(tr("This needs the permission \"{permission}\". Ask the owner.",
             {{"permission", labelOf(permission)}}));
    return false;
}

bool allowedAsOwner() {
    if (store->isOwner()) return mayChangeData();
    snack(tr("Only an owner can change staff and PINs."));
    return false;
}
