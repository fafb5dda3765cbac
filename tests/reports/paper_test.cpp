#include "reports/paper/code.h"
#include "reports/paper/layout.h"
#include "reports/paper/pdf.h"
#include "reports/paper/text.h"
#include "reports/pdf_reader.h"

#include <gtest/gtest.h>

using namespace paper;

namespace {

constexpr TextStyle plain{.size = 9};

QByteArray flowOf(Blocks body) {
    Pdf pdf("Title", "Author");
    pdf.addPages({.format = a4(Sides::even(32, 28)),
                  .header = text("Head", plain),
                  .footer =
                      [](PageNumber at) {
                          return text(QStringLiteral("Page %1 of %2").arg(at.page).arg(at.pages), plain);
                      },
                  .body = std::move(body)});
    return pdf.finish();
}

QByteArray labelWith(const BlockPtr& body, double width, double height) {
    Pdf pdf("Label", {});
    pdf.addPage({width, height, Sides::all(6)}, body);
    return pdf.finish();
}

} // namespace

TEST(Paper, FlowsOverPagesWithoutLosingOrRepeatingAnything) {
    std::vector<Blocks> rows{{text("Item", plain)}};
    for (int i = 0; i < 150; ++i) rows.push_back({text(QStringLiteral("row-%1.").arg(i), plain)});
    const QString word = "word ";
    const PdfReader pdf(flowOf({table({.shares = {1}, .headerFill = Color{0xF4F4F4}}, rows),
                                box(text(word.repeated(6000), plain), {.padding = Sides::all(10)})}));

    ASSERT_GT(pdf.pageCount(), 5);
    QString all;
    for (int page = 0; page < pdf.pageCount(); ++page) {
        const QString text = pdf.text(page);
        EXPECT_TRUE(text.startsWith("Head"));
        EXPECT_TRUE(text.contains(QStringLiteral("Page %1 of %2").arg(page + 1).arg(pdf.pageCount())));
        all += text;
    }
    for (int i = 0; i < 150; ++i) EXPECT_EQ(all.count(QStringLiteral("row-%1.").arg(i)), 1) << i;
    EXPECT_EQ(all.count("word"), 6000);
}

TEST(Paper, HeadingMovesOnWithItsText) {
    const PdfReader pdf(flowOf(
        {space(740), keptWithNext({text("Heading", plain)}), box(space(60), {}), text("After", plain)}));
    ASSERT_EQ(pdf.pageCount(), 2);
    EXPECT_FALSE(pdf.text(0).contains("Heading"));
    EXPECT_TRUE(pdf.text(1).contains("Heading"));
}

TEST(Paper, RollIsAsTallAsItsContentAndKnowsItsProperties) {
    Pdf writer("Receipt 7", "Fix & Co");
    writer.addRoll(226.77, 14.17, column({space(1000), line({0}, 0.6)}));
    const PdfReader pdf(writer.finish());
    EXPECT_EQ(pdf.pageCount(), 1);
    EXPECT_NEAR(pdf.size(0).width(), 226.77, 0.01);
    EXPECT_NEAR(pdf.size(0).height(), 1000.6 + 28.34, 0.01);
    EXPECT_EQ(pdf.title(), "Receipt 7");
    EXPECT_EQ(pdf.author(), "Fix & Co");
    EXPECT_EQ(pdf.creator(), "Quelmo Technician Console");
}

// What people type, in scripts with and without letters in Noto Sans, can be searched and copied whole.
TEST(Paper, TextOfEveryScriptCanBeExtracted) {
    const QStringList samples{"Ærøskøbing office file",
                              "Größe Äpfel",
                              "Příliš žluťoučký",
                              "Ştefan Țară",
                              "Ελληνικά",
                              "Київ",
                              "ไทย",
                              "ქართული",
                              "Հայերեն",
                              "山田 太郎",
                              "张伟",
                              "김민준"};
    for (const QString& sample : samples) {
        const PdfReader pdf(
            flowOf({text(sample, plain), text(sample.toUpper(), {.size = 8, .bold = true, .spacing = 1.5})}));
        EXPECT_TRUE(pdf.text(0).contains(sample)) << pdf.text(0).toStdString();
        EXPECT_TRUE(pdf.text(0).contains(sample.toUpper())) << pdf.text(0).toStdString();
    }
}

TEST(Paper, CodesAreReadBackAtPrinterResolution) {
    struct Case {
        BlockPtr block;
        const char *text, *format;
        double width, height;
    };
    const Case cases[] = {
        {qrCode("J-2026-0148", 70.87, Correction::low), "J-2026-0148", "QRCode", 175.75, 82.87},
        {qrCode("https://pay.example/?a=12.50&i=Ære", 86, Correction::medium),
         "https://pay.example/?a=12.50&i=Ære", "QRCode", 100, 100},
        {code128("GIFT-7K2M-QX", {.width = 170, .barHeight = 46}), "GIFT-7K2M-QX", "Code128", 200, 60},
        // On the smallest price tag, beside the price.
        {articleCode("BAT-IP13-01", {.barHeight = 16, .textSize = 4.5}), "BAT-IP13-01", "Code128", 106, 50},
        {articleCode("570123456789", {.barHeight = 16, .textSize = 4.5}), "5701234567899", "EAN-13", 130, 50},
        {articleCode("5701234567890", {.barHeight = 16}), "5701234567890", "Code128", 160, 50},
    };
    for (const Case& code : cases) {
        const PdfReader pdf(labelWith(code.block, code.width, code.height));
        EXPECT_EQ(pdf.code(0, 203), QString("%1 %2").arg(code.format, code.text));
    }
    EXPECT_EQ(code128("Ø", {}), nullptr);
    EXPECT_EQ(qrCode(QString(9000, 'x'), 50, Correction::low), nullptr);
}
