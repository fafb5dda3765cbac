#include "reports/paper/code.h"
#include "reports/paper/layout.h"
#include "reports/paper/pdf.h"
#include "reports/paper/text.h"
#include "reports/pdf_preview.h"
#include "reports/pdf_reader.h"

#include <QRegularExpression>
#include <gtest/gtest.h>
#include <random>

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

// Blocks of every kind, from one line to two hundred, each word of its own.
class RandomBlocks {
public:
    explicit RandomBlocks(unsigned seed)
        : random(seed) {}

    Blocks body() {
        Blocks blocks;
        for (int i = pick(2, 7); i > 0; --i) {
            if (pick(0, 1)) blocks.push_back(keptWithNext({space(14), words(pick(1, 3)), space(6)}));
            if (pick(0, 1)) blocks.push_back(space(pick(1, 30)));
            blocks.push_back(block(2));
        }
        return blocks;
    }
    QStringList written;

private:
    int pick(int least, int most) { return std::uniform_int_distribution(least, most)(random); }
    int height() { return pick(0, 2) ? pick(1, 12) : pick(40, 200); }

    BlockPtr words(int lines) {
        QStringList text;
        for (; lines > 0; --lines)
            text.push_back(QStringLiteral("w%1").arg(written.size())), written += text.back();
        return paper::text(text.join('\n'), plain);
    }

    BlockPtr block(int depth) {
        if (depth == 0) return words(height());
        switch (pick(0, 5)) {
        case 0: return box(block(depth - 1), {.padding = Sides::all(10), .border = Color{0}});
        case 1:
            return row({flexible(block(depth - 1)), gap(10), flexible(block(depth - 1))}, Stand(pick(0, 4)));
        case 2: return column({block(depth - 1), block(depth - 1)});
        case 3: return link(block(depth - 1), "https://a.example");
        case 4: {
            std::vector<Blocks> rows;
            for (int i = pick(1, 70); i > 0; --i) rows.push_back({words(pick(1, 3)), words(1)});
            return table({.shares = {1, 1}, .headerFill = Color{0xF4F4F4}}, rows, {words(pick(1, 8))});
        }
        default: return words(height());
        }
    }

    std::mt19937 random;
};

} // namespace

TEST(Paper, EveryWordOfAnyDocumentIsPrintedOnce) {
    static const QRegularExpression word("\\bw\\d+\\b");
    for (unsigned seed = 0; seed < 150; ++seed) {
        RandomBlocks blocks(seed);
        constexpr double footer = 60;
        Pdf writer("Title", {});
        writer.addPages({.format = a4(Sides::even(32, 28)),
                         .header = text("Head", plain),
                         .footer = [](PageNumber) { return space(footer); },
                         .body = blocks.body()});
        const PdfReader pdf(writer.finish());
        QStringList found;
        for (int page = 0; page < pdf.pageCount(); ++page) {
            // What runs into the footer or off the paper is as good as lost.
            ASSERT_LE(pdf.textBounds(page).bottom(), 842 - 28 - footer + 1)
                << "seed " << seed << " page " << page;
            for (const auto& match : word.globalMatch(pdf.text(page))) found += match.captured();
        }
        std::ranges::sort(found);
        std::ranges::sort(blocks.written);
        ASSERT_EQ(found, blocks.written) << "seed " << seed;
    }
}

TEST(Paper, WhatIsReadAloudOrTypedInIsNeverChanged) {
    const QString serial = "C02XJ0ABJGH5FKLMNPQRSTUVWXYZABCD";
    const PdfReader narrow(
        labelWith(column({text(serial, plain), text("QM-2026-00148", plain, {.fits = true}),
                          text(QString("Anna") + QChar(0) + "Lund", plain)}),
                  60, 200));
    EXPECT_FALSE(narrow.text(0).remove("QM-2026-00148").contains('-')) << narrow.text(0).toStdString();
    EXPECT_TRUE(narrow.text(0).contains("QM-2026-00148"));
    EXPECT_TRUE(narrow.text(0).contains("AnnaLund"));
}

TEST(Paper, LinksOpenWhateverTheirAddressHolds) {
    const QByteArray pdf = flowOf({link(text("Pay", plain), "https://pay.example/a(b\\c'd?x=ø")});
    QByteArray all = pdf; // newer versions of the library compress more than the pages
    for (qsizetype at = 0; (at = pdf.indexOf("\nstream\n", at)) >= 0; ++at)
        all += qUncompress(QByteArray("\0\1\0\0", 4) + pdf.mid(at + 8));
    EXPECT_TRUE(all.contains("https://pay.example/a%28b%5Cc%27d?x=%C3%B8"));
}

TEST(Paper, ValuesLeaveRoomForTheirLabels) {
    const QString company = QString("Very long company name ").repeated(5);
    const PdfReader pdf(labelWith(
        row({flexible(text("Customer", plain)), gap(6), atMost(0.65, text(company, plain))}), 200, 200));
    EXPECT_TRUE(pdf.text(0).contains("Customer"));
}

TEST(Paper, BoxesBesideEachOtherAreEquallyHigh) {
    const auto filled = [](double height) { return box(space(height), {.fill = black}); };
    const QByteArray pdf = labelWith(
        column({row({flexible(filled(20)), gap(10), flexible(filled(80))}, Stand::equal)}), 100, 100);
    const QImage page = PdfPreview(pdf).image(0, 100);
    for (const int x : {20, 80}) {
        EXPECT_LT(qGray(page.pixel(x, 80)), 50) << x;
        EXPECT_GT(qGray(page.pixel(x, 92)), 200) << x;
    }
}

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
        // Across the smallest price tag.
        {articleCode("BAT-IP13-01", 150, 16), "BAT-IP13-01", "Code128", 161, 50},
        {articleCode("SCREEN-IP13-OLED", 164.4, 22), "SCREEN-IP13-OLED", "Code128", 175.75, 50},
        {articleCode("SCREEN-IP13-OLED-BLACK", 164.4, 22), "SCREEN-IP13-OLED-BLACK", "QRCode", 175.75, 50},
        {articleCode("570123456789", 118, 16), "5701234567899", "EAN-13", 130, 50},
        {articleCode("5701234567890", 148, 16), "5701234567890", "Code128", 160, 50},
    };
    for (const Case& code : cases) {
        const PdfReader pdf(labelWith(code.block, code.width, code.height));
        EXPECT_EQ(pdf.code(0, 203), QString("%1 %2").arg(code.format, code.text));
    }
    EXPECT_EQ(articleCode("Ø-12", 150, 16), nullptr);
    EXPECT_EQ(code128("Ø", {}), nullptr);
    EXPECT_EQ(qrCode(QString(9000, 'x'), 50, Correction::low), nullptr);
}
