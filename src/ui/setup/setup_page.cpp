/*
 * Draws the setup screen and stores its answers in one edit at the end. The form holds the
 * settings being typed; the country, the sample data tick and whether errors show are kept beside
 * it, so whatever changes them has to call refresh(). Each build reads both, which keeps the
 * receipt preview and the format sample in step with the answers. finish() checks the form, then
 * the country, and only then lets setUp() write.
 */
#include "ui/setup/setup_page.h"
#include "data/demo_data.h"
#include "data/edit.h"
#include "models/format.h"
#include "network/shop_link.h"
#include "ui/kit/controls.h"
#include "ui/kit/drawing.h"
#include "ui/kit/labels.h"
#include "ui/kit/picker.h"
#include "ui/kit/switches.h"
#include "ui/setup/receipt_preview.h"
#include "ui/shop/country_picker.h"
#include "ui/shop/languages.h"
#include "ui/shop/logo_picker.h"
#include "ui/shop/shop_network.h"

QString formatSample(const CountryPreset& country) {
    // The preset is applied to settings made just for this, so a country can be shown without
    // touching the store.
    AppSettings sample;
    sample.applyPreset(country);
    return Fmt::with(sample, [&] {
        const QStringList parts{fmtMoney(1234.5), fmtTax(country.taxRate), fmtDate(Time::now())};
        return parts.join("  ·  ");
    });
}

SetupPage::SetupPage()
    : country(presetFor(store->settings.countryCode)) {
    // Settings without a known country but with Danish kroner start with Denmark chosen.
    if (!country && store->settings.currency == "DKK") country = presetFor("DK");
    follow(*store, [this] {
        // The form takes over the stored values before the redraw, and keeps the fields that were
        // edited here. The chosen country isn't followed; it stays as picked on this page.
        form.follow(store->settings);
        refresh();
    });
}

QString SetupPage::registrationLabel() const {
    return country ? tr(country->registrationLabel) : tr("VAT no.");
}

Element SetupPage::build() {
    const auto content = column({welcome(), space(28), receiptDetails(), space(28), finishing()}).upTo(480);
    return scroll(column({content}).across(Across::center).padding(20, 36)).with(scroller);
}

Element SetupPage::welcome() {
    Elements all{
        column({productMark(76)}).across(Across::center),
        column({heading(tr("Welcome to Quelmo")).font(26, theme::extrabold, -0.6).align(Qt::AlignHCenter),
                space(6),
                text(tr("Set up your workshop. This takes a minute and you can change everything later in "
                        "Settings."))
                    .color(theme::secondary)
                    .align(Qt::AlignHCenter)}),
        space(4),
        form.needed(tr("Business name"), &AppSettings::businessName)
            .help(tr("Shown on your reports"))
            .name("business-name")
            .autofocus(),
        form.needed(tr("Your name"), &AppSettings::defaultTechnician)
            .help(tr("The technician on new jobs. Add your team later in Settings."))
            .name("your-name"),
        countryBox({.code = country ? country->code : QString(),
                    .country = country ? tr(country->country) : QString(),
                    .placeholder = tr("Choose…"),
                    .help = tr("Sets currency, tax and date and number formats"),
                    .error = showErrors && !country ? tr("Choose a country") : QString(),
                    .focus = countryFocus},
                   action([this] { return chooseCountry(); })),
    };
    // The sample needs a preset to format with, so it appears once a country is chosen and changes
    // with it.
    if (country)
        all.push_back(box(row({icon("payments", 20, theme::lavender), text(formatSample(*country)).grow()}))
                          .look({.fill = theme::field, .border = theme::line, .radius = 12})
                          .padding(14, 12)
                          .name("format-sample"));
    all.push_back(languagePicker());
    return column(std::move(all)).gap(20);
}

// The choices are built around the language that fits the chosen country, so they are made anew at
// each build.
Element SetupPage::languagePicker() {
    return form.picker(tr("App language"), &AppSettings::language,
                       languagesAfter(automaticLanguage(country ? country->code : QString())));
}

Element SetupPage::receiptDetails() {
    const bool danish = country && country->code == "DK";
    // Address and city may go in empty, as receiptPreview() drops empty lines. Phone and
    // registration number are tested below because their label would keep the line from being
    // empty.
    ReceiptPreview receipt{.name = form->businessName, .lines = {form->address, form->city}};
    if (!form->phone.isEmpty()) receipt.lines << tr("Phone {number}", {{"number", form->phone}});
    if (!form->registrationNo.isEmpty()) receipt.lines << registrationLabel() + " " + form->registrationNo;
    return column({
                      column({heading(tr("On your receipts")).font(18, theme::bold, -0.3),
                              caption(tr(
                                  "Optional. Customers see this at the top of every receipt and invoice."))}),
                      form.input(tr("Street address"), &AppSettings::address),
                      form.input(tr("Postcode and city"), &AppSettings::city),
                      row({form.input(tr("Phone"), &AppSettings::phone).grow(),
                           form.input(registrationLabel(), &AppSettings::registrationNo).grow()}),
                      form.input(danish ? tr("MobilePay number") : tr("Mobile payment number"),
                                 &AppSettings::mobilePayNumber),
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
        checkBox(tr("Add sample customers and jobs to explore"),
                 tr("Fictional data you can remove in Settings"), sampleData, tick)
            .enabled(store->customers.empty())
            .name("sample-data"),
        filledButton(tr("Open my workshop"), [this] { finish(); }).height(50).name("finish-setup"),
    };
    // Appears after the first try to finish and goes once everything is filled in. isSound() only
    // looks, while check() would also move the focus and ask for another redraw.
    if (showErrors && (!country || !form.isSound()))
        all.push_back(text(tr("Fill in the fields marked in red above first."))
                          .color(theme::amber)
                          .align(Qt::AlignHCenter));
    if (shopLink)
        all.push_back(textButton(
            tr("Join my shop"), [] { return joinMyShop(); }, "qr_code_scanner"));
    all.push_back(row({icon("lock_outline", 14, theme::secondary),
                       text(tr("Your data stays on this device.")).font(12).color(theme::secondary)})
                      .gap(6)
                      .along(Along::center));
    return column(std::move(all)).gap(16);
}

Task<> SetupPage::chooseCountry() {
    const CountryPreset* chosen = co_await shown(pickCountry(country ? country->code : QString()));
    // No choice means the picker was dismissed, and the earlier country stays. The page keeps the
    // pointer itself, so the preset has to outlive it.
    if (!chosen) co_return;
    country = chosen;
    refresh();
}

void SetupPage::finish() {
    // Set before form.check(), which calls refresh(): that redraw then marks a missing country
    // together with the wrong fields.
    showErrors = true;
    if (!form.check()) return;
    // The country isn't a field of the form, so check() can't lead there; its box is scrolled into
    // view and focused here. The fields come first, as check() has focused a wrong one before this
    // line is reached.
    if (!country) return scroller.reveal("country"), countryFocus.take();
    edit([this](AppStore& shop) { setUp(shop); });
}

void SetupPage::setUp(AppStore& shop) const {
    AppSettings& settings = shop.settings;
    // Must come first: the name read below may just have been typed. It writes only what was
    // edited and throws if a field is wrong. The country must be set by now, which finish() makes
    // sure of.
    form.saveTo(settings);
    settings.setupDone = true;
    // The default technician also has to be in the list of technicians, and goes to its front
    // unless already there.
    if (const QString name = settings.defaultTechnician; !settings.technicians.contains(name))
        settings.technicians.prepend(name);
    settings.applyPreset(*country);
    // Looks at the customers again, as some may have arrived since the box was ticked.
    if (sampleData && shop.customers.empty()) loadDemoData(shop);
}
