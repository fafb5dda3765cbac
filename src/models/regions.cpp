#include "models/regions.h"

#include "l10n/l10n.h"

const QList<CountryPreset>& countryPresets() {
    using enum NumberStyle;
    using enum DateStyle;
    static const QList<CountryPreset> all{
        // clang-format off
        {"AL", "Albania", "ALL", 20, trLater("VAT"), spaceComma, dmyDot, false, trLater("NIPT"), true, true},
        {"AT", "Austria", "EUR", 20, trLater("VAT"), dotComma, dmyDot, true, trLater("UID"), true, true},
        {"AU", "Australia", "AUD", 10, trLater("GST"), commaDot, dmySlash, true, trLater("ABN"), true, false},
        {"BA", "Bosnia and Herzegovina", "BAM", 17, trLater("VAT"), dotComma, dmyDot, false, trLater("PDV no."), true, true},
        {"BE", "Belgium", "EUR", 21, trLater("VAT"), dotComma, dmySlash, false, trLater("VAT no."), true, true},
        {"BG", "Bulgaria", "EUR", 20, trLater("VAT"), spaceComma, dmyDot, false, trLater("EIK"), true, true},
        {"CA", "Canada", "CAD", 5, trLater("GST/HST"), commaDot, ymdDash, true, trLater("BN"), false, false},
        {"CH", "Switzerland", "CHF", 8.1, trLater("VAT"), apostropheDot, dmyDot, true, trLater("UID"), true, true},
        {"CY", "Cyprus", "EUR", 19, trLater("VAT"), dotComma, dmySlash, false, trLater("VAT no."), true, true},
        {"CZ", "Czech Republic", "CZK", 21, trLater("VAT"), spaceComma, dmyDot, false, trLater("IČO"), true, true},
        {"DE", "Germany", "EUR", 19, trLater("VAT"), dotComma, dmyDot, false, trLater("USt-IdNr."), true, true},
        {"DK", "Denmark", "DKK", 25, trLater("VAT"), dotComma, dmyDot, false, trLater("CVR no."), true, true},
        {"EE", "Estonia", "EUR", 24, trLater("VAT"), spaceComma, dmyDot, false, trLater("Reg. code"), true, true},
        {"ES", "Spain", "EUR", 21, trLater("IVA"), dotComma, dmySlash, false, trLater("NIF"), true, true},
        {"FI", "Finland", "EUR", 25.5, trLater("ALV"), spaceComma, dmyDot, false, trLater("Y-tunnus"), true, true},
        {"FR", "France", "EUR", 20, trLater("TVA"), spaceComma, dmySlash, false, trLater("SIRET"), true, true},
        {"GB", "United Kingdom", "GBP", 20, trLater("VAT"), commaDot, dmySlash, true, trLater("Company no."), true, true},
        {"GR", "Greece", "EUR", 24, trLater("ΦΠΑ"), dotComma, dmySlash, false, trLater("ΑΦΜ"), true, true},
        {"HR", "Croatia", "EUR", 25, trLater("PDV"), dotComma, dmyDot, false, trLater("OIB"), true, true},
        {"HU", "Hungary", "HUF", 27, trLater("ÁFA"), spaceComma, ymdDash, false, trLater("Adószám"), true, true},
        {"IE", "Ireland", "EUR", 23, trLater("VAT"), commaDot, dmySlash, true, trLater("CRO no."), true, true},
        {"IN", "India", "INR", 18, trLater("GST"), commaDot, dmySlash, true, trLater("GSTIN"), true, false},
        {"IS", "Iceland", "ISK", 24, trLater("VSK"), dotComma, dmyDot, false, trLater("Kennitala"), true, true},
        {"IT", "Italy", "EUR", 22, trLater("IVA"), dotComma, dmySlash, false, trLater("P.IVA"), true, true},
        {"JP", "Japan", "JPY", 10, trLater("Consumption tax"), commaDot, ymdDash, true, trLater("Corporate no."), true, true},
        {"LT", "Lithuania", "EUR", 21, trLater("PVM"), spaceComma, ymdDash, false, trLater("Company code"), true, true},
        {"LU", "Luxembourg", "EUR", 17, trLater("VAT"), dotComma, dmyDot, false, trLater("RCS"), true, true},
        {"LV", "Latvia", "EUR", 21, trLater("PVN"), spaceComma, dmyDot, false, trLater("Reg. no."), true, true},
        {"ME", "Montenegro", "EUR", 21, trLater("PDV"), dotComma, dmyDot, false, trLater("PIB"), true, true},
        {"MK", "North Macedonia", "MKD", 18, trLater("DDV"), dotComma, dmyDot, false, trLater("EDB"), true, true},
        {"MT", "Malta", "EUR", 18, trLater("VAT"), commaDot, dmySlash, true, trLater("VAT no."), true, true},
        {"MX", "Mexico", "MXN", 16, trLater("IVA"), commaDot, dmySlash, true, trLater("RFC"), true, true},
        {"NL", "Netherlands", "EUR", 21, trLater("BTW"), dotComma, dmyDash, true, trLater("KvK no."), true, true},
        {"NO", "Norway", "NOK", 25, trLater("MVA"), spaceComma, dmyDot, false, trLater("Org. no."), true, true},
        {"NZ", "New Zealand", "NZD", 15, trLater("GST"), commaDot, dmySlash, true, trLater("NZBN"), true, false},
        {"PL", "Poland", "PLN", 23, trLater("VAT"), spaceComma, dmyDot, false, trLater("NIP"), true, true},
        {"PT", "Portugal", "EUR", 23, trLater("IVA"), spaceComma, dmySlash, false, trLater("NIF"), true, true},
        {"RO", "Romania", "RON", 21, trLater("TVA"), dotComma, dmyDot, false, trLater("CUI"), true, true},
        {"RS", "Serbia", "RSD", 20, trLater("PDV"), dotComma, dmyDot, false, trLater("PIB"), true, true},
        {"SE", "Sweden", "SEK", 25, trLater("Moms"), spaceComma, ymdDash, false, trLater("Org. nr."), true, true},
        {"SG", "Singapore", "SGD", 9, trLater("GST"), commaDot, dmySlash, true, trLater("UEN"), true, false},
        {"SI", "Slovenia", "EUR", 22, trLater("DDV"), dotComma, dmyDot, false, trLater("ID za DDV"), true, true},
        {"SK", "Slovakia", "EUR", 23, trLater("DPH"), spaceComma, dmyDot, false, trLater("IČO"), true, true},
        {"TR", "Türkiye", "TRY", 20, trLater("KDV"), dotComma, dmyDot, true, trLater("VKN"), true, true},
        {"UA", "Ukraine", "UAH", 20, trLater("ПДВ"), spaceComma, dmyDot, false, trLater("EDRPOU"), true, true},
        {"AE", "United Arab Emirates", "AED", 5, trLater("VAT"), commaDot, dmySlash, true, trLater("TRN"), true, false},
        {"SA", "Saudi Arabia", "SAR", 15, trLater("VAT"), commaDot, dmySlash, false, trLater("VAT no."), true, false},
        {"US", "United States", "USD", 0, trLater("Sales tax"), commaDot, mdySlash, true, trLater("EIN"), false, false},
        {"ZA", "South Africa", "ZAR", 15, trLater("VAT"), spaceComma, ymdDash, true, trLater("Reg. no."), true, true},
        // clang-format on
    };
    return all;
}

const QList<CurrencyInfo>& currencies() {
    static const QList<CurrencyInfo> all{
        {"AED", "UAE dirham", "AED", 2},       {"ALL", "Albanian lek", "L", 0},
        {"AUD", "Australian dollar", "$", 2},  {"BAM", "Bosnia-Herzegovina mark", "KM", 2},
        {"BRL", "Brazilian real", "R$", 2},    {"CAD", "Canadian dollar", "$", 2},
        {"CHF", "Swiss franc", "CHF", 2},      {"CNY", "Chinese yuan", "¥", 2},
        {"CZK", "Czech koruna", "Kč", 2},      {"DKK", "Danish krone", "kr.", 2},
        {"EGP", "Egyptian pound", "E£", 2},    {"EUR", "Euro", "€", 2},
        {"GBP", "Pound sterling", "£", 2},     {"HKD", "Hong Kong dollar", "HK$", 2},
        {"HUF", "Hungarian forint", "Ft", 0},  {"ILS", "Israeli shekel", "₪", 2},
        {"INR", "Indian rupee", "₹", 2},       {"ISK", "Icelandic króna", "kr", 0},
        {"JPY", "Japanese yen", "¥", 0},       {"KES", "Kenyan shilling", "KSh", 2},
        {"KRW", "South Korean won", "₩", 0},   {"MAD", "Moroccan dirham", "MAD", 2},
        {"MKD", "Macedonian denar", "den", 0}, {"MXN", "Mexican peso", "$", 2},
        {"MYR", "Malaysian ringgit", "RM", 2}, {"NGN", "Nigerian naira", "₦", 2},
        {"NOK", "Norwegian krone", "kr", 2},   {"NZD", "New Zealand dollar", "$", 2},
        {"PHP", "Philippine peso", "₱", 2},    {"PKR", "Pakistani rupee", "Rs", 0},
        {"PLN", "Polish złoty", "zł", 2},      {"QAR", "Qatari riyal", "QAR", 2},
        {"RON", "Romanian leu", "lei", 2},     {"RSD", "Serbian dinar", "RSD", 0},
        {"SAR", "Saudi riyal", "SAR", 2},      {"SEK", "Swedish krona", "kr", 2},
        {"SGD", "Singapore dollar", "S$", 2},  {"THB", "Thai baht", "THB", 2},
        {"TRY", "Turkish lira", "₺", 2},       {"UAH", "Ukrainian hryvnia", "₴", 2},
        {"USD", "US dollar", "$", 2},          {"ZAR", "South African rand", "R", 2},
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
