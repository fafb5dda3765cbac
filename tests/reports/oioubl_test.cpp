#include "reports/oioubl.h"

#include <QRegularExpression>
#include <QXmlStreamReader>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace testing;

namespace {

// The texts of all elements whose path ends so, in their order. Fails on a document that isn't well-formed.
QStringList found(const QString& document, const QString& path) {
    QXmlStreamReader reader(document);
    reader.setNamespaceProcessing(false);
    QStringList at, texts;
    QString text;
    while (!reader.atEnd()) {
        reader.readNext();
        if (reader.isStartElement()) at << reader.qualifiedName().toString(), text.clear();
        if (reader.isCharacters()) text += reader.text();
        if (!reader.isEndElement()) continue;
        if (("/" + at.join('/')).endsWith("/" + path)) texts << text;
        at.removeLast();
    }
    EXPECT_FALSE(reader.hasError()) << reader.errorString().toStdString();
    return texts;
}

// The direct children of the document, which the receiver expects in this order.
QStringList order(const QString& document) {
    QStringList names;
    for (const QString& line : document.split('\n'))
        if (line.startsWith("  <") && !line.startsWith("  </"))
            names << line.mid(3, line.indexOf(QRegularExpression("[ >]"), 3) - 3).section(':', 1);
    return names;
}

struct Invoiced {
    Invoiced() {
        shop.businessName = "Jensen & Søn <Reparation>";
        shop.registrationNo = "12 34 56 78";
        shop.currency = "dkk";
        shop.iban = "DK50 0040 0440 1162 43";
        job.id = "abc";
        job.number = "QM-1";
        job.invoiceNumber = "INV-2026-0001";
        job.invoiceDate = Time::local(2026, 3, 5, 10);
        job.taxRate = 25;
        job.pricesIncludeTax = true;
        job.lineItems = {
            {.description = "Display\v, 6.1\"", .serial = "X1", .qty = 2, .unitPrice = 125, .itemId = "a<b"},
            {.description = "Not delivered", .qty = 0, .unitPrice = 99},
            {.description = QString(50, 'n'), .qty = 1.5, .unitPrice = 100, .isPart = false}};
        customer.name = "Kommunen";
        customer.ean = "5790000000001";
        customer.address = "Att. Bo\n Rådhuspladsen 1 \n\n1550 København V";
    }
    QString invoice() const { return buildOioublInvoice(job, &customer, shop); }

    AppSettings shop;
    Job job;
    Customer customer;
};

} // namespace

TEST(Oioubl, InvoiceHoldsWhatTheReceiverExpects) {
    const QString xml = Invoiced().invoice();
    EXPECT_EQ(order(xml).join(' '),
              "UBLVersionID CustomizationID ProfileID ID CopyIndicator UUID IssueDate InvoiceTypeCode "
              "DocumentCurrencyCode AccountingCost OrderReference AccountingSupplierParty "
              "AccountingCustomerParty PaymentMeans PaymentTerms TaxTotal LegalMonetaryTotal InvoiceLine "
              "InvoiceLine");
    const std::pair<const char*, QStringList> expected[]{
        {"Invoice/cbc:UUID", {"c7343be8-6bb9-4f82-93f1-d63ae7ac9990"}},
        {"cac:AccountingSupplierParty/cac:Party/cac:PartyName/cbc:Name", {"Jensen & Søn <Reparation>"}},
        {"cac:Party/cbc:EndpointID", {"DK12345678", "5790000000001"}},
        {"cac:PartyIdentification/cbc:ID", {"DK12345678", "DK"}},
        {"cbc:StreetName", {"", "Att. Bo"}},
        {"cbc:CityName", {"", "1550 København V"}},
        {"cac:PaymentMeans/cbc:PaymentDueDate", {"2026-03-19"}},
        {"cac:PayeeFinancialAccount/cbc:ID", {"DK5000400440116243"}},
        {"cac:FinancialInstitution/cbc:ID", {}},
        {"cac:LegalMonetaryTotal/cbc:LineExtensionAmount", {"320.00"}},
        {"cac:LegalMonetaryTotal/cbc:TaxExclusiveAmount", {"80.00"}},
        {"cac:LegalMonetaryTotal/cbc:PayableAmount", {"400.00"}},
        {"cac:InvoiceLine/cbc:ID", {"1", "2"}},
        {"cbc:InvoicedQuantity", {"2", "1.5"}},
        {"cac:InvoiceLine/cbc:LineExtensionAmount", {"200.00", "120.00"}},
        {"cac:InvoiceLine/cac:TaxTotal/cbc:TaxAmount", {"50.00", "30.00"}},
        {"cac:Price/cbc:PriceAmount", {"100.00", "80.00"}},
        {"cac:Item/cbc:Description", {"Display, 6.1\" S/N X1", QString(50, 'n')}},
        {"cac:Item/cbc:Name", {"Display, 6.1\" S/N X1", QString(40, 'n')}},
        {"cac:SellersItemIdentification/cbc:ID", {"a<b", "LABOUR"}},
    };
    for (const auto& [path, texts] : expected) EXPECT_EQ(found(xml, path), texts) << path;
    EXPECT_TRUE(xml.contains("\n  <cbc:AccountingCost></cbc:AccountingCost>\n"));
}

TEST(Oioubl, NothingTypedGetsOutOfItsPlace) {
    Invoiced made;
    const QString nasty = "\"/><x a='&\">";
    made.shop.currency = made.shop.countryCode = made.shop.bic = nasty;
    made.customer.name = made.customer.email = made.job.customerRef = nasty;
    made.job.lineItems[0].description = QString(39, 'n') + "😀" + QChar(0xFFFE);
    const QString xml = made.invoice();
    EXPECT_EQ(found(xml, "Invoice/cbc:DocumentCurrencyCode"), QStringList(nasty.toUpper()));
    EXPECT_EQ(found(xml, "x"), QStringList());
    EXPECT_EQ(found(xml, "cac:Item/cbc:Name").value(0), QString(39, 'n'));
}

TEST(Oioubl, CreditNoteNamesTheInvoiceItCredits) {
    Invoiced made;
    CreditNote note;
    note.number = "CN/1";
    note.originalNumber = "INV-2026-0001";
    note.reason = "Returned";
    note.pricesIncludeTax = false;
    note.lines = {{.description = "Display", .qty = 1, .unitPrice = 10.005, .isPart = true}};
    const QString xml = buildOioublCreditNote(note, nullptr, made.shop);
    EXPECT_EQ(order(xml).join(' '),
              "UBLVersionID CustomizationID ProfileID ID CopyIndicator UUID IssueDate Note "
              "DocumentCurrencyCode AccountingCost BillingReference AccountingSupplierParty "
              "AccountingCustomerParty TaxTotal LegalMonetaryTotal CreditNoteLine");
    EXPECT_EQ(found(xml, "cac:InvoiceDocumentReference/cbc:ID"), QStringList("INV-2026-0001"));
    EXPECT_EQ(found(xml, "cac:TaxCategory/cbc:ID"), QStringList({"ZeroRated", "ZeroRated"}));
    EXPECT_EQ(found(xml, "cac:SellersItemIdentification/cbc:ID"), QStringList("PART"));
    EXPECT_EQ(oioublFileName(note), "Credit_note_CN_1.xml");
}

TEST(Oioubl, SaysWhatIsMissing) {
    Invoiced made;
    const auto problems = [&](const CombinedInvoice* combined = nullptr) {
        return oioublProblems(made.job, &made.customer, made.shop, combined);
    };
    EXPECT_THAT(problems(), IsEmpty());

    CombinedInvoice combined;
    combined.number = "INV-2026-0001";
    combined.jobIds = {"abc", "def"};
    EXPECT_THAT(problems(&combined), SizeIs(1));
    combined.jobIds = {"abc"};
    EXPECT_THAT(problems(&combined), IsEmpty());

    made.shop.registrationNo = "123456789";
    EXPECT_THAT(problems(), ElementsAre("Add your 8-digit CVR number in Settings."));
    made.customer.ean = "1";
    made.job.invoiceNumber.reset();
    made.job.lineItems.clear();
    EXPECT_THAT(problems(), SizeIs(4));
    EXPECT_THAT(oioublProblems(CreditNote{}, &made.customer, made.shop), SizeIs(2));
}
