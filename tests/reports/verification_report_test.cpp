/*
 * Builds the verification report of a phone read over USB and checks the PDF made from it.
 * iPhone() returns a complete reading and shop() an issuer, both new on each call, so a test can
 * add to or empty its own copy without touching the others. The tests cover the usual report, a
 * fuller one that must still fit on one page, and one with values unknown.
 */
#include "reports/pdf_reader.h"
#include "reports/verification_report.h"

#include <QFile>
#include <QRegularExpression>
#include <gmock/gmock.h>

namespace {

// The battery health is the one row set to attention, which gives the verdict "1 item needs
// attention". Another such row would change the text expected below.
DeviceReport iPhone() {
    using enum RowStatus;
    const QString genuine = "Original / genuine";
    DeviceReport report{
        .platform = "iOS",
        .id = "00008110-000A4C8E3C61801E",
        .model = "iPhone 13 Pro",
        .brand = "Apple",
        .os = DeviceOs::ios,
        .osVersion = "iOS 18.3",
        .serial = "G6TF90XQ0D8Y",
        .storage = "128 GB",
        .batteryHealth = 79,
        .cycles = 812,
        .sections = {{"Device",
                      {{"Model", "iPhone 13 Pro (iPhone14,2)"},
                       {"Device name", "Jonas's iPhone"},
                       {"iOS version", "iOS 18.3 (22D63)"},
                       {"Serial number", "G6TF90XQ0D8Y"},
                       {"IMEI", "35 391812 046177 9"},
                       {"Sales model", "MLVA3QN/A"},
                       {"Sales type", "Retail (new)", normal},
                       {"Wi-Fi address", "3c:06:30:1f:a8:42"},
                       {"Bluetooth address", "3c:06:30:1f:a8:43"},
                       {"UDID", "00008110-000A4C8E3C61801E"}}},
                     {"Battery",
                      {{"Battery health", "79%", attention},
                       {"Charge cycles", "812", normal},
                       {"Design capacity", "3095 mAh"},
                       {"Actual full capacity", "2445 mAh"},
                       {"Temperature", "27.4 °C", normal},
                       {"Charge level", "64% (charging)"}}},
                     {"Storage", {{"Capacity", "128 GB (119 GB)"}, {"Free space", "41.6 GB (35%)", normal}}},
                     {"Activation and security",
                      {{"Activation", "Activated", normal},
                       {"Find My (Activation Lock)", "Off", normal},
                       {"Passcode set", "Yes"}}},
                     partsToConfirm("Face ID / Touch ID", genuine)},
        .at = Time::local(2026, 3, 5, 10, 26)};
    // The parts must stay the last section for this to reach them. They are marked as confirmed
    // except the mainboard, which keeps its state so that "Not checked" appears in the report as
    // well.
    for (ReportRow& part : report.sections.last().rows)
        if (part.label != "Mainboard") part.status = normal;
    return report;
}

Issuer shop() {
    Issuer issuer;
    issuer.settings.businessName = "Havnens Værksted";
    issuer.settings.address = "Havnegade 12, 1058 København K";
    return issuer;
}

TEST(VerificationReport, IsOnePageWithVerdictAndEveryRow) {
    const QByteArray made = buildVerificationReport(iPhone(), "Anna Lund", shop());
    // Keeps the PDF for looking at when the variable names a folder. If the file can't be opened
    // the test goes on, as nothing below needs it.
    if (const QString folder = qEnvironmentVariable("QUELMO_SCREENSHOTS"); !folder.isEmpty()) {
        QFile file(folder + "/verification.pdf");
        if (file.open(QFile::WriteOnly)) file.write(made);
    }
    const PdfReader pdf(made);
    // The text is read from the first page alone, so a second page would hide rows from the checks
    // below.
    ASSERT_EQ(pdf.pageCount(), 1);
    EXPECT_EQ(pdf.title(), "Verification report iPhone 13 Pro");
    const QString text = pdf.text(0);
    for (const char* expected :
         {"VERIFICATION REPORT", "iOS 18.3 · 128 GB · S/N G6TF90XQ0D8Y", "1 item needs attention", "BATTERY",
          "PARTS (CONFIRM ON DEVICE)", "Original / genuine", "Not checked",
          "Read over USB on 05.03.2026 10:26 by Anna Lund. Values"})
        EXPECT_TRUE(text.contains(expected)) << expected << " in " << text.toStdString();
    // Spaces in the model become hyphens, and 5 March 2026, 10:26 becomes 20260305-1026.
    EXPECT_EQ(fileNameOf(iPhone()), "Verification_iPhone-13-Pro_G6TF90XQ0D8Y_20260305-1026.pdf");
}

TEST(VerificationReport, IsOnePageForThePhoneThatTellsMost) {
    DeviceReport report = iPhone();
    // Sections are reached by their place in iPhone(): 0 is the device, 1 the battery.
    report.sections[0].rows << ReportRow{"IMEI 2", "35 391812 046178 7"} << ReportRow{"Baseband", "4.30.01"};
    report.sections[1].rows << ReportRow{"Battery serial", "F8Y2187K0PLP"};
    // Three more contact lines take further room from the same page.
    Issuer issuer = shop();
    issuer.settings.phone = "+45 12 34 56 78";
    issuer.settings.email = "a.rather.long.address@havnens-vaerksted.example";
    issuer.settings.website = "www.havnens-vaerksted.example";
    EXPECT_EQ(PdfReader(buildVerificationReport(report, "Anna Lund", issuer)).pageCount(), 1);
}

TEST(VerificationReport, SaysWhatItDoesNotKnow) {
    DeviceReport report = iPhone();
    // Only the report's own fields are emptied; the rows in its sections still hold 79%, 812 and
    // the rest.
    report.batteryHealth = report.cycles = std::nullopt;
    report.serial = report.storage = "";
    const QString text = PdfReader(buildVerificationReport(report, "", shop())).text(0);
    // Without a serial number its label must go too, and without a name the "by" in the line
    // below.
    EXPECT_FALSE(text.contains("S/N"));
    EXPECT_TRUE(text.contains("Read over USB on 05.03.2026 10:26. Values"));
    // One lone dash for each of the four fields emptied above. The pattern wants blanks around the
    // dash, so hyphens as in Wi-Fi or the UDID don't count.
    EXPECT_EQ(text.count(QRegularExpression("(^|\\s)-\\s")), 4);
}

} // namespace
