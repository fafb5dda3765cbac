#pragma once

#include "models/regions.h"
#include "ui/kit/field.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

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

    bool isComplete() const;
    QString registrationLabel() const;
    Task<> chooseCountry();
    void showMissing();
    void finish();
    void setUp(AppStore& shop) const;

    FieldText business, technician, address, city, phone, registrationNo, mobilePay;
    QString language; // empty: as the country
    const CountryPreset* country = nullptr;
    bool sampleData = false, showErrors = false;
    Scroller scroller;
};

// What a country's amounts, tax and dates look like.
QString formatSample(const CountryPreset& country);
