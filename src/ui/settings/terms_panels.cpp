/*
 * Holds two settings panels: one edits the warranty days and report terms through form controls,
 * the other keeps the list of check-in terms. That list lives only in the store; its rows carry
 * the index and text they were built with. Adding, changing and removing wait for a dialog and
 * then write with changeSettings(), and the last two first compare the row with the store.
 */
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

namespace {

class WarrantyPanel : public SettingsView {
    Element build() override {
        return settingsPanel(
            tr("Warranty and report terms"),
            {halfWidth(
                 form.input(tr("Default warranty (days)"), &AppSettings::defaultWarrantyDays, wholeDays)),
             exactInput(tr("Terms printed on reports"), &AppSettings::reportTerms).lines(4, 10)});
    }
};

// What the customer accepts at check-in.
class IntakeTermsPanel : public View {
public:
    IntakeTermsPanel() { follow(*store); }

private:
    Element build() override {
        const QStringList& terms = store->settings.intakeTerms;
        Elements rows;
        for (int i = 0; i < terms.size(); ++i) rows.push_back(termRow(i, terms[i]));
        // Offered only for an empty list, as useStandard() replaces whatever is there.
        if (terms.isEmpty()) rows.push_back(row({textButton(tr("Use the standard terms"), useStandard)}));
        return settingsPanel(
            tr("Check-in terms"),
            {note(tr("Ticked at check-in and printed on the repair receipt above the customer's signature.")),
             column(std::move(rows)).gap(4)},
            flush(textButton(
                tr("Add"), [this] { return add(); }, "add")));
    }

    Element termRow(int index, const QString& term) {
        const auto words = press(row({icon("check_box", 20, theme::secondary), text(term).font(13.5).grow()}))
                               .looks({.radius = 12}, {.fill = 0x0AFFFFFF, .radius = 12})
                               .padding(0, 8)
                               .reach(10)
                               .onTap([this, index, term] { return change(index, term); });
        const auto cross = iconButton(
            "close", tr("Remove"), [this, term] { return remove(term); }, theme::secondary);
        return row({column({words}).grow(), cross});
    }

    static void useStandard() {
        changeSettings([](AppSettings& s) {
            // Clearing first keeps a second tap from doubling the list. The terms are stored as
            // plain texts, so from then on they are edited like those somebody typed.
            s.intakeTerms.clear();
            for (const QString& term : AppSettings::builtInIntakeTerms()) s.intakeTerms << trLabel(term);
        });
    }

    Task<QString> ask(QString title, QString before) {
        const auto typed = co_await shown(promptText(
            {.title = title, .label = tr("The customer accepts…"), .initial = before, .maxLines = 3}));
        // A dismissed dialog and a blank text both come back empty, and the callers do nothing
        // then. Emptying a term while editing therefore doesn't remove it.
        co_return typed.value_or(QString()).trimmed();
    }
    Task<> add() {
        const QString term = co_await shown(ask(tr("Add check-in term"), {}));
        if (!term.isEmpty())
            changeSettings([&](AppSettings& s) { s.intakeTerms << term; }, {.needs = Permission::prices});
    }
    Task<> change(int index, QString before) {
        const QString term = co_await shown(ask(tr("Edit check-in term"), before));
        if (term.isEmpty()) co_return;
        // value() gives an empty text past the end, so a list that got shorter is noticed as well:
        // with index 2 and two terms left, the term that was tapped no longer matches. This has to
        // stay ahead of the write below, which uses the index directly.
        if (store->settings.intakeTerms.value(index) != before)
            co_return snack(tr("This was changed on another computer meanwhile. Nothing was stored."));
        changeSettings([&](AppSettings& s) { s.intakeTerms[index] = term; }, {.needs = Permission::prices});
    }
    Task<> remove(QString term) {
        const bool yes = co_await shown(confirm({.title = tr("Remove this check-in term?"),
                                                 .message = term,
                                                 .confirmLabel = tr("Remove"),
                                                 .destructive = true}));
        // Goes by the text, not the index, so it still finds the term when others were added or
        // removed meanwhile. Of two equal terms only the first is taken out.
        if (yes && store->settings.intakeTerms.contains(term))
            changeSettings([&](AppSettings& s) { s.intakeTerms.removeOne(term); },
                           {.needs = Permission::prices});
    }
};

} // namespace

Element warrantyPanel() { return view<WarrantyPanel>(); }
Element intakeTermsPanel() { return view<IntakeTermsPanel>(); }
