#include "reports/job_doc.h"
#include "reports/pdf_preview.h"
#include "reports/pdf_reader.h"

#include <QImage>
#include <QPainter>
#include <QTemporaryDir>
#include <QtConcurrent>
#include <gtest/gtest.h>

namespace {

struct Papers {
    Papers() {
        issuer.media = QDir(folder.path());
        issuer.settings.businessName = "Harbour Repairs";
        issuer.settings.language = "en";
        records.job.number = "J-2026-0148";
        records.job.createdAt = Time::local(2026, 3, 5, 10, 30);
        records.job.problem = "Screen cracked";
        records.customer = Customer{.name = "Mette Holm"};
        records.device = Device{.brand = "Apple", .model = "iPhone 13"};
    }

    void addPhoto(const QString& file, bool exists = true) {
        QImage image(400, 300, QImage::Format_RGB32);
        image.fill(Qt::darkCyan);
        if (exists) image.save(folder.filePath(file));
        JobPhoto photo;
        photo.file = file;
        records.job.photos.push_back(photo);
    }

    PdfReader made(JobDoc doc) const { return PdfReader(build(doc, records, issuer)); }

    QTemporaryDir folder;
    Issuer issuer;
    JobRecords records;
};

// Each photo is one picture of the PDF, beside the brand mark and its transparency.
qsizetype photosIn(const QByteArray& pdf) { return pdf.count("/DCTDecode"); }

} // namespace

TEST(IntakeReceipt, TellsWhatWasHandedInButNeverThePasscode) {
    Papers papers;
    papers.records.job.unlockKind = UnlockKind::code;
    papers.records.job.unlockCode = "739164";
    papers.records.job.unlockPattern = "1-5-9-6";
    papers.records.job.intakeTerms = {"I have a backup."};
    const PdfReader pdf = papers.made(JobDoc::intake);

    const QString text = pdf.text(0);
    qsizetype at = 0;
    for (const char* expected :
         {"Harbour Repairs", "REPAIR RECEIPT", "Mette Holm", "iPhone 13", "05.03.2026 10:30",
          "REPORTED PROBLEM", "Screen cracked", "UNLOCKING", "Passcode given to the workshop.",
          "THE CUSTOMER ACCEPTS", "I have a backup.", "TERMS", "Keep this receipt", "Customer signature",
          "Page 1 of 1"}) {
        at = text.indexOf(expected, at);
        ASSERT_GE(at, 0) << expected << " in " << text.toStdString();
    }
    EXPECT_FALSE(text.contains("739164") || text.contains("1-5-9-6"));
    EXPECT_EQ(pdf.code(0, 203), "QRCode J-2026-0148");
    EXPECT_EQ(pdf.title(), "Repair receipt J-2026-0148");
}

TEST(IntakeReceipt, PrintsTheFirstSixPhotosThatCanBeRead) {
    Papers papers;
    for (int i = 0; i < 9; ++i) papers.addPhoto(QStringLiteral("%1.jpg").arg(i), i != 2);
    EXPECT_EQ(photosIn(build(JobDoc::intake, papers.records, papers.issuer)), 5);
}

TEST(IntakeReceipt, IsSignedOnThePageOfItsTerms) {
    Papers papers;
    for (int photos = 1; photos <= 6; ++photos) {
        papers.addPhoto(QStringLiteral("%1.jpg").arg(photos));
        const PdfReader pdf = papers.made(JobDoc::intake);
        for (int page = 0; page < pdf.pageCount(); ++page)
            EXPECT_EQ(pdf.text(page).contains("TERMS"), pdf.text(page).contains("Customer signature"));
    }
}

TEST(IntakeReceipt, SignatureLinesStandLevelWhateverTheName) {
    Papers papers;
    papers.records.job.technician = QString("Maximiliane von Hohenberg ").repeated(4);
    const PdfReader pdf = papers.made(JobDoc::intake);
    EXPECT_NEAR(pdf.placeOf(0, "Customer signature").top(), pdf.placeOf(0, "Technician: ").top(), 1.5);
}

// The pad is far larger than what is written on it.
TEST(IntakeReceipt, ASignatureIsAsLargeAsItWasWritten) {
    Papers papers;
    QImage pad(2768, 740, QImage::Format_ARGB32);
    pad.fill(Qt::transparent);
    QPainter(&pad).fillRect(900, 300, 640, 160, Qt::black);
    pad.save(papers.folder.filePath("signature.png"));
    papers.records.job.intakeSignature = "signature.png";
    const QByteArray pdf = build(JobDoc::intake, papers.records, papers.issuer);
    const QRectF caption = PdfReader(pdf).placeOf(0, "Customer signature");
    const QImage page = PdfPreview(pdf).image(0, 595); // a pixel for each point
    int width = 0;
    for (int x = 0; x < 290; ++x) width += qGray(page.pixel(x, int(caption.top()) - 20)) < 60;
    EXPECT_NEAR(width, 160, 3);
}

TEST(IntakeReceipt, IsMadeWithoutCustomerAndDevice) {
    Papers papers;
    papers.records.customer.reset();
    papers.records.device.reset();
    const QString text = papers.made(JobDoc::intake).text(0);
    EXPECT_TRUE(text.contains("Unknown customer") && text.contains("Unknown device"));
    EXPECT_FALSE(text.contains("UNLOCKING"));
}

TEST(JobLabel, HasTheSizeOfTheLabelAndAReadableCode) {
    struct Size {
        LabelSize size;
        double width, height;
    };
    for (const Size& label :
         {Size{LabelSize::brother62x29, 175.75, 82.20}, Size{LabelSize::dymo89x36, 252.28, 102.05},
          Size{LabelSize::small57x32, 161.57, 90.71}, Size{LabelSize::zebra4x2, 289.13, 144.57}}) {
        Papers papers;
        papers.issuer.settings.labelSize = label.size;
        papers.records.job.number = "QM-2026-00148";
        papers.records.customer->name = "Ida Brzeczyszczykiewicz-Papadopoulou-Hadjigeorgiou-Kowalska";
        const PdfReader pdf = papers.made(JobDoc::label);
        EXPECT_EQ(pdf.pageCount(), 1);
        EXPECT_NEAR(pdf.size(0).width(), label.width, 0.01);
        EXPECT_NEAR(pdf.size(0).height(), label.height, 0.01);
        EXPECT_EQ(pdf.code(0, 203), "QRCode QM-2026-00148");
        EXPECT_TRUE(pdf.text(0).contains("QM-2026-00148"));
        EXPECT_TRUE(pdf.text(0).contains("Apple iPhone 13"));
        EXPECT_TRUE(pdf.text(0).contains("Ida Brz")); // cut within the word, not before it
        EXPECT_LT(pdf.textBounds(0).right(), label.width);
        EXPECT_TRUE(pdf.isBlackAlone());
    }
}

TEST(DocumentLanguage, DocumentsMadeAtOnceDontMix) {
    L10n::install("de", R"({"Reported problem": "Fehlerbeschreibung", "Terms": "Bedingungen"})");
    L10n::install("da", R"({"Reported problem": "Fejl", "Terms": "Betingelser"})");
    const auto isWhole = [](int number) {
        Papers papers;
        const bool german = number % 2 == 0;
        papers.records.customer->language = german ? "de" : "da";
        const QString text = papers.made(JobDoc::intake).text(0);
        return text.contains(german ? "FEHLERBESCHREIBUNG" : "FEJL") &&
               text.contains(german ? "BEDINGUNGEN" : "BETINGELSER");
    };
    QList<int> numbers(40);
    std::iota(numbers.begin(), numbers.end(), 0);
    EXPECT_EQ(QtConcurrent::blockingFiltered(numbers, isWhole).size(), 40);
    EXPECT_EQ(L10n::active(), "en");
}
