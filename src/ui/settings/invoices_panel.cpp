/*
 * Edits what is printed on invoices and quotes, the label size and the list of payment methods.
 * Simple values are bound to the settings through form, while the method list has its own chips
 * whose add and remove go through changeSettings. The list keeps at least one entry, which both
 * the drawing and the removal look after.
 */
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

namespace {

Choices<LabelSize> labelSizes() {
    Choices<LabelSize> all;
    for (const LabelSize size : allOf<LabelSize>()) all.push_back({size, englishLabel(size)});
    return all;
}

class InvoicesPanel : public SettingsView {
    Element build() override {
        const QString next =
            store->formatNumber(NumberKind::invoice, store->settings.nextInvoiceNumber, Time::now());
        return settingsPanel(
            tr("Invoices, payments and labels"),
            {pairOf(prefixInput(tr("Invoice number prefix"), &AppSettings::invoicePrefix),
                    form.input(tr("Payment terms (days)"), &AppSettings::paymentTermsDays, wholeDays)),
             pairOf(form.input(tr("Quotes valid for (days)"), &AppSettings::quoteValidDays, wholeDays),
                    form.picker(tr("Label size"), &AppSettings::labelSize, labelSizes())),
             exactInput(tr("Payment details on invoices"), &AppSettings::paymentInfo)
                 .help(tr("Bank account, IBAN, mobile payment…"))
                 .lines(3),
             column({note(tr("Payment methods")), wrap(methods())}).gap(8),
             note(tr("Next invoice: {number}", {{"number", next}}))});
    }

    Elements methods() {
        const QStringList& names = store->settings.paymentMethods;
        Elements chips = each(names, [&](const QString& name) {
            // The last method is drawn as a plain pill without a remove button.
            if (names.size() == 1) return Element(pill(name, theme::raised, theme::white).height(34));
            return removableChip(name, tr("Remove {name}", {{"name", name}}), [name] { remove(name); });
        });
        chips.push_back(chip(
            tr("Add"), [this] { return add(); }, "add"));
        return chips;
    }

    // The size is checked again at the moment of the change, because the list can have become
    // shorter since the chip was drawn. A name that is already gone changes nothing, as removeOne
    // then finds no match.
    static void remove(const QString& name) {
        changeSettings([&](AppSettings& s) {
            if (s.paymentMethods.size() > 1) s.paymentMethods.removeOne(name);
        });
    }
    // A cancelled prompt gives no value, which becomes an empty name and ends here just like blank
    // input. The comparison is exact, so "cash" can be added beside "Cash".
    Task<> add() {
        const auto typed =
            co_await shown(promptText({.title = tr("Add payment method"), .label = tr("Name")}));
        const QString name = typed.value_or(QString()).trimmed();
        if (name.isEmpty() || store->settings.paymentMethods.contains(name)) co_return;
        changeSettings([&](AppSettings& s) { s.paymentMethods << name; }, {.needs = Permission::prices});
    }
};

} // namespace

Element invoicesPanel() { return view<InvoicesPanel>(); }
