#include "models/regions.h"

#include "l10n/l10n.h"

const QList<CountryPreset>& countryPresets() {
    using enum NumberStyle;
    using enum DateStyle;
    static const QList<CountryPreset> all{
        // clang-format off
        {"AL", trLater("Albania"), "ALL", 20, trLater("VAT"), spaceComma, dmyDot, false, trLater("NIPT"), true, true},
        {"AT", trLater("Austria"), "EUR", 20, trLater("VAT"), dotComma, dmyDot, true, trLater("UID"), true, true},
        {"AU", trLater("Australia"), "AUD", 10, trLater("GST"), commaDot, dmySlash, true, trLater("ABN"), true, false},
        {"BA", trLater("Bosnia and Herzegovina"), "BAM", 17, trLater("VAT"), dotComma, dmyDot, false, trLater("PDV no."), true, true},
        {"BE", trLater("Belgium"), "EUR", 21, trLater("VAT"), dotComma, dmySlash, false, trLater("VAT no."), true, true},
        {"BG", trLater("Bulgaria"), "EUR", 20, trLater("VAT"), spaceComma, dmyDot, false, trLater("EIK"), true, true},
        {"CA", trLater("Canada"), "CAD", 5, trLater("GST/HST"), commaDot, ymdDash, true, trLater("BN"), false, false},
        {"CH", trLater("Switzerland"), "CHF", 8.1, trLater("VAT"), apostropheDot, dmyDot, true, trLater("UID"), true, true},
        {"CY", trLater("Cyprus"), "EUR", 19, trLater("VAT"), dotComma, dmySlash, false, trLater("VAT no."), true, true},
        {"CZ", trLater("Czech Republic"), "CZK", 21, trLater("VAT"), spaceComma, dmyDot, false, trLater("IČO"), true, true},
        {"DE", trLater("Germany"), "EUR", 19, trLater("VAT"), dotComma, dmyDot, false, trLater("USt-IdNr."), true, true},
        {"DK", trLater("Denmark"), "DKK", 25, trLater("VAT"), dotComma, dmyDot, false, trLater("CVR no."), true, true},
        {"EE", trLater("Estonia"), "EUR", 24, trLater("VAT"), spaceComma, dmyDot, false, trLater("Reg. code"), true, true},
        {"ES", trLater("Spain"), "EUR", 21, trLater("IVA"), dotComma, dmySlash, false, trLater("NIF"), true, true},
        {"FI", trLater("Finland"), "EUR", 25.5, trLater("ALV"), spaceComma, dmyDot, false, trLater("Y-tunnus"), true, true},
        {"FR", trLater("France"), "EUR", 20, trLater("TVA"), spaceComma, dmySlash, false, trLater("SIRET"), true, true},
        {"GB", trLater("United Kingdom"), "GBP", 20, trLater("VAT"), commaDot, dmySlash, true, trLater("Company no."), true, true},
        {"GR", trLater("Greece"), "EUR", 24, trLater("ΦΠΑ"), dotComma, dmySlash, false, trLater("ΑΦΜ"), true, true},
        {"HR", trLater("Croatia"), "EUR", 25, trLater("PDV"), dotComma, dmyDot, false, trLater("OIB"), true, true},
        {"HU", trLater("Hungary"), "HUF", 27, trLater("ÁFA"), spaceComma, ymdDash, false, trLater("Adószám"), true, true},
        {"IE", trLater("Ireland"), "EUR", 23, trLater("VAT"), commaDot, dmySlash, true, trLater("CRO no."), true, true},
        {"IN", trLater("India"), "INR", 18, trLater("GST"), commaDot, dmySlash, true, trLater("GSTIN"), true, false},
        {"IS", trLater("Iceland"), "ISK", 24, trLater("VSK"), dotComma, dmyDot, false, trLater("Kennitala"), true, true},
        {"IT", trLater("Italy"), "EUR", 22, trLater("IVA"), dotComma, dmySlash, false, trLater("P.IVA"), true, true},
        {"JP", trLater("Japan"), "JPY", 10, trLater("Consumption tax"), commaDot, ymdDash, true, trLater("Corporate no."), true, true},
        {"LT", trLater("Lithuania"), "EUR", 21, trLater("PVM"), spaceComma, ymdDash, false, trLater("Company code"), true, true},
        {"LU", trLater("Luxembourg"), "EUR", 17, trLater("VAT"), dotComma, dmyDot, false, trLater("RCS"), true, true},
        {"LV", trLater("Latvia"), "EUR", 21, trLater("PVN"), spaceComma, dmyDot, false, trLater("Reg. no."), true, true},
        {"ME", trLater("Montenegro"), "EUR", 21, trLater("PDV"), dotComma, dmyDot, false, trLater("PIB"), true, true},
        {"MK", trLater("North Macedonia"), "MKD", 18, trLater("DDV"), dotComma, dmyDot, false, trLater("EDB"), true, true},
        {"MT", trLater("Malta"), "EUR", 18, trLater("VAT"), commaDot, dmySlash, true, trLater("VAT no."), true, true},
        {"MX", trLater("Mexico"), "MXN", 16, trLater("IVA"), commaDot, dmySlash, true, trLater("RFC"), true, true},
        {"NL", trLater("Netherlands"), "EUR", 21, trLater("BTW"), dotComma, dmyDash, true, trLater("KvK no."), true, true},
        {"NO", trLater("Norway"), "NOK", 25, trLater("MVA"), spaceComma, dmyDot, false, trLater("Org. no."), true, true},
        {"NZ", trLater("New Zealand"), "NZD", 15, trLater("GST"), commaDot, dmySlash, true, trLater("NZBN"), true, false},
        {"PL", trLater("Poland"), "PLN", 23, trLater("VAT"), spaceComma, dmyDot, false, trLater("NIP"), true, true},
        {"PT", trLater("Portugal"), "EUR", 23, trLater("IVA"), spaceComma, dmySlash, false, trLater("NIF"), true, true},
        {"RO", trLater("Romania"), "RON", 21, trLater("TVA"), dotComma, dmyDot, false, trLater("CUI"), true, true},
        {"RS", trLater("Serbia"), "RSD", 20, trLater("PDV"), dotComma, dmyDot, false, trLater("PIB"), true, true},
        {"SE", trLater("Sweden"), "SEK", 25, trLater("Moms"), spaceComma, ymdDash, false, trLater("Org. nr."), true, true},
        {"SG", trLater("Singapore"), "SGD", 9, trLater("GST"), commaDot, dmySlash, true, trLater("UEN"), true, false},
        {"SI", trLater("Slovenia"), "EUR", 22, trLater("DDV"), dotComma, dmyDot, false, trLater("ID za DDV"), true, true},
        {"SK", trLater("Slovakia"), "EUR", 23, trLater("DPH"), spaceComma, dmyDot, false, trLater("IČO"), true, true},
        {"TR", trLater("Türkiye"), "TRY", 20, trLater("KDV"), dotComma, dmyDot, true, trLater("VKN"), true, true},
        {"UA", trLater("Ukraine"), "UAH", 20, trLater("ПДВ"), spaceComma, dmyDot, false, trLater("EDRPOU"), true, true},
        {"AE", trLater("United Arab Emirates"), "AED", 5, trLater("VAT"), commaDot, dmySlash, true, trLater("TRN"), true, false},
        {"SA", trLater("Saudi Arabia"), "SAR", 15, trLater("VAT"), commaDot, dmySlash, false, trLater("VAT no."), true, false},
        {"US", trLater("United States"), "USD", 0, trLater("Sales tax"), commaDot, mdySlash, true, trLater("EIN"), false, false},
        {"ZA", trLater("South Africa"), "ZAR", 15, trLater("VAT"), spaceComma, ymdDash, true, trLater("Reg. no."), true, true},
        // clang-format on
    };
    return all;
}

const QList<CurrencyInfo>& currencies() {
    static const QList<CurrencyInfo> all{
        {"AED", trLater("UAE dirham"), "AED", 2},       {"ALL", trLater("Albanian lek"), "L", 0},
        {"AUD", trLater("Australian dollar"), "$", 2},  {"BAM", trLater("Bosnia-Herzegovina mark"), "KM", 2},
        {"BRL", trLater("Brazilian real"), "R$", 2},    {"CAD", trLater("Canadian dollar"), "$", 2},
        {"CHF", trLater("Swiss franc"), "CHF", 2},      {"CNY", trLater("Chinese yuan"), "¥", 2},
        {"CZK", trLater("Czech koruna"), "Kč", 2},      {"DKK", trLater("Danish krone"), "kr.", 2},
        {"EGP", trLater("Egyptian pound"), "E£", 2},    {"EUR", trLater("Euro"), "€", 2},
        {"GBP", trLater("Pound sterling"), "£", 2},     {"HKD", trLater("Hong Kong dollar"), "HK$", 2},
        {"HUF", trLater("Hungarian forint"), "Ft", 0},  {"ILS", trLater("Israeli shekel"), "₪", 2},
        {"INR", trLater("Indian rupee"), "₹", 2},       {"ISK", trLater("Icelandic króna"), "kr", 0},
        {"JPY", trLater("Japanese yen"), "¥", 0},       {"KES", trLater("Kenyan shilling"), "KSh", 2},
        {"KRW", trLater("South Korean won"), "₩", 0},   {"MAD", trLater("Moroccan dirham"), "MAD", 2},
        {"MKD", trLater("Macedonian denar"), "den", 0}, {"MXN", trLater("Mexican peso"), "$", 2},
        {"MYR", trLater("Malaysian ringgit"), "RM", 2}, {"NGN", trLater("Nigerian naira"), "₦", 2},
        {"NOK", trLater("Norwegian krone"), "kr", 2},   {"NZD", trLater("New Zealand dollar"), "$", 2},
        {"PHP", trLater("Philippine peso"), "₱", 2},    {"PKR", trLater("Pakistani rupee"), "Rs", 0},
        {"PLN", trLater("Polish złoty"), "zł", 2},      {"QAR", trLater("Qatari riyal"), "QAR", 2},
        {"RON", trLater("Romanian leu"), "lei", 2},     {"RSD", trLater("Serbian dinar"), "RSD", 0},
        {"SAR", trLater("Saudi riyal"), "SAR", 2},      {"SEK", trLater("Swedish krona"), "kr", 2},
        {"SGD", trLater("Singapore dollar"), "S$", 2},  {"THB", trLater("Thai baht"), "THB", 2},
        {"TRY", trLater("Turkish lira"), "₺", 2},       {"UAH", trLater("Ukrainian hryvnia"), "₴", 2},
        {"USD", trLater("US dollar"), "$", 2},          {"ZAR", trLater("South African rand"), "R", 2},
    };
    return all;
}

namespace {
template <class Row> const Row* rowOf(const QList<Row>& rows, const QString& code) {
    for (const Row& row : rows)
        if (row.code == code) return &row;
    return nullptr;
}
} // namespace

const CountryPreset* presetFor(const QString& countryCode) { return rowOf(countryPresets(), countryCode); }
const CurrencyInfo* currencyInfo(const QString& code) { return rowOf(currencies(), code); }

QString CountryPreset::taxLabel() const { return tr(taxName); }
