#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/staff.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"

QStringList ownersWithPin() {
    QStringList owners;
    for (const auto& [name, profile] : store->settings.staff)
        if (profile.owner && !profile.pinHash.isEmpty()) owners << name;
    return owners;
}
bool isLastOwner(const QString& name) { return ownersWithPin() == QStringList(name); }

namespace {

class StaffDialog : public View {
public:
    StaffDialog(Leave leave, QString name)
        : leave(std::move(leave))
        , name(std::move(name)) {
        follow(*store);
    }

private:
    Element build() override {
        const StaffProfile profile = store->settings.staff.value(name);
        const bool last = isLastOwner(name);
        Elements all{pinRow(!profile.pinHash.isEmpty(), last),
                     switchRow(tr("Owner"), tr("May do everything, including changing staff and PINs"),
                               profile.owner, [this](bool on) { setOwner(on); })
                         .enabled(!last)
                         .name("owner")};
        if (last) all.push_back(note(tr("The last owner with a PIN cannot be removed.")));
        all.push_back(divider());
        all.push_back(
            text(tr("Everyone can work on jobs, sell at the counter and record payments. Also allowed:"))
                .color(theme::secondary));
        all.push_back(space(6));
        for (const Permission permission : allOf<Permission>())
            all.push_back(checkBox(labelOf(permission),
                                   profile.owner || profile.permissions.contains(permission),
                                   [this, permission](bool on) { permit(permission, on); })
                              .enabled(!profile.owner));
        return dialogPanel({.title = name,
                            .body = column(std::move(all)),
                            .actions = {filledButton(tr("Done"), leave)},
                            .width = 440});
    }

    Element pinRow(bool isSet, bool last) {
        const QRgb color = isSet ? theme::good : theme::warning;
        Elements buttons{
            flush(textButton(isSet ? tr("Change PIN") : tr("Set PIN"), [this] { return changePin(); }))};
        if (isSet && !last)
            buttons.push_back(flush(textButton(tr("Remove"), [this] { return removePin(); })));
        return row({icon(isSet ? "lock" : "lock_open", 20, color),
                    text(isSet ? tr("PIN is set") : tr("No PIN yet")).weight(theme::semibold).grow(),
                    row(std::move(buttons)).gap(24)})
            .padding({0, 0, 0, 4});
    }

    Task<> changePin() {
        const auto pin = co_await shown(askNewPin(name));
        if (pin && allowedAsOwner()) co_await shown(shopKeeper().setPin(name, *pin));
    }

    Task<> removePin() {
        const bool yes = co_await shown(
            confirm({.title = tr("Remove the PIN of {name}?", {{"name", name}}),
                     .message = tr("With the PIN lock on, {name} cannot sign in until a new PIN is set.",
                                   {{"name", name}}),
                     .confirmLabel = tr("Remove PIN"),
                     .destructive = true}));
        if (yes && allowedAsOwner() && !isLastOwner(name))
            co_await shown(shopKeeper().setPin(name, QString()));
    }

    void setOwner(bool on) {
        const auto change = [&](AppStore& shop) {
            const Params who{{"name", name}};
            shop.log(on ? tr("{name}: owner on", who) : tr("{name}: owner off", who));
            shop.settings.staff[name].owner = on;
        };
        edit(change, {.byOwner = true});
    }

    void permit(Permission permission, bool on) {
        const auto change = [&](AppStore& shop) {
            const Params what{{"name", name}, {"permission", labelOf(permission)}};
            shop.log(on ? tr("{name}: {permission} on", what) : tr("{name}: {permission} off", what));
            auto& held = shop.settings.staff[name].permissions;
            held.removeAll(permission);
            if (on) held << permission;
        };
        edit(change, {.byOwner = true});
    }

    const Leave leave;
    const QString name;
};

} // namespace

void editStaff(const QString& name) {
    if (!allowedAsOwner()) return;
    if (!store->profileOf(name))
        changeSettings([&](AppSettings& s) { s.staff[name]; }); // with what everybody may do
    openLayer([name](Leave leave) { return view<StaffDialog>(leave, name); }, {});
}
