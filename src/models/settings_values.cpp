#include "models/settings.h"

#include "l10n/l10n.h"
#include "models/customer.h"

#include <QUrl>
#include <algorithm>
#include <cmath>

namespace {

constexpr int longestReviewLink = 150; // what still fits a QR code on a receipt

bool isBlank(const QString& text) { return text.trimmed().isEmpty(); }

// Whether a text is this built-in one, in any language whose table is loaded.
bool isBuiltIn(const QString& text, const QString& builtIn) {
    if (text == builtIn) return true;
    return std::ranges::any_of(appLanguages(), [&](const Language& language) {
        const QString translated = L10n::lookup(language.code, builtIn);
        return !translated.isNull() && text == translated;
    });
}

// What the books may call the ways to pay: they were written in the language of their day, whose table may
// not be loaded now.
const QList<QStringList>& waysToPay() {
    static const QList<QStringList> ways{
        {trLater("Card"), "Kort", "Karte", "Kaart", "Carte bancaire", "Tarjeta", "Carta", "Karta"},
        {trLater("Cash"), "Kontant", "Bar", "Contant", "Espèces", "Efectivo", "Contanti", "Numerar",
         "Gotówka"},
        {trLater("Bank transfer"), "Bankoverførsel", "Banköverföring", "Bankoverføring", "Überweisung",
         "Overschrijving", "Virement", "Transferencia", "Bonifico", "Transfer bancar", "Przelew"},
        {trLater("Mobile payment"), "Mobilbetaling", "Mobilbetalning", "Handyzahlung", "Mobiele betaling",
         "Paiement mobile", "Pago móvil", "Pagamento mobile", "Plată mobilă", "Płatność mobilna"},
        {trLater("Gift card"), "Gavekort", "Presentkort", "Gutschein", "Cadeaubon", "Carte cadeau",
         "Tarjeta regalo", "Carta regalo", "Card cadou", "Karta podarunkowa"},
        {trLater("Customer credit"), "Tilgodehavende", "Tillgodohavande", "Kundenguthaben", "Klanttegoed",
         "Crédit client", "Saldo a favor del cliente", "Credito cliente", "Credit client", "Środki klienta"},
    };
    return ways;
}

// Puts a text into the active language when it is one of the built-in ones; true when that changed it.
bool localize(QString& text, const QStringList& builtIns) {
    for (const QString& builtIn : builtIns) {
        if (!isBuiltIn(text, builtIn)) continue;
        const QString before = std::exchange(text, tr(builtIn));
        return text != before;
    }
    return false;
}

bool localize(QStringList& texts, const QStringList& builtIns) {
    bool changed = false;
    for (QString& text : texts) changed |= localize(text, builtIns);
    return changed;
}

double cashStepOf(const QString& country) {
    if (country == "DK") return 0.5;
    if (country == "SE" || country == "NO") return 1;
    return QStringList{"CH", "NL", "BE", "FI", "IE"}.contains(country) ? 0.05 : 0;
}

QString mobilePaymentOf(const QString& country) {
    if (country == "DK" || country == "FI") return "MobilePay";
    return country == "SE" ? "Swish" : country == "NO" ? "Vipps" : "";
}

} // namespace

const QStringList& AppSettings::builtInPaymentMethods() {
    static const QStringList methods{trLater("Card"), trLater("Cash"), trLater("Bank transfer"),
                                     trLater("Mobile payment")};
    return methods;
}

const QStringList& AppSettings::builtInIntakeTerms() {
    static const QStringList terms{
        trLater("I have backed up my data. The repairer is not responsible for loss of data."),
        trLater("Devices with liquid damage may stop working during or after the repair."),
        trLater("Other faults may show up during the repair, and water resistance cannot be guaranteed after "
                "opening."),
        trLater("If I decline the quote, a diagnosis fee may apply."),
    };
    return terms;
}

const QString& AppSettings::builtInReportTerms() {
    static const QString terms = trLater(
        "The warranty covers the parts and labour listed in this report for the stated period and does "
        "not limit your statutory rights. Backing up data is the customer's responsibility. Devices not "
        "collected within 90 days of written notice may be recycled.");
    return terms;
}

bool AppSettings::isPrefixTaken(QString AppSettings::*by, const QString& prefix) const {
    using S = AppSettings;
    const auto mayShare = [](QString S::*one) { return one == &S::jobPrefix || one == &S::invoicePrefix; };
    return std::ranges::any_of(
        std::array{&S::jobPrefix, &S::invoicePrefix, &S::receiptPrefix, &S::creditNotePrefix},
        [&](QString S::*other) {
            return other != by && !(mayShare(by) && mayShare(other)) &&
                   (this->*other).trimmed().compare(prefix.trimmed(), Qt::CaseInsensitive) == 0;
        });
}

bool AppSettings::creditNotesInInvoiceSeries() const {
    return creditNoteSeries.isEmpty() ? countryCode == "RO" : creditNoteSeries == "invoice";
}

bool AppSettings::smsReady() const {
    return !smsProvider.isEmpty() && !isBlank(smsKey) && (smsProvider != "twilio" || !isBlank(smsAccount));
}

// Nobody can pay less than the smallest unit: what is left of rounding is nothing owed.
double AppSettings::payable(double open) const {
    static constexpr double units[]{1, 0.1, 0.01, 0.001}; // std::pow is slow for all jobs of many years
    const double smallest = units[std::clamp(currencyDecimals, 0, 3)];
    return std::abs(open) < 0.5001 * smallest ? 0 : open;
}

bool AppSettings::emailReady() const {
    return !isBlank(smtpHost) && !isBlank(smtpUser) && !smtpPassword.isEmpty();
}

QString AppSettings::methodName(const QString& method) const {
    const QString typed = method.trimmed();
    if (typed.isEmpty()) return tr("Other");
    for (const QStringList& way : waysToPay())
        if (way.contains(typed)) return tr(way[0]);
    return typed;
}

QString AppSettings::methodLabel(const QString& method) const {
    const QString name = methodName(method);
    const bool byApp = !isBlank(mobilePayName) && name == methodName("Mobile payment");
    return byApp ? mobilePayName.trimmed() : name;
}

QString AppSettings::appLanguage() const {
    return language.isEmpty() ? languageForCountry(countryCode) : language;
}

QString AppSettings::documentLanguageFor(const Customer* customer) const {
    if (customer && !customer->language.isEmpty()) return customer->language;
    return documentLanguage.isEmpty() ? appLanguage() : documentLanguage;
}

QString AppSettings::registrationTitle() const { return tr(registrationLabel); }
QString AppSettings::taxLabel() const { return tr(taxName); }

QString AppSettings::location() const {
    QStringList parts{address, city, countryName.isEmpty() ? QString() : tr(countryName)};
    parts.removeIf(isBlank);
    return parts.join(", ");
}

std::optional<QString> AppSettings::reviewLink() const {
    const QString link = reviewUrl.trimmed();
    if (reviewLinkTooLong() || std::ranges::any_of(link, [](QChar c) { return c.isSpace(); })) return {};
    const QUrl url(link, QUrl::StrictMode);
    if (!url.isValid() || url.scheme() != "https" || !url.host().contains('.')) return {};
    return link;
}

bool AppSettings::reviewLinkTooLong() const { return reviewUrl.trimmed().size() > longestReviewLink; }

QString AppSettings::reportTermsText() const {
    return isBuiltIn(reportTerms, builtInReportTerms()) ? tr(builtInReportTerms()) : reportTerms;
}

void AppSettings::applyCurrency(const QString& code) {
    currency = code;
    if (const CurrencyInfo* known = currencyInfo(code))
        currencySymbol = known->symbol, currencyDecimals = known->decimals;
}

void AppSettings::applyPreset(const CountryPreset& preset) {
    countryCode = preset.code;
    countryName = preset.country;
    applyCurrency(preset.currency);
    symbolBefore = preset.symbolBefore;
    numberStyle = preset.numberStyle;
    dateStyle = preset.dateStyle;
    clock24 = preset.clock24;
    taxName = preset.taxName;
    taxRate = preset.taxRate;
    pricesIncludeTax = preset.pricesIncludeTax;
    registrationLabel = preset.registrationLabel;
    cashRounding = cashStepOf(preset.code);
    miles = preset.code == "US" || preset.code == "GB";
    if (mobilePayName.isEmpty()) mobilePayName = mobilePaymentOf(preset.code);
}

bool AppSettings::localizeDefaults() {
    const QString cashBefore = cashMethod;
    bool changed = localize(paymentMethods, builtInPaymentMethods());
    if (localize(cashMethod, {"Cash"})) {
        changed = true;
        // The method stays the one the shop offers.
        if (!paymentMethods.contains(cashMethod) && paymentMethods.contains(cashBefore))
            cashMethod = cashBefore;
    }
    changed |= localize(intakeTerms, builtInIntakeTerms());
    changed |= localize(reportTerms, {builtInReportTerms()});
    return changed;
}
