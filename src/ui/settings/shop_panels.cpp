#include "data/getting_started.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"
#include "ui/shop/languages.h"
#include "ui/shop/logo_picker.h"
#include "ui/shop/open.h"

namespace {

class BusinessPanel : public SettingsView {
    static QString reviewError() {
        const AppSettings& settings = store->settings;
        if (settings.reviewUrl.isEmpty() || settings.reviewLink()) return {};
        return settings.reviewLinkTooLong()
                   ? tr("This link is too long for a QR code. Use the short link from your Google Business "
                        "Profile.")
                   : tr("This is not a link that starts with https://. No QR code is printed.");
    }
    Element build() override {
        return settingsPanel(
            tr("Business (shown on reports)"),
            {pairOf(form.input(tr("Business name"), &AppSettings::businessName),
                    form.input(store->settings.registrationTitle(), &AppSettings::registrationNo)),
             pairOf(form.input(tr("Street address"), &AppSettings::address),
                    form.input(tr("Postcode and city"), &AppSettings::city)),
             pairOf(form.input(tr("Phone"), &AppSettings::phone),
                    form.input(tr("Email"), &AppSettings::email)),
             form.input(tr("Website"), &AppSettings::website),
             form.input(tr("Review link"), &AppSettings::reviewUrl)
                 .help(tr("Paste the link to your Google review page. A QR code is printed on receipts."))
                 .error(reviewError())
                 .name("review-link"),
             logoPicker()});
    }
};

class LanguagePanel : public SettingsView {
    Element build() override {
        const auto documentLanguage = [this](const QString& code) {
            L10n::ensure(code);
            form.set(&AppSettings::documentLanguage, code);
        };
        return settingsPanel(
            tr("Language"),
            {pairOf(form.picker(tr("App language"), &AppSettings::language,
                                languagesAfter(automaticLanguage(store->settings.countryCode))),
                    picker(tr("Documents and messages"), form->documentLanguage,
                           languagesAfter(tr("Same as the app")), documentLanguage)),
             note(tr(
                 "Used for receipts, quotes, invoices, reports and messages. A customer can have their own "
                 "language."))});
    }
};

// Once somebody has put the card away.
Element gettingStartedRow() {
    const AppSettings& settings = store->settings;
    if (!settings.gettingStartedDismissed && !settings.hideGetReady) return {};
    if (!canOpenPage(todayPage)) return {};
    const auto showAgain = [] {
        changeSettings(showGettingStartedAgain);
        snack(tr("Getting started is back on Today"));
    };
    return listRow({.title = tr("Show getting started again"),
                    .subtitle = tr("Puts the getting-started card back on Today."),
                    .trailing = icon("chevron_right", 20, theme::secondary)})
        .name("show-getting-started")
        .onTap(showAgain);
}

class DisplayPanel : public SettingsView {
    Element build() override {
        return settingsPanel(
            tr("Display\4how the program looks"),
            {form.turn(tr("Larger text"), tr("Makes all text about 15% bigger on this device."),
                       &AppSettings::largeText),
             gettingStartedRow()});
    }
};

} // namespace

Element businessPanel() { return view<BusinessPanel>(); }
Element languagePanel() { return view<LanguagePanel>(); }
Element displayPanel() { return view<DisplayPanel>(); }
