// What the shop prints for its shelves, its suppliers and its books.
#include "models/format.h"
#include "reports/business_report_paper.h"
#include "reports/gift_card_paper.h"
#include "reports/pdf_reader.h"
#include "reports/price_tags.h"
#include "reports/purchase_order_paper.h"

#include <gtest/gtest.h>

namespace {

// The preset brings the formats expected below, such as 1.499,50, "kr." and 01.03.2026.
Issuer danishShop() {
    Issuer issuer;
    issuer.settings.applyPreset(*presetFor("DK"));
    issuer.settings.businessName = "Harbour Repairs";
    return issuer;
}

// Calls the builder under the issuer's formats and opens the PDF it returns. Building outside
// Fmt::with would leave the formats to whatever is set at the time.
template <class Make> PdfReader made(const Issuer& issuer, Make make) {
    return PdfReader(Fmt::with(issuer.settings, make));
}

} // namespace

TEST(PriceTags, AreReadOnEveryLabel) {
    // Each item gets one label, so the page number below is the item's place in this list.
    const QList<PriceItem> items{{.name = "Charger", .barcode = "570123456789", .price = 299},
                                 {.name = "Skærm", .sku = "Ø-12", .price = 10},
                                 {.name = "Battery", .sku = " BAT-IP13-01 ", .price = 1499.5},
                                 {.name = "Glass", .sku = "GLASS-IP13-PRO-MAX-TEMPERED-2-PCS", .price = 9}};
    for (const LabelSize size : allOf<LabelSize>()) {
        Issuer issuer = danishShop();
        issuer.settings.labelSize = size;
        const PdfReader pdf = made(issuer, [&] { return buildPriceTags(items, issuer); });
        // Stops here on another count, as the lines below read pages 0 to 3.
        ASSERT_EQ(pdf.pageCount(), 4);
        // The barcode has twelve digits and the label adds the check digit: the digits in odd
        // places sum to 25, those in even places to 32, and 25 + 3 x 32 = 121 needs 9 to reach
        // 130.
        EXPECT_EQ(pdf.code(0, 203), "EAN-13 5701234567899");
        EXPECT_TRUE(pdf.text(0).contains("5701234567899") && pdf.text(0).contains("299,00"));
        EXPECT_TRUE(pdf.text(1).contains("Ø-12"));
        // The blanks around the sku must not get into the bars.
        EXPECT_EQ(pdf.code(2, 203), "Code128 BAT-IP13-01");
        EXPECT_TRUE(pdf.text(2).contains("1.499,50"));
        // Too long for bars on all but the largest label.
        EXPECT_TRUE(pdf.code(3, 203).endsWith(" GLASS-IP13-PRO-MAX-TEMPERED-2-PCS")) << int(size);
    }
}

TEST(GiftCardPaper, IsReadInEveryFormat) {
    GiftCard card;
    card.code = "K7RM-4XQP";
    card.amount = 500;
    card.balance = 20; // spent since
    for (const ReceiptFormat format : allOf<ReceiptFormat>()) {
        Issuer issuer = danishShop();
        issuer.settings.receiptFormat = format;
        const PdfReader pdf = made(issuer, [&] { return buildGiftCardPdf(card, issuer); });
        EXPECT_EQ(pdf.code(0, 203), "Code128 K7RM-4XQP");
        // The paper shows the 500 the card was sold for, not the 20 left on it, and shows it
        // twice.
        EXPECT_EQ(pdf.text(0).count("500,00"), 2);
        EXPECT_EQ(pdf.pageCount(), 1);
    }
}

TEST(PurchaseOrderPaper, LeavesUnknownCostsOpen) {
    const Issuer issuer = danishShop();
    PurchaseOrder order;
    order.number = "PO-7";
    order.lines = {{.description = "Screen", .sku = "S-1", .qty = 3}};
    // Builds the paper anew on each call, so the cost set further down is seen.
    const auto text = [&] { return made(issuer, [&] { return buildPurchaseOrder(order, issuer); }).text(0); };
    // With no cost known, neither an amount nor a total may appear, not even a zero.
    EXPECT_FALSE(text().contains("kr.") || text().contains("Expected total"));
    EXPECT_TRUE(text().contains("Harbour Repairs") && text().contains("quote PO-7 on"));
    order.lines[0].unitCost = 40;
    // 3 x 40 is 120, once for the line and once for the total.
    EXPECT_EQ(text().count("120,00 kr."), 2);
}

TEST(BusinessReportPaper, AddsUpOnPaperAndInTheSpreadsheet) {
    const Issuer issuer = danishShop();
    BusinessReport report;
    report.from = Time::local(2026, 3, 1);
    // The end is not part of the period: 1 April here is printed as 31.03.2026.
    report.to = Time::local(2026, 4, 1);
    // Rate, net, tax, gross and number of sales. Gross adds up to 40 + 1250 = 1290, and the tax to
    // pay is 250 plus the 8 on used devices, 258.
    report.salesByRate = {{0, 40, 0, 40, 1}, {25, 1000, 250, 1250, 2}};
    report.invoiceCount = 1;
    report.receiptCount = 2;
    report.marginTax = 8;
    report.marginNet = 32;
    // In doubles this is about -3e-17, which plain rounding to two places would print as -0,00.
    // The last line of the test looks for that on paper and in the spreadsheet.
    report.labourNet = 0.3 - 0.1 - 0.2; // a little below nothing
    report.marginCount = 1;
    report.receivedByMethod = {{"Cash", 90}, {"Card", 1200}};
    report.techByName["Bo"] = {"Bo", 0, 0, 0};

    const QString text = made(issuer, [&] { return buildBusinessReportPdf(report, issuer); }).text(0);
    for (const char* expected : {"01.03.2026 – 31.03.2026", "1.290,00 kr.",
                                 "(1 invoice) · Counter sales 0,00 kr. (2 receipts). Purchases",
                                 "No purchases recorded", "VAT on used devices 8,00", "258,00 kr."})
        EXPECT_TRUE(text.contains(expected)) << expected << " in " << text.toStdString();
    // The paper puts the higher rate and the larger payment first, though both were handed in the
    // other way round. The spreadsheet below keeps 0 % before 25 %.
    EXPECT_LT(text.indexOf("VAT 25%"), text.indexOf("VAT 0%"));
    EXPECT_LT(text.indexOf("Card"), text.indexOf("Cash"));
    EXPECT_FALSE(text.contains("COSTS BY CATEGORY"));

    const QString csv =
        Fmt::with(issuer.settings, [&] { return businessReportCsv(report, issuer.settings); });
    // The line breaks at both ends pin whole rows and their neighbours. Net sales are 40 + 1000 =
    // 1040; with 32 from used devices and no purchases that leaves 1072.
    for (const char* row : {"\r\n0,00 %;1;40,00;0,00;40,00\r\n25,00 %;2;",
                            "\r\nVAT on used devices;;;8,00\r\nVAT to pay;;;258,00\r\n\r\n",
                            "\r\nSales (net);1040,00\r\nUsed devices (net);32,00\r\nPurchases "
                            "(net);0,00\r\nSales minus purchases;1072,00\r\n",
                            "\r\nBo;0;0,00;\r\n"})
        EXPECT_TRUE(csv.contains(row)) << row << " in " << csv.toStdString();
    EXPECT_FALSE(text.contains("-0,00") || csv.contains("-0,00"));
}
