#include "ui/setup/setup_page.h"
#include "data/demo_data.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/frame/data_lock.h"
#include "ui/kit/controls.h"
#include "ui/kit/drawing.h"
#include "ui/kit/labels.h"
#include "ui/kit/picker.h"
#include "ui/kit/switches.h"
#include "ui/settings/country_picker.h"
#include "ui/settings/languages.h"
#include "ui/settings/logo_picker.h"
#include "ui/setup/receipt_preview.h"

QString formatSample(const CountryPreset& country) {
    AppSettings sample;
    sample.applyPreset(country);
    return Fmt::with(sample, [&] {
        const QStringList parts{fmtMoney(1234.5), fmtTax(country.taxRate), fmtDate(Time::now())};
        return parts.join("  ·  ");
    });
}

SetupPage::SetupPage()
    : business(store->settings.businessName)
    , technician(store->settings.defaultTechnician)
    , address(store->settings.address)
    , city(store->settings.city)
    , phone(store->settings.phone)
    , registrationNo(store->settings.registrationNo)
    , mobilePay(store->settings.mobilePayNumber)
    , language(store->settings.language)
    , country(presetFor(store->settings.countryCode)) {
    if (!country && store->settings.currency == "DKK") country = presetFor("DK");
    follow(*store);
}

bool SetupPage::isComplete() const { return !business.isBlank() && !technician.isBlank() && country; }

QString SetupPage::registrationLabel() const {
    return country ? tr(country->registrationLabel) : tr("VAT no.");
}

Element SetupPage::build() {
    const auto content = column({welcome(), space(28), receiptDetails(), space(28), finishing()}).upTo(480);
    return scroll(column({content}).across(Across::center).padding(20, 36)).with(scroller);
}

Element SetupPage::welcome() {
    const auto required = [&](const FieldText& text) {
        return showErrors && text.isBlank() ? tr("Required") : "";
    };
    const auto rebuild = [this](const QString&) { refresh(); };
    Elements all{
        column({productMark(76)}).across(Across::center),
        column({text(tr("Welcome to Quelmo")).font(26, theme::extrabold, -0.6).align(Qt::AlignHCenter),
                space(6),
                text(tr("Set up your workshop. This takes a minute and you can change everything later in "
                        "Settings."))
                    .color(theme::secondary)
                    .align(Qt::AlignHCenter)}),
        space(4),
        field(tr("Business name"), business)
            .help(tr("Shown on your reports"))
            .error(required(business))
            .name("business-name")
            .autofocus()
            .onChange(rebuild),
        field(tr("Your name"), technician)
            .help(tr("The technician on new jobs. Add your team later in Settings."))
            .error(required(technician))
            .name("your-name")
            .onChange(rebuild),
        countryBox({.code = country ? country->code : QString(),
                    .country = country ? country->country : QString(),
                    .placeholder = tr("Choose…"),
                    .help = tr("Sets currency, tax and date and number formats"),
                    .error = showErrors && !country ? tr("Choose a country") : QString()},
                   action([this] { return chooseCountry(); })),
    };
    if (country)
        all.push_back(box(row({icon("payments", 20, theme::lavender), text(formatSample(*country)).grow()}))
                          .look({.fill = theme::field, .border = theme::line, .radius = 12})
                          .padding(14, 12)
                          .name("format-sample"));
    all.push_back(languagePicker());
    return column(std::move(all)).gap(20);
}

Element SetupPage::languagePicker() {
    return picker(tr("App language"), language,
                  languagesAfter(automaticLanguage(country ? country->code : QString())),
                  [this](const QString& code) {
                      language = code;
                      refresh();
                  });
}

Element SetupPage::receiptDetails() {
    const auto rebuild = [this](const QString&) { refresh(); };
    const bool danish = country && country->code == "DK";
    ReceiptPreview receipt{.name = business.text().trimmed()};
    receipt.lines << address.text().trimmed() << city.text().trimmed();
    if (!phone.isBlank()) receipt.lines << tr("Phone {number}", {{"number", phone.text().trimmed()}});
    if (!registrationNo.isBlank())
        receipt.lines << registrationLabel() + " " + registrationNo.text().trimmed();
    return column({
                      column({text(tr("On your receipts")).font(18, theme::bold, -0.3),
                              caption(tr(
                                  "Optional. Customers see this at the top of every receipt and invoice."))}),
                      field(tr("Street address"), address).onChange(rebuild),
                      field(tr("Postcode and city"), city).onChange(rebuild),
                      row({field(tr("Phone"), phone).onChange(rebuild).grow(),
                           field(registrationLabel(), registrationNo).onChange(rebuild).grow()}),
                      field(danish ? tr("MobilePay number") : tr("Mobile payment number"), mobilePay),
                      logoPicker(),
                      receiptPreview(std::move(receipt)),
                  })
        .gap(16);
}

Element SetupPage::finishing() {
    const auto tick = [this](bool on) {
        sampleData = on;
        refresh();
    };
    Elements all{
        column({checkBox(tr("Add sample customers and jobs to explore"), sampleData, tick)
                    .enabled(store->customers.empty())
                    .name("sample-data"),
                padded({30, 0, 0, 0}, caption(tr("Fictional data you can remove in Settings")))}),
        filledButton(tr("Open my workshop"), [this] { finish(); }).height(50).name("finish-setup"),
    };
    if (showErrors && !isComplete())
        all.push_back(text(tr("Fill in the fields marked in red above first."))
                          .color(0xFFFFA94D)
                          .align(Qt::AlignHCenter));
    all.push_back(row({icon("lock_outline", 14, theme::secondary),
                       text(tr("Your data stays on this device.")).font(12).color(theme::secondary)})
                      .gap(6)
                      .along(Along::center));
    return column(std::move(all)).gap(16);
}

Task<> SetupPage::chooseCountry() {
    const CountryPreset* chosen = co_await shown(pickCountry(country ? country->code : QString()));
    if (!chosen) co_return;
    country = chosen;
    refresh();
}

void SetupPage::showMissing() {
    showErrors = true;
    refresh();
    if (business.isBlank())
        scroller.reveal("business-name"), business.focus();
    else if (technician.isBlank())
        scroller.reveal("your-name"), technician.focus();
    else
        scroller.reveal("country");
}

void SetupPage::finish() {
    if (!isComplete()) return showMissing();
    edit([this](AppStore& shop) { setUp(shop); });
}

void SetupPage::setUp(AppStore& shop) const {
    AppSettings& settings = shop.settings;
    const QString name = technician.text().trimmed();
    settings.businessName = business.text().trimmed();
    settings.defaultTechnician = name;
    settings.language = language;
    settings.setupDone = true;
    if (!settings.technicians.contains(name)) settings.technicians.prepend(name);
    settings.applyPreset(*country);
    settings.address = address.text().trimmed();
    settings.city = city.text().trimmed();
    settings.phone = phone.text().trimmed();
    settings.registrationNo = registrationNo.text().trimmed();
    settings.mobilePayNumber = mobilePay.text().trimmed();
    if (sampleData && shop.customers.empty()) loadDemoData(shop);
}
