#include "ui/frame/pages.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/settings/editing.h"
#include "ui/settings/languages.h"
#include "ui/settings/logo_picker.h"
#include "ui/settings/panels.h"

namespace {

class BusinessPanel : public View {
public:
    BusinessPanel() { follow(*store); }

private:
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
            {pairOf(settingField(tr("Business name"), name, &AppSettings::businessName),
                    settingField(store->settings.registrationTitle(), registrationNo,
                                 &AppSettings::registrationNo)),
             pairOf(settingField(tr("Street address"), address, &AppSettings::address),
                    settingField(tr("Postcode and city"), city, &AppSettings::city)),
             pairOf(settingField(tr("Phone"), phone, &AppSettings::phone),
                    settingField(tr("Email"), email, &AppSettings::email)),
             settingField(tr("Website"), website, &AppSettings::website),
             settingField(tr("Review link"), review, &AppSettings::reviewUrl)
                 .help(tr("Paste the link to your Google review page. A QR code is printed on receipts."))
                 .error(reviewError())
                 .name("review-link"),
             logoPicker()});
    }
    FieldText name{store->settings.businessName}, registrationNo{store->settings.registrationNo},
        address{store->settings.address}, city{store->settings.city}, phone{store->settings.phone},
        email{store->settings.email}, website{store->settings.website}, review{store->settings.reviewUrl};
};

} // namespace

Element businessPanel() { return view<BusinessPanel>(); }

Element languagePanel() {
    const auto documentLanguage = [](const QString& code) {
        if (code == store->settings.documentLanguage) return;
        L10n::ensure(code);
        changeSettings([&](AppSettings& s) { s.documentLanguage = code; });
    };
    return settingsPanel(
        tr("Language"),
        {pairOf(settingPicker(tr("App language"),
                              languagesAfter(automaticLanguage(store->settings.countryCode)),
                              &AppSettings::language),
                picker(tr("Documents and messages"), store->settings.documentLanguage,
                       languagesAfter(tr("Same as the app")), documentLanguage)),
         note(tr("Used for receipts, quotes, invoices, reports and messages. A customer can have their own "
                 "language."))});
}

// Once somebody has put the card away.
static Element gettingStartedRow() {
    const AppSettings& settings = store->settings;
    if (!settings.gettingStartedDismissed && !settings.hideGetReady) return {};
    if (!destinationVisible(todayPage)) return {};
    const auto showAgain = [] {
        changeSettings([](AppSettings& s) { s.gettingStartedDismissed = s.hideGetReady = false; });
        snack(tr("Getting started is back on Today"));
    };
    return listRow({.title = tr("Show getting started again"),
                    .subtitle = tr("Puts the getting-started card back on Today."),
                    .trailing = icon("chevron_right", 20, theme::secondary)})
        .name("show-getting-started")
        .onTap(showAgain);
}

Element displayPanel() {
    return settingsPanel(
        tr("Display\4how the program looks"),
        {settingSwitch(tr("Larger text"), tr("Makes all text about 15% bigger on this device."),
                       &AppSettings::largeText),
         gettingStartedRow()});
}
