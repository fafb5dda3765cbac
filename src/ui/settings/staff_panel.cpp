/*
 * Builds the staff part of the settings and runs the steps that put the PIN lock into force. The
 * panel keeps no state: build() reads the store, and taps change it through edit() or
 * changeSettings(). Turning the lock off is one such edit, while turning it on first needs an
 * owner with a PIN. Those questions are coroutines that give false or an empty value when given
 * up, which ends the flow before the lock changes.
 */
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/settings/activity_log.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"
#include "ui/settings/staff.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"

namespace {

// "Owner", or what the person may do beyond the usual; and whether they can't sign in.
QString aboutPerson(const QString& name) {
    // A technician may have no profile at all. That counts as no permissions and no PIN, so the
    // caption reads "Jobs and counter only · No PIN".
    const StaffProfile* profile = store->profileOf(name);
    QStringList parts;
    if (profile && profile->owner) {
        parts << tr("Owner");
    } else if (!profile || profile->permissions.isEmpty()) {
        parts << tr("Jobs and counter only");
    } else {
        // Goes through the enumeration, not the stored permissions, so the labels come in the same
        // order for everybody.
        for (const Permission one : allOf<Permission>())
            if (profile->permissions.contains(one)) parts << labelOf(one);
    }
    if (!profile || profile->pinHash.isEmpty()) parts << tr("No PIN");
    return parts.join(" · ");
}

Element ownerQuestion(const LeaveWith<QString>& leave, const QStringList& names) {
    Elements all{
        text(tr("The owner can do everything, including changing staff and PINs.")).color(theme::secondary),
        space(10)};
    for (const QString& name : names)
        all.push_back(
            listRow({.leading = icon("person", 20, theme::secondary), .title = name}).onTap([leave, name] {
                leave(name);
            }));
    // A tapped row leaves with its name, Cancel leaves without one, and makeOwner() then stops
    // before it stores anything.
    return dialogPanel({.title = tr("Who is the owner?"),
                        .body = column(std::move(all)),
                        .actions = {textButton(tr("Cancel"), [leave] { leave(); })}});
}

// The names are taken by value, so the coroutine holds its own copy while the dialog is open and
// the stored list may change.
Task<std::optional<QString>> askForOwner(QStringList names) {
    const auto dialog = [names](LeaveWith<QString> leave) { return ownerQuestion(leave, names); };
    co_return co_await ask<QString>(dialog);
}

class StaffPanel : public View {
public:
    StaffPanel() { follow(*store); }

private:
    Element build() override {
        const bool owner = store->isOwner();
        Elements all{
            caption(tr(
                "With the PIN lock on, everyone picks their name and enters their PIN when the app starts, "
                "and the owner decides who may see reports, change prices, delete or refund.")),
            space(8),
            switchRow(tr("Ask who is working (PIN lock)"), store->lockEnabled(),
                      [this](bool on) { on ? start(turnOn()) : turnOff(); })
                .enabled(owner)
                .name("pin-lock"),
            switchRow(tr("Time clock"),
                      tr("A Clock in / Clock out button in the menu; hours per person in Reports."),
                      store->settings.timeClock, [](bool on) { setTimeClock(on); })
                .enabled(owner)
                .name("time-clock"),
        };
        if (owner && store->lockEnabled()) all.push_back(recoveryRow());
        if (!owner) all.push_back(text(tr("Only an owner can change staff and PINs.")).color(theme::warning));
        all.push_back(space(8));
        for (const QString& name : store->settings.technicians) all.push_back(personRow(name, owner));
        return panel(column({sectionTitle(tr("Staff and PINs"),
                                          flush(textButton(
                                              tr("Activity log"), [] { showActivityLog(); }, "history"))),
                             column(std::move(all))}));
    }

    Element recoveryRow() {
        // Only whether something is stored counts here. The code itself isn't shown, so the button
        // can just offer a new one.
        const bool isSet = !store->settings.recoveryHash.isEmpty();
        return row({icon("key", 20, isSet ? theme::good : theme::warning),
                    column({text(isSet ? tr("Recovery code is set") : tr("No recovery code yet"))
                                .weight(theme::semibold),
                            caption(tr("Turns the PIN lock off if the owner PIN is forgotten."))})
                        .grow(),
                    flush(textButton(isSet ? tr("Make a new one") : tr("Create"),
                                     []() -> Task<> {
                                         if (allowedAsOwner()) co_await showNewRecoveryCode();
                                     }))})
            .padding(0, 8);
    }

    Element personRow(const QString& name, bool enabled) {
        const StaffProfile* profile = store->profileOf(name);
        // Icon and colour tell two separate things: the shield marks an owner, lavender a PIN. An
        // owner without a PIN has a shield in the secondary colour.
        const bool isOwner = profile && profile->owner, hasPin = profile && !profile->pinHash.isEmpty();
        return press(
                   row({icon(isOwner ? "shield" : "person", 20, hasPin ? theme::lavender : theme::secondary),
                        column({text(name).weight(theme::semibold).cut(), caption(aboutPerson(name))}).grow(),
                        icon("chevron_right", 20, theme::secondary)})
                       .padding({0, 0, -6, 0})) // the arrow itself ends where everything else does
            .looks({.radius = 12}, {.fill = 0x0AFFFFFF, .radius = 12})
            .padding(0, 10)
            .reach(10)
            .key(name)
            .name("staff-" + name)
            .enabled(enabled)
            .onTap([name] { editStaff(name); });
    }

    static void setTimeClock(bool on) {
        // The log entry and the setting belong to one edit, so they are handed over together.
        const auto change = [&](AppStore& shop) {
            shop.log(on ? tr("Time clock turned on") : tr("Time clock turned off"));
            shop.settings.timeClock = on;
        };
        edit(change, {.byOwner = true});
    }

    static void turnOff() { turnLock(false); }
    static void turnLock(bool on) {
        const auto change = [&](AppStore& shop) {
            shop.log(on ? tr("PIN lock turned on") : tr("PIN lock turned off"));
            shop.settings.staffLock = on;
        };
        edit(change, {.byOwner = true});
    }

    // Somebody is signed in when the lock comes into force, so that it doesn't shut out who turned it on. An
    // owner is only signed in with their PIN.
    Task<> turnOn() {
        if (store->settings.technicians.isEmpty()) co_return snack(tr("Add the technicians first."));
        // Without an owner who has a PIN, one is chosen and given a PIN; else an existing one may
        // have to sign in. Either way, true means that the lock can go on.
        const bool ready =
            ownersWithPin().isEmpty() ? co_await shown(makeOwner()) : co_await shown(signInOwner());
        if (!ready) co_return;
        // The lock goes on before the recovery code is shown, so closing that dialog doesn't undo
        // it. As long as no code is stored, recoveryRow() offers to create one.
        turnLock(true);
        if (store->settings.recoveryHash.isEmpty()) co_await shown(showNewRecoveryCode());
        snack(tr("PIN lock is on. Give each person a PIN, or they cannot sign in."));
    }

    static Task<bool> makeOwner() {
        // Both answers are collected before the first change, so giving up at the name or at the
        // PIN leaves the store as it was.
        const auto name = co_await askForOwner(store->settings.technicians);
        if (!name) co_return false;
        const auto pin = co_await askNewPin(*name);
        if (!pin) co_return false;
        const auto change = [&](AppSettings& s) { s.staff[*name].owner = true; };
        changeSettings(change, {.byOwner = true});
        co_await shopKeeper().setPin(*name, *pin);
        // Comes after the awaited setPin(): if that throws, neither this line nor turnLock() is
        // reached.
        shopKeeper().signedIn = *name;
        co_return true;
    }

    static Task<bool> signInOwner() {
        const QStringList owners = ownersWithPin();
        if (store->signedIn && !owners.contains(*store->signedIn)) co_return true; // keeps their own rights
        // value_or() evaluates owners.first() even when somebody is signed in, so the list must
        // not be empty; turnOn() comes here only after it found an owner with a PIN. With owners A
        // and B and nobody signed in, A is asked; with B signed in, B is.
        co_return co_await askToSignIn(store->signedIn.value_or(owners.first()));
    }
};

} // namespace

Element staffPanel() { return view<StaffPanel>(); }
