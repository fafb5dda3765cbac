#include "models/staff_profile.h"

#include "models/fields.h"

namespace {

// Older files know fewer rights: everybody could do these.
void addFormerRights(QList<Permission>& permissions) {
    for (const Permission right : {Permission::counter, Permission::invoices, Permission::discounts})
        if (!permissions.contains(right)) permissions.append(right);
}

} // namespace

template <class V> void StaffProfile::fields(V& v) {
    v("pinHash", pinHash);
    v("salt", salt);
    v("owner", owner);
    v("permissions", permissions);
    std::optional<int> version = 2;
    v("permsVersion", version);
    if constexpr (V::reading)
        if (!version) addFormerRights(permissions);
    v("todayView", todayView, writtenWhenSet);
    v("seenVersion", seenVersion, writtenWhenSet);
}
QUELMO_FIELDS(StaffProfile)
