/*
 * Edits the limits that trigger job warnings and the standard fees for call-outs, travel,
 * diagnosis and return shipping. The amounts are bound to the settings as optional numbers, where
 * an empty field switches the rule or fee off. Two sets of label parameters, one for tax and one
 * for money, are worked out first, so that the labels state the currency and whether tax is
 * included.
 */
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

namespace {

class RepairRulesPanel : public SettingsView {
    Element build() override {
        const AppSettings& settings = store->settings;
        // Also used inside the money note. With prices that include tax and the label "VAT", a fee
        // label ends in "incl. VAT". The deposit limit doesn't use that note, because it is
        // compared with the job total including tax whichever way prices are typed.
        const Params tax{{"tax", settings.taxLabel()}};
        // Fees are typed as the shop's prices are.
        const Params money{
            {"currency", settings.currency},
            {"note", settings.pricesIncludeTax ? tr("incl. {tax}", tax) : tr("excl. {tax}", tax)}};
        // The travel rate is one stored number under two possible labels. The switch for miles
        // decides whether it reads as per mile or per km.
        return settingsPanel(
            tr("Warnings and call-outs"),
            {note(tr("Jobs show a warning when a part is priced below cost, when a device comes back under "
                     "warranty, and for the rules below.")),
             pairOf(form.numberOrNone(tr("Minimum margin on a job (%)"), &AppSettings::minMarginPercent)
                        .help(tr("Empty = no margin warning")),
                    form.numberOrNone(tr("Ask for a deposit from ({currency})", money),
                                      &AppSettings::depositAbove)
                        .help(tr("Job total incl. {tax}; empty = never", tax)),
                    longLabels),
             halfWidth(form.numberOrNone(tr("Deposit (% of the total)"), &AppSettings::depositPercent)),
             pairOf(
                 form.numberOrNone(tr("Call-out fee ({currency}, {note})", money), &AppSettings::calloutFee),
                 form.numberOrNone(settings.miles ? tr("Travel per mile ({currency}, {note})", money)
                                                  : tr("Travel per km ({currency}, {note})", money),
                                   &AppSettings::mileageRate),
                 longLabels),
             form.numberOrNone(tr("Diagnosis fee when a quote is declined ({currency}, {note})", money),
                               &AppSettings::diagnosisFee)
                 .help(tr("Empty = nothing is charged when the customer says no")),
             form.numberOrNone(tr("Return shipping for mail-in repairs ({currency}, {note})", money),
                               &AppSettings::returnShippingFee)
                 .help(tr("Added to repairs received by post; empty = none")),
             form.turn(tr("Distances in miles"), {}, &AppSettings::miles),
             note(tr("Add them to a job on the Repair tab: Add › Call-out and travel."))});
    }
};

} // namespace

Element repairRulesPanel() { return view<RepairRulesPanel>(); }
