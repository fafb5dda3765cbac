/*
 * Shows the technicians as chips, where a tap on the name chooses the default and a cross removes
 * the person. The panel reads the names from the store at each build and writes through
 * changeSettings(). Adding and removing wait for a dialog first, and look at the store again
 * afterwards, because it may have changed while the dialog was open.
 */
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"
#include "ui/settings/staff.h"
#include "ui/shop/allowed.h"

namespace {

class TechniciansPanel : public View {
public:
    TechniciansPanel() { follow(*store); }

private:
    Element build() override {
        const QStringList& names = store->settings.technicians;
        const auto add = flush(textButton(
            tr("Add"), [this] { return addPerson(); }, "add"));
        // With a single name left its chip has no cross, so the last technician isn't offered for
        // removal.
        Elements chips = each(names, [&](const QString& name) { return personChip(name, names.size() > 1); });
        return settingsPanel(
            tr("Technicians"),
            {wrap(std::move(chips)), note(tr("Tap a name to make it the default for new jobs."))}, add);
    }

    Element personChip(const QString& name, bool removable) {
        const bool usual = name == store->settings.defaultTechnician;
        const auto choose = [name] { changeSettings([&](AppSettings& s) { s.defaultTechnician = name; }); };
        const auto label = text(usual ? tr("{name} (default)", {{"name", name}}) : name)
                               .font(13, usual ? theme::semibold : theme::medium)
                               .cut()
                               .maxWidth(240); // the cross beside it stays on the chip
        Elements inside{press(label)
                            .look({.radius = 17})
                            .padding({14, 0, removable ? 4 : 14, 0})
                            .height(34)
                            .role(Role::radio, usual)
                            .onTap(choose)};
        // The cross is a press of its own beside the label, not inside it, so tapping it doesn't
        // also choose the default.
        if (removable)
            inside.push_back(press(icon("close", 16, theme::secondary))
                                 .look({.radius = 12})
                                 .padding(4)
                                 .room(4)
                                 .tip(tr("Remove {name}", {{"name", name}}))
                                 .onTap([this, name] { return removePerson(name); }));
        const Look look{.fill = usual ? theme::indigo : theme::field,
                        .border = usual ? theme::violet : theme::line,
                        .radius = 18};
        return box(row(std::move(inside)).gap(0).padding({0, 0, removable ? 6 : 0, 0}))
            .look(look)
            .height(36)
            .key(name);
    }

    Task<> addPerson() {
        const auto typed =
            co_await shown(promptText({.title = tr("Add technician"), .label = tr("Name\4person")}));
        const QString name = typed.value_or(QString()).trimmed();
        // A dismissed dialog arrives here as an empty name, just like blanks. The permission comes
        // last, so it is asked for only when there is a new name to add. Names are compared with
        // their case.
        if (name.isEmpty() || store->settings.technicians.contains(name) || !allowed(Permission::prices))
            co_return;
        changeSettings([&](AppSettings& s) {
            s.technicians << name;
            if (s.defaultTechnician.isEmpty()) s.defaultTechnician = name;
        });
    }

    // Whether this person may go now; a short message says why not.
    static bool mayRemove(const QString& name) {
        if (store->lockEnabled() && isLastOwner(name)) {
            snack(tr("The last owner with a PIN cannot be removed."));
            return false;
        }
        // Removing somebody with a profile also deletes their PIN and permissions, which takes an
        // owner on top of the right that a bare name needs.
        const bool hasProfile = store->profileOf(name);
        return hasProfile ? allowedAsOwner() && allowed(Permission::prices) : allowed(Permission::prices);
    }

    Task<> removePerson(QString name) {
        if (!mayRemove(name)) co_return;
        const bool yes = co_await shown(confirm(
            {.title = tr("Remove {name}?", {{"name", name}}),
             .message = tr("Their PIN and permissions are removed too. Jobs and sales keep their name."),
             .confirmLabel = tr("Remove"),
             .destructive = true}));
        // Checked before the question, so that nobody confirms what is then refused, and again
        // here, as the lock, the owners or who is signed in may differ by now.
        if (!yes || !mayRemove(name)) co_return;
        changeSettings([&](AppSettings& s) {
            s.technicians.removeAll(name);
            s.staff.remove(name);
            // Runs after the name has left the list, so value(0) is the first who remains, or an
            // empty text if nobody does. With A and B and A as the default, removing A makes B the
            // default.
            if (s.defaultTechnician == name) s.defaultTechnician = s.technicians.value(0);
        });
    }
};

} // namespace

Element techniciansPanel() { return view<TechniciansPanel>(); }
