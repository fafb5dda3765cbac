#include "models/format.h"
#include "ui/kit/messages.h"
#include "ui/settings/allowed.h"
#include "ui/settings/country_picker.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

namespace {

template <NamedEnum E> Choices<E> examples() {
    Choices<E> all;
    for (const E value : allOf<E>()) all.push_back({value, englishLabel(value)});
    return all;
}

Choices<QString> currencyChoices() {
    Choices<QString> all;
    for (const CurrencyInfo& one : currencies()) all.push_back({one.code, one.code + " · " + one.name});
    return all;
}

class RegionPanel : public View {
public:
    explicit RegionPanel(std::function<void()> reload)
        : reload(std::move(reload)) {
        follow(*store);
    }

private:
    Element build() override {
        const AppSettings& settings = store->settings;
        return settingsPanel(
            tr("Region, currency and tax"),
            {countryBox({.code = settings.countryCode,
                         .country = settings.countryName.isEmpty() ? tr("Not set") : settings.countryName,
                         .help = tr("Choosing a country fills in everything below")},
                        action([this] { return chooseCountry(); })),
             currencyRows(), taxRows(), formatRows(), preview(),
             note(tr("Existing jobs keep the tax rate they were created with."))});
    }

    Element currencyRows() {
        const auto choose = [this](const QString& code) {
            changeSettings([&](AppSettings& s) { s.applyCurrency(code); });
            symbol.set(store->settings.currencySymbol);
        };
        const QString example = store->settings.symbolBefore ? "£1,234.50" : "1.234,50 kr.";
        return column(
                   {pairOf(picker(tr("Currency"), store->settings.currency, currencyChoices(), choose),
                           settingField(tr("Currency symbol"), symbol, &AppSettings::currencySymbol)),
                    settingSwitch(tr("Symbol before the amount"),
                                  tr("e.g. {example}", {{"example", example}}), &AppSettings::symbolBefore)})
            .gap(12);
    }

    Element taxRows() {
        const QString tax = store->settings.taxLabel();
        const auto setName = [](AppSettings& s, const QString& typed) {
            s.taxName = typed.isEmpty() ? "Tax" : typed;
        };
        const auto setRate = [](AppSettings& s, const QString& typed) { s.taxRate = parseNum(typed); };
        const QString explanation =
            store->settings.pricesIncludeTax
                ? tr("You enter final prices; the report shows the {tax} contained in them.", {{"tax", tax}})
                : tr("You enter prices before tax; {tax} is added on top.", {{"tax", tax}});
        return column({pairOf(settingField(tr("Tax name (VAT, GST, Sales tax…)"), taxName, setName),
                              settingField(tr("Standard rate %"), taxRate, setRate)),
                       settingSwitch(tr("Prices include {tax}", {{"tax", tax}}), explanation,
                                     &AppSettings::pricesIncludeTax)})
            .gap(12);
    }

    Element formatRows() {
        const auto setLabel = [](AppSettings& s, const QString& typed) {
            s.registrationLabel = typed.isEmpty() ? "Reg. no." : typed;
        };
        return column(
                   {pairOf(settingPicker(tr("Number format"), examples<NumberStyle>(),
                                         &AppSettings::numberStyle),
                           settingPicker(tr("Date format"), examples<DateStyle>(), &AppSettings::dateStyle)),
                    settingSwitch(tr("24-hour clock"), {}, &AppSettings::clock24),
                    pairOf(settingField(tr("Business registration label (CVR, VAT no., EIN…)"),
                                        registrationLabel, setLabel),
                           settingField(tr("Job number prefix"), jobPrefix, &AppSettings::jobPrefix))})
            .gap(12);
    }

    static Element preview() {
        const auto one = [](const QString& label, const QString& value) {
            return column({text(label.toUpper()).font(10.5, theme::semibold, 1).color(theme::secondary),
                           text(value).weight(theme::bold)})
                .minWidth(110);
        };
        const AppSettings& settings = store->settings;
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

    Task<> chooseCountry() {
        const CountryPreset* chosen = co_await shown(pickCountry(store->settings.countryCode));
        if (!chosen) co_return;
        changeSettings([&](AppSettings& s) { s.applyPreset(*chosen); }, {.needs = Permission::prices});
        reload();
        snack(tr("Using {country}: {currency}, {tax} {rate}%. Adjust anything below.",
                 {{"country", chosen->country},
                  {"currency", chosen->currency},
                  {"tax", chosen->taxLabel()},
                  {"rate", fmtNum(chosen->taxRate)}}));
    }

    const std::function<void()> reload;
    FieldText symbol{store->settings.currencySymbol}, taxName{store->settings.taxName},
        taxRate{fmtNum(store->settings.taxRate)}, registrationLabel{store->settings.registrationLabel},
        jobPrefix{store->settings.jobPrefix};
};

} // namespace

Element regionPanel(std::function<void()> reload) { return view<RegionPanel>(std::move(reload)); }
