#include "reports/oioubl.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/xml.h"
#include "util/number.h"

#include <algorithm>
#include <cmath>

namespace {

using Elements = std::vector<XmlElement>;

// Halves away from zero, as amounts are rounded where they are shown.
double cents(double amount) { return std::round(amount * 100) / 100 + 0.0; }

QString money(double amount) { return QString::number(cents(amount), 'f', 2); }
QString quantity(double number) {
    return number == std::round(number) ? QString::number(number + 0.0, 'f', 0) : printed(number);
}
QString day(Time time) { return time.date().toString(Qt::ISODate); }
QString withoutBlanks(QString text) { return text.remove(' '); }
QString danishNumber(const QString& registrationNo) { return "DK" + digitsOf(registrationNo); }

XmlElement value(const char* name, const QString& text, std::vector<XmlAttribute> attributes = {}) {
    return {name, std::move(attributes), text};
}
XmlElement group(const char* name, Elements children) { return {name, {}, {}, std::move(children)}; }
XmlElement onlyIf(bool there, XmlElement element) { return there ? std::move(element) : XmlElement{}; }
std::vector<XmlAttribute> codeList(const QString& list) {
    return {{"listAgencyID", "320"}, {"listID", "urn:oioubl:codelist:" + list}};
}
std::vector<XmlAttribute> scheme(const QString& id) {
    return {{"schemeAgencyID", "320"}, {"schemeID", "urn:oioubl:id:" + id}};
}
void add(Elements& elements, Elements more) {
    elements.insert(elements.end(), std::make_move_iterator(more.begin()),
                    std::make_move_iterator(more.end()));
}

// The same document always has the same identifier, however often it is exported.
QString uuidOf(const QString& id, const QString& number) {
    quint32 hash = 0x811C9DC5, sum = 0x01000193;
    QString digits;
    for (int pass = 0; pass < 4; ++pass) {
        for (const QChar sign : id + "|" + number + "|" + QString::number(pass)) {
            sum = (sum + sign.unicode()) * 0x9E3779B1u;
            hash = (hash ^ sign.unicode()) * 0x01000193u;
        }
        digits += QString::number(hash ^ sum, 16).rightJustified(8, '0');
    }
    const int variant = digits.mid(16, 1).toInt(nullptr, 16) % 4;
    digits[12] = '4';
    digits[16] = "89ab"[variant];
    for (const int at : {20, 16, 12, 8}) digits.insert(at, '-');
    return digits;
}

struct Line {
    QString description, item;
    double quantity = 0, unitPrice = 0, amount = 0;
};

// What an invoice and a credit note have in common. Amounts are without tax, each rounded to cents, so that
// the receiver's sums agree with ours.
struct Document {
    QString currency;
    double rate = 0, net = 0, tax = 0;
    std::vector<Line> lines;

    double gross() const { return cents(net + tax); }
    XmlElement amount(const char* name, double value) const {
        return ::value(name, money(value), {{"currencyID", currency}});
    }
};

template <class Source>
Document documentOf(const AppSettings& settings, double rate, bool includesTax, const QList<Source>& lines) {
    Document document{settings.currency.isEmpty() ? "DKK" : settings.currency.toUpper(), rate};
    const double divisor = includesTax && rate > -100 ? 1 + rate / 100 : 1;
    for (const Source& line : lines) {
        if (line.qty == 0) continue;
        QString description = line.description;
        if constexpr (requires { line.serial; })
            if (!line.serial.isEmpty()) description += " S/N " + line.serial;
        const double amount = cents(line.qty * line.unitPrice / divisor);
        document.lines.push_back({description, line.itemId.value_or(line.isPart ? "PART" : "LABOUR"),
                                  line.qty, line.unitPrice / divisor, amount});
        document.net += amount;
    }
    document.net = cents(document.net);
    document.tax = cents(document.net * rate / 100);
    return document;
}

XmlElement danishTax() {
    return group("cac:TaxScheme",
                 {value("cbc:ID", "63", scheme("taxschemeid-1.1")), value("cbc:Name", "Moms")});
}

XmlElement taxTotal(const Document& document, double taxable, double tax) {
    return group(
        "cac:TaxTotal",
        {document.amount("cbc:TaxAmount", tax),
         group("cac:TaxSubtotal",
               {document.amount("cbc:TaxableAmount", taxable), document.amount("cbc:TaxAmount", tax),
                group("cac:TaxCategory", {value("cbc:ID", document.rate > 0 ? "StandardRated" : "ZeroRated",
                                                scheme("taxcategoryid-1.1")),
                                          value("cbc:Percent", quantity(document.rate)), danishTax()})})});
}

struct Party {
    QString name, registrationNo, ean, address, city, email, phone, person;
    bool supplier = false;
};

XmlElement contact(const Party& party) {
    const bool known = !party.email.isEmpty() || !party.phone.isEmpty() || !party.person.isEmpty();
    return onlyIf(known, group("cac:Contact",
                               {value("cbc:ID", party.person.isEmpty() ? "n/a" : party.person),
                                onlyIf(!party.person.isEmpty(), value("cbc:Name", party.person)),
                                onlyIf(!party.phone.isEmpty(), value("cbc:Telephone", party.phone)),
                                onlyIf(!party.email.isEmpty(), value("cbc:ElectronicMail", party.email))}));
}

XmlElement address(const Party& party, const QString& country) {
    QStringList lines;
    for (const QString& line : party.address.split('\n'))
        if (!line.trimmed().isEmpty()) lines << line.trimmed();
    const QString lastLine = lines.size() > 1 ? lines.last() : QString();
    return group("cac:PostalAddress",
                 {value("cbc:AddressFormatCode", "StructuredLax", codeList("addressformatcode-1.1")),
                  value("cbc:StreetName", lines.value(0)),
                  value("cbc:CityName", party.city.isEmpty() ? lastLine : party.city),
                  group("cac:Country",
                        {value("cbc:IdentificationCode", country.isEmpty() ? "DK" : country.toUpper())})});
}

XmlElement partyBlock(const char* role, const Party& party, const QString& country) {
    const QString number = danishNumber(party.registrationNo), ean = digitsOf(party.ean);
    const std::vector<XmlAttribute> registered{{"schemeID", "DK:CVR"}};
    return group(
        role, {group("cac:Party",
                     {ean.size() == 13
                          ? value("cbc:EndpointID", ean, {{"schemeAgencyID", "9"}, {"schemeID", "GLN"}})
                          : value("cbc:EndpointID", number, registered),
                      group("cac:PartyIdentification", {value("cbc:ID", number, registered)}),
                      group("cac:PartyName", {value("cbc:Name", party.name)}), address(party, country),
                      onlyIf(party.supplier,
                             group("cac:PartyTaxScheme",
                                   {value("cbc:CompanyID", number, {{"schemeID", "DK:SE"}}), danishTax()})),
                      group("cac:PartyLegalEntity", {value("cbc:RegistrationName", party.name),
                                                     value("cbc:CompanyID", number, registered)}),
                      contact(party)})});
}

Elements parties(const Customer* customer, const AppSettings& shop) {
    const Party supplier{.name = shop.businessName,
                         .registrationNo = shop.registrationNo,
                         .address = shop.address,
                         .city = shop.city,
                         .email = shop.email,
                         .phone = shop.phone,
                         .supplier = true};
    Party buyer;
    if (customer)
        buyer = {.name = customer->name,
                 .registrationNo = customer->registrationNo,
                 .ean = customer->ean,
                 .address = customer->address,
                 .email = customer->email,
                 .phone = customer->phone,
                 .person = customer->contactPerson};
    return {partyBlock("cac:AccountingSupplierParty", supplier, shop.countryCode),
            partyBlock("cac:AccountingCustomerParty", buyer, shop.countryCode)};
}

// The first line, no longer than the receiver takes; a sign of two units is never cut in half.
QString shortName(const QString& description) {
    QString name = description.section('\n', 0, 0).trimmed().left(40);
    if (!name.isEmpty() && name.back().isHighSurrogate()) name.chop(1);
    return name;
}

Elements sumsAndLines(const Document& document, const char* lineName, const char* quantityName) {
    // The profile holds the tax in the element named "tax exclusive".
    Elements elements{
        taxTotal(document, document.net, document.tax),
        group("cac:LegalMonetaryTotal", {document.amount("cbc:LineExtensionAmount", document.net),
                                         document.amount("cbc:TaxExclusiveAmount", document.tax),
                                         document.amount("cbc:TaxInclusiveAmount", document.gross()),
                                         document.amount("cbc:PayableAmount", document.gross())})};
    const std::vector<XmlAttribute> each{{"unitCode", "EA"}};
    int number = 0;
    for (const Line& line : document.lines)
        elements.push_back(group(
            lineName,
            {value("cbc:ID", QString::number(++number)), value(quantityName, quantity(line.quantity), each),
             document.amount("cbc:LineExtensionAmount", line.amount),
             taxTotal(document, line.amount, line.amount * document.rate / 100),
             group("cac:Item", {value("cbc:Description", line.description),
                                value("cbc:Name", shortName(line.description)),
                                group("cac:SellersItemIdentification", {value("cbc:ID", line.item)})}),
             group("cac:Price",
                   {document.amount("cbc:PriceAmount", line.unitPrice), value("cbc:BaseQuantity", "1", each),
                    value("cbc:OrderableUnitFactorRate", "1")})}));
    return elements;
}

Elements profile() {
    return {value("cbc:UBLVersionID", "2.0"), value("cbc:CustomizationID", "OIOUBL-2.02"),
            value("cbc:ProfileID", "Procurement-BilSim-1.0", scheme("profileid-1.2"))};
}

QString written(const char* root, Elements children) {
    const QString names = "urn:oasis:names:specification:ubl:schema:xsd:";
    return xmlDocument({root,
                        {{"xmlns", names + root + "-2"},
                         {"xmlns:cac", names + "CommonAggregateComponents-2"},
                         {"xmlns:cbc", names + "CommonBasicComponents-2"}},
                        {},
                        std::move(children)});
}

XmlElement paymentMeans(const QString& number, Time due, const AppSettings& shop) {
    const bool hasAccount = !shop.iban.isEmpty();
    const XmlElement bank =
        group("cac:FinancialInstitutionBranch",
              {group("cac:FinancialInstitution", {value("cbc:ID", withoutBlanks(shop.bic))})});
    return group(
        "cac:PaymentMeans",
        {value("cbc:ID", "1"), value("cbc:PaymentMeansCode", hasAccount ? "31" : "1"),
         value("cbc:PaymentDueDate", day(due)),
         onlyIf(hasAccount, value("cbc:PaymentChannelCode", "IBAN", codeList("paymentchannelcode-1.1"))),
         onlyIf(hasAccount, group("cac:PayeeFinancialAccount",
                                  {value("cbc:ID", withoutBlanks(shop.iban)),
                                   value("cbc:PaymentNote", number), onlyIf(!shop.bic.isEmpty(), bank)}))});
}

QString numberOf(const Job& job) { return job.invoiceNumber.value_or(job.number); }

QString fileName(const QString& kind, QString number) {
    const auto isPlain = [](QChar c) {
        return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_' ||
               c == '-';
    };
    for (QChar& sign : number)
        if (!isPlain(sign)) sign = '_';
    return kind + number + ".xml";
}

QStringList partyProblems(const Customer* customer, const AppSettings& settings) {
    QStringList problems;
    if (digitsOf(settings.registrationNo).size() != 8)
        problems << tr("Add your 8-digit CVR number in Settings.");
    if (!customer)
        problems << tr("The job has no customer.");
    else if (digitsOf(customer->ean).size() != 13 && digitsOf(customer->registrationNo).size() != 8)
        problems << tr("Add the customer's EAN number (13 digits) or CVR number.");
    return problems;
}

} // namespace

QString buildOioublInvoice(const Job& job, const Customer* customer, const AppSettings& settings) {
    const Document document =
        documentOf(settings, job.taxRate.value_or(settings.taxRate),
                   job.pricesIncludeTax.value_or(settings.pricesIncludeTax), job.lineItems);
    const QString number = numberOf(job), reference = job.customerRef.trimmed();
    const Time due = job.dueDate().value_or(Time::now().plusDays(job.dueDays));

    Elements invoice = profile();
    add(invoice,
        {value("cbc:ID", number), value("cbc:CopyIndicator", "false"),
         value("cbc:UUID", uuidOf(job.id, number)),
         value("cbc:IssueDate", day(job.invoiceDate.value_or(Time::now()))),
         value("cbc:InvoiceTypeCode", "380", codeList("invoicetypecode-1.1")),
         value("cbc:DocumentCurrencyCode", document.currency), value("cbc:AccountingCost", {}),
         group("cac:OrderReference", {value("cbc:ID", reference.isEmpty() ? job.number : reference)})});
    add(invoice, parties(customer, settings));
    add(invoice, {paymentMeans(number, due, settings),
                  group("cac:PaymentTerms", {value("cbc:ID", "1"), value("cbc:PaymentMeansID", "1"),
                                             document.amount("cbc:Amount", document.gross())})});
    add(invoice, sumsAndLines(document, "cac:InvoiceLine", "cbc:InvoicedQuantity"));
    return written("Invoice", std::move(invoice));
}

QString buildOioublCreditNote(const CreditNote& note, const Customer* customer, const AppSettings& settings) {
    const Document document = documentOf(settings, note.taxRate, note.pricesIncludeTax, note.lines);
    const XmlElement credited =
        group("cac:InvoiceDocumentReference",
              {value("cbc:ID", note.originalNumber),
               note.originalDate ? value("cbc:IssueDate", day(*note.originalDate)) : XmlElement{}});

    Elements credit = profile();
    add(credit, {value("cbc:ID", note.number), value("cbc:CopyIndicator", "false"),
                 value("cbc:UUID", uuidOf(note.id, note.number)), value("cbc:IssueDate", day(note.date)),
                 value("cbc:Note", note.reason), value("cbc:DocumentCurrencyCode", document.currency),
                 value("cbc:AccountingCost", {}), group("cac:BillingReference", {credited})});
    add(credit, parties(customer, settings));
    add(credit, sumsAndLines(document, "cac:CreditNoteLine", "cbc:CreditedQuantity"));
    return written("CreditNote", std::move(credit));
}

QStringList oioublProblems(const Job& job, const Customer* customer, const AppSettings& settings,
                           const CombinedInvoice* combined) {
    QStringList problems;
    if (!job.invoiceNumber) problems << tr("Issue the invoice first.");
    if (combined && combined->jobIds.size() > 1)
        problems << tr("Invoice {number} covers several jobs and can't be sent for one of them.",
                       {{"number", combined->number}});
    problems << partyProblems(customer, settings);
    if (job.lineItems.isEmpty()) problems << tr("The invoice has no lines.");
    return problems;
}

QStringList oioublProblems(const CreditNote&, const Customer* customer, const AppSettings& settings) {
    return partyProblems(customer, settings);
}

QString oioublFileName(const Job& job) { return fileName("Invoice_", numberOf(job)); }
QString oioublFileName(const CreditNote& note) { return fileName("Credit_note_", note.number); }
