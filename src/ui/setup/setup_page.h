#pragma once

#include "data/store.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"

class AppStore;

// The first screen of a new shop: its name, who works there and in which country, and whatever its receipts
// should say. Nothing is stored before the end but the logo.
class SetupPage : public View {
public:
    SetupPage();

private:
    Element build() override;
    Element welcome();
    Element languagePicker();
    Element receiptDetails();
    Element finishing();

    QString registrationLabel() const;
    Task<> chooseCountry();
    void finish();
    void setUp(AppStore& shop) const;

    Form<AppSettings> form{store->settings, [this] { refresh(); }};
    const CountryPreset* country = nullptr;
    bool sampleData = false, showErrors = false;
    Scroller scroller;
    Focus countryFocus;
};

// What a country's amounts, tax and dates look like.
QString formatSample(const CountryPreset& country);
