/*
 * Edits the country, currency, tax and number formats of the shop, with a preview of the result.
 * Choosing a country applies a whole preset to the settings, after which the fields can be
 * adjusted one by one. The tax name and registration label are shown translated but stored in
 * English when they match a preset. The preview is made with the app's own formatting functions,
 * so it shows the effect of the stored settings.
 */
#include "models/format.h"
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"
#include "ui/shop/country_picker.h"

namespace {

// Offers every value of an enum under its English label. The number and date format pickers share
// it.
template <NamedEnum E> Choices<E> examples() {
    Choices<E> all;
    for (const E value : allOf<E>()) all.push_back({value, englishLabel(value)});
    return all;
}

// The code is what gets stored. The text beside it joins the code and the translated name, as in
// "EUR · Euro".
Choices<QString> currencyChoices() {
    Choices<QString> all;
    for (const CurrencyInfo& one : currencies()) all.push_back({one.code, one.code + " · " + tr(one.name)});
    return all;
}

// What these are called is kept in English, so that each paper says it in its own language.
QString keptName(const QString& typed, QString CountryPreset::*name, const char* usual) {
    const QString text = typed.trimmed();
    const auto& all = countryPresets();
    // Matches the typed text with the preset names both in English and in the current language.
    // The comparison is exact, including upper and lower case.
    const auto known = std::ranges::find_if(
        all, [&](const CountryPreset& one) { return one.*name == text || tr(one.*name) == text; });
    // Empty text gives the usual name, an unknown name is kept as typed, and a known one becomes
    // its English form. If tr turns "VAT" into "Moms", then typing "Moms" stores "VAT".
    return text.isEmpty() ? usual : known == all.end() ? text : (*known).*name;
}
// The way back from keptName for showing a stored name. A name the shop made up has no translation
// and comes out unchanged.
QString translated(const QString& name) { return tr(name); }
QString keptTaxName(const QString& typed) { return keptName(typed, &CountryPreset::taxName, "Tax"); }
QString keptRegistration(const QString& typed) {
    return keptName(typed, &CountryPreset::registrationLabel, "Reg. no.");
}

// The rows are built by separate methods and all read the same settings, so applying a preset
// shows up in each of them at the next build.
class RegionPanel : public SettingsView {
    Element build() override {
        const AppSettings& settings = store->settings;
        return settingsPanel(
            tr("Region, currency and tax"),
            {countryBox({.code = settings.countryCode,
                         .country = settings.countryName.isEmpty() ? tr("Not set") : tr(settings.countryName),
                         .help = tr("Choosing a country fills in everything below")},
                        action([this] { return chooseCountry(); })),
             currencyRows(), taxRows(), formatRows(), preview(),
             note(tr("Existing jobs keep the tax rate they were created with."))});
    }

    Element currencyRows() {
        // Goes through applyCurrency instead of binding the field as the other pickers do, so the
        // settings themselves decide what belongs to a change of currency.
        const auto choose = [](const QString& code) {
            changeSettings([&](AppSettings& s) { s.applyCurrency(code); });
        };
        // A fixed sample that depends on the position of the symbol alone. It does not follow the
        // shop's currency or number format, which the preview does.
        const QString example = store->settings.symbolBefore ? "£1,234.50" : "1.234,50 kr.";
        return column({pairOf(picker(tr("Currency"), store->settings.currency, currencyChoices(), choose),
                              form.input(tr("Currency symbol"), &AppSettings::currencySymbol)),
                       form.turn(tr("Symbol before the amount"), tr("e.g. {example}", {{"example", example}}),
                                 &AppSettings::symbolBefore)})
            .gap(12);
    }

    Element taxRows() {
        // The shop's own name for the tax is put into the texts around the switch, so they change
        // together with the tax name field.
        const QString tax = store->settings.taxLabel();
        // The same number means different things on the two sides of this switch. At a rate of
        // 25%, an entered 125 contains 25 of tax when prices include it, while an entered 100
        // becomes 125 when they do not.
        const QString explanation =
            store->settings.pricesIncludeTax
                ? tr("You enter final prices; the report shows the {tax} contained in them.", {{"tax", tax}})
                : tr("You enter prices before tax; {tax} is added on top.", {{"tax", tax}});
        return column({pairOf(exactInput(tr("Tax name"), &AppSettings::taxName, translated, keptTaxName)
                                  .help(tr("e.g. VAT, GST or Sales tax")),
                              form.input(tr("Standard rate %"), &AppSettings::taxRate)),
                       form.turn(tr("Prices include {tax}", {{"tax", tax}}), explanation,
                                 &AppSettings::pricesIncludeTax)})
            .gap(12);
    }

    // The registration label uses the same pair of functions as the tax name: translated for
    // showing, kept in English for storing.
    Element formatRows() {
        return column({pairOf(form.picker(tr("Number format"), &AppSettings::numberStyle,
                                          examples<NumberStyle>()),
                              form.picker(tr("Date format"), &AppSettings::dateStyle, examples<DateStyle>())),
                       form.turn(tr("24-hour clock"), {}, &AppSettings::clock24),
                       pairOf(exactInput(tr("Business registration label"), &AppSettings::registrationLabel,
                                         translated, keptRegistration)
                                  .help(tr("e.g. CVR, VAT no. or EIN")),
                              prefixInput(tr("Job number prefix"), &AppSettings::jobPrefix))})
            .gap(12);
    }

    // Reads the settings afresh at each build. The amount 1234.5 has both thousands and decimals,
    // so both separators can be seen.
    static Element preview() {
        const auto one = [](const QString& label, const QString& value) {
            return column({text(label.toUpper()).font(10.5, theme::semibold, 1).color(theme::secondary),
                           text(value).weight(theme::bold)})
                .minWidth(110);
        };
        const AppSettings& settings = store->settings;
        // Taken once, so the date and the job number are formatted from the same moment.
        const Time now = Time::now();
        return box(wrap({one(tr("Price"), fmtMoney(1234.5)), one(tr("Tax"), fmtTax(settings.taxRate)),
                         one(tr("Date"), fmtDateTime(now)),
                         one(tr("Next job"),
                             store->formatNumber(NumberKind::job, settings.nextJobNumber, now))})
                       .gap(28, 12))
            .look({.fill = theme::field, .border = theme::line, .radius = 14})
            .padding(16, 14)
            .name("format-preview");
    }

    // The picker gives a null pointer when no country was chosen, and then nothing changes.
    Task<> chooseCountry() {
        const CountryPreset* chosen = co_await shown(pickCountry(store->settings.countryCode));
        if (!chosen) co_return;
        // The preset replaces the region fields in a single change, including those adjusted by
        // hand before. The message afterwards takes its values from the preset.
        changeSettings([&](AppSettings& s) { s.applyPreset(*chosen); }, {.needs = Permission::prices});
        snack(tr("Using {country}: {currency}, {tax} {rate}%. Adjust anything below.",
                 {{"country", tr(chosen->country)},
                  {"currency", chosen->currency},
                  {"tax", chosen->taxLabel()},
                  {"rate", fmtNum(chosen->taxRate)}}));
    }
};

} // namespace

Element regionPanel() { return view<RegionPanel>(); }
