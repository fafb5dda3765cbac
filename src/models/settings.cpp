#include "models/settings.h"

#include "models/fields.h"

#include <algorithm>

namespace {

void dropBlanks(QStringList& texts) {
    for (QString& text : texts) text = text.trimmed();
    texts.removeAll(QString());
}

QStringList sorted(QStringList texts) {
    std::sort(texts.begin(), texts.end());
    return texts;
}

} // namespace

template <class V> void SavedReportView::fields(V& v) {
    v("name", name);
    v("by", by);
    v("measure", measure);
    v("period", period);
}
QUELMO_FIELDS(SavedReportView)

template <class V> void AppSettings::fields(V& v) {
    shopFields(v);
    localeFields(v);
    numberAndPaymentFields(v);
    programFields(v);
    termFields(v);
    serviceFields(v);
}

template <class V> void AppSettings::shopFields(V& v) {
    v("businessName", businessName);
    v("logoFile", logoFile);
    v("logoAspect", logoAspect);
    if constexpr (V::reading) {
        if (!(logoAspect > 0)) logoAspect = 1;
        v("cvr", registrationNo); // its name in older files
    }
    v("registrationNo", registrationNo);
    v("address", address);
    v("city", city);
    v("phone", phone);
    v("email", email);
    v("website", website);
    v("reviewUrl", reviewUrl, writtenWhenSet);
    v("countryCode", countryCode);
    v("countryName", countryName);
}

template <class V> void AppSettings::localeFields(V& v) {
    if constexpr (V::reading) {
        // Files from before there were countries: Danish shops, and prices without tax.
        if (!v.contains("countryCode")) {
            v("currency", currency);
            if (currency == "DKK") applyPreset(*presetFor("DK"));
            cashRounding = 0;
            mobilePayName.clear();
            pricesIncludeTax = false;
        }
    }
    v("currency", currency);
    if constexpr (V::reading) {
        const CurrencyInfo* known = currencyInfo(currency);
        currencySymbol = known ? known->symbol : currency;
        currencyDecimals = known ? known->decimals : 2;
    }
    v("currencySymbol", currencySymbol);
    v("currencyDecimals", currencyDecimals);
    if constexpr (V::reading) currencyDecimals = std::clamp(currencyDecimals, 0, 3);
    v("symbolBefore", symbolBefore);
    v("numberStyle", numberStyle);
    v("dateStyle", dateStyle);
    v("clock24", clock24);
    v("taxName", taxName);
    if constexpr (V::reading) v("vatRate", taxRate); // its name in older files
    v("taxRate", taxRate);
    v("pricesIncludeTax", pricesIncludeTax);
    v("registrationLabel", registrationLabel);
}

template <class V> void AppSettings::numberAndPaymentFields(V& v) {
    v("jobPrefix", jobPrefix);
    v("defaultWarrantyDays", defaultWarrantyDays);
    v("technicians", technicians);
    v("defaultTechnician", defaultTechnician);
    v("nextJobNumber", nextJobNumber);
    v("setupDone", setupDone);
    v("invoicePrefix", invoicePrefix);
    v("nextInvoiceNumber", nextInvoiceNumber);
    v("paymentTermsDays", paymentTermsDays);
    v("quoteValidDays", quoteValidDays);
    v("paymentInfo", paymentInfo);
    v("paymentMethods", paymentMethods);
    if constexpr (V::reading) {
        dropBlanks(technicians);
        dropBlanks(paymentMethods);
        if (paymentMethods.isEmpty()) paymentMethods = builtInPaymentMethods();
    }
    v("labelSize", labelSize);
    v("iban", iban);
    v("bic", bic);
    v("mobilePayName", mobilePayName);
    v("mobilePayNumber", mobilePayNumber);
    v("paymentLink", paymentLink);
    v("receiptPrefix", receiptPrefix);
    v("nextReceiptNumber", nextReceiptNumber);
    v("creditNoteSeries", creditNoteSeries);
    v("creditNotePrefix", creditNotePrefix);
    v("nextCreditNoteNumber", nextCreditNoteNumber);
    v("creditMethod", creditMethod);
    v("loyaltyEvery", loyaltyEvery);
    v("pointValue", pointValue);
    v("nextOrderNumber", nextOrderNumber);
    v("receiptFormat", receiptFormat);
    v("cashMethod", cashMethod);
    v("cashFloat", cashFloat);
    if (V::reading || monthlyGoal > 0) v("monthlyGoal", monthlyGoal);
}

template <class V> void AppSettings::programFields(V& v) {
    v("demoIds", demoIds, writtenWhenSet);
    if constexpr (V::reading) demoIds.removeDuplicates();
    v("hideGetReady", hideGetReady, writtenWhenSet);
    v("checkInDraft", checkInDraft, writtenWhenSet);
    v("largeText", largeText, writtenWhenSet);
    if (V::reading || !startWithComputer) v("startWithComputer", startWithComputer);
    v("lastBackupAt", lastBackupAt, writtenWhenSet);
    if (V::reading || autoBackup != AutoBackup::daily) v("autoBackup", autoBackup);
    v("lastAutoBackupAt", lastAutoBackupAt, writtenWhenSet);
    v("gettingStartedDismissed", gettingStartedDismissed, writtenWhenSet);
    v("printedOnce", printedOnce, writtenWhenSet);
}

template <class V> void AppSettings::termFields(V& v) {
    v("cashRounding", cashRounding);
    v("messageTemplates", messageTemplates);
    v("intakeTerms", intakeTerms, otherwise(QList<QString>(builtInIntakeTerms())));
    if constexpr (V::reading) dropBlanks(intakeTerms);
    v("language", language);
    v("documentLanguage", documentLanguage);
    v("recoveryHash", recoveryHash, writtenWhenSet);
    v("recoverySalt", recoverySalt, writtenWhenSet);
    v("reportTerms", reportTerms);
    v("minMarginPercent", minMarginPercent);
    v("depositAbove", depositAbove);
    v("depositPercent", depositPercent);
    v("calloutFee", calloutFee);
    v("returnShippingFee", returnShippingFee);
    v("diagnosisFee", diagnosisFee);
    v("mileageRate", mileageRate);
    v("miles", miles);
}

template <class V> void AppSettings::serviceFields(V& v) {
    v("staffLock", staffLock);
    v("timeClock", timeClock);
    v("staff", staff);
    v("aiKey", aiKey, secretText);
    v("smtpHost", smtpHost);
    v("smtpPort", smtpPort);
    v("smtpUser", smtpUser);
    v("smtpPassword", smtpPassword, secretText);
    v("smtpFrom", smtpFrom);
    v("displayToken", displayToken);
    v("smsProvider", smsProvider);
    v("smsKey", smsKey, secretText);
    v("smsAccount", smsAccount);
    v("smsSender", smsSender);
    if constexpr (V::reading) {
        v("smsAuto", smsAuto, otherwise(QList<QString>(smsAuto)));
        smsAuto.removeDuplicates();
    } else {
        v("smsAuto", sorted(smsAuto));
    }
    v("aiModel", aiModel);
    v("reportViews", reportViews);
}
QUELMO_FIELDS(AppSettings)
