/*
 * Turns a device report into a repair job and checks what arrives in the shop: the checks, the
 * note with the IMEI and the device of the customer. The other tests follow the report on its own,
 * with the order of importance in its verdict and the names of its files. They all start from the
 * same sample and change single fields of it.
 */
#include "probing/report_job.h"
#include "support/shop.h"

#include <gmock/gmock.h>

namespace {

// The order of the sections matters, as the tests reach the battery as the second and remove the
// parts to confirm as the last.
DeviceReport iPhone() {
    return {.platform = "iOS",
            .id = "00008110",
            .model = "iPhone 13",
            .brand = "Apple",
            .os = DeviceOs::ios,
            .osVersion = "iOS 18.3",
            .serial = "F4XQ7K2LM9",
            .imei = "350000000000006",
            .storage = "128 GB",
            .sections = {{"Device", {{"Wi-Fi address", "3c:06"}}},
                         {"Battery", {{"Battery health", "68%", RowStatus::fail, 3}}},
                         partsToConfirm("Face ID / Touch ID", "Look")}};
}

TEST(ReportJob, HasTheReportAsItsDiagnosis) {
    TestShop shop;
    const auto customer = shop.addCustomer("Maja Holm");
    const auto job = createJobFrom(iPhone(), customer->id, *shop);
    EXPECT_EQ(job->problem, "USB verification report");
    EXPECT_EQ(job->status, JobStatus::diagnosing);
    // The key is made from the section and the label in small letters, with the space and the
    // hyphen turned into underscores.
    EXPECT_EQ(job->checks[0].key, "a.usb.device.wi_fi_address");
    EXPECT_EQ(job->checks[0].weight, 0);
    EXPECT_EQ(job->checks[1].category, "USB · Battery");
    EXPECT_EQ(job->checks[1].status, CheckStatus::fail);
    EXPECT_EQ(job->notes.last().text, "IMEI 350000000000006");
    EXPECT_TRUE(job->notes.last().internal);

    const auto device = shop->devicesOf(customer->id).front();
    EXPECT_EQ(device->title(), "Apple iPhone 13");
    EXPECT_EQ(device->notes, "128 GB");
    // A second job from the same report finds the device again, so the customer still has one.
    EXPECT_EQ(createJobFrom(iPhone(), customer->id, *shop)->deviceId, device->id);
    EXPECT_EQ(shop->devicesOf(customer->id).size(), 1u);
}

TEST(DeviceReport, SaysWhatMattersFirst) {
    DeviceReport report = iPhone();
    EXPECT_EQ(report.verdict(), "1 problem found");
    // One row is eased step by step. A failure hides everything else, then attention does, and the
    // parts to confirm are mentioned when neither is left.
    report.sections[1].rows[0].status = RowStatus::attention;
    EXPECT_EQ(report.verdict(), "1 item needs attention");
    report.sections[1].rows[0].status = RowStatus::normal;
    EXPECT_EQ(report.verdict(), "No problems found · 6 items to confirm");
    report.sections.removeLast();
    EXPECT_EQ(report.verdict(), "No problems found");
}

TEST(DeviceReport, NamesFilesThatStayInTheirFolder) {
    DeviceReport report = iPhone();
    report.at = Time::local(2025, 3, 7, 9, 5);
    report.model = "(?)";
    report.serial = "../../etc/x";
    // Each run of characters unfit for a file name becomes one hyphen: "(?)" gives "-" and
    // "../../etc/x" gives "-etc-x", so no slash can lead out of the folder. Without a serial
    // number the id takes its place.
    EXPECT_EQ(report.fileStem(), "-_-etc-x_20250307-0905");
    report.serial = "";
    report.id = "emulator-5554";
    EXPECT_EQ(report.fileStem(), "-_emulator_20250307-0905");
}

} // namespace
