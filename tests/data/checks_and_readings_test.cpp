/*
 * Checks what happens to a job's checks and board readings, and to its device, when scans,
 * checklists and profiles are applied. Each test gets its own shop with one customer, phone and
 * job. Several tests call replaceRecords() and then pass on the job or device they already held,
 * so the shop has to find the current record for it. Results are therefore read from a freshly
 * fetched record.
 */
#include "support/shop.h"

#include <gmock/gmock.h>

namespace {

class Bench : public testing::Test {
protected:
    static CheckResult check(const QString& key, CheckStatus status, bool automated = false) {
        CheckResult made;
        made.key = key;
        made.status = status;
        made.automated = automated;
        return made;
    }

    TestShop shop;
    Ref<Customer> customer = shop.addCustomer("Maja Holm");
    Ref<Device> device = shop.addDevice(customer, DeviceType::phone);
    Ref<Job> job = shop->createJob(customer->id, device->id, "");
};

TEST_F(Bench, AScanReplacesTheOneBefore) {
    ScanResult scan;
    scan.platform = "macOS";
    // A check that wasn't tested gives no score, hence "health n/a" in the note.
    scan.checks = {check("a.disk", CheckStatus::notTested, true)};
    shop->applyScan(job, scan);
    job = shop->stored(job);
    EXPECT_EQ(job->notes.last().text, "Live macOS scan: 1 automated check, health n/a");
    EXPECT_EQ(job->status, JobStatus::diagnosing);

    scan.checks = {check("a.disk", CheckStatus::pass, true), check("a.ram", CheckStatus::fail, true)};
    shop.replaceRecords();
    shop->applyScan(job, scan);
    job = shop->job(job->id);
    EXPECT_EQ(job->notes.last().text, "Live macOS scan: 2 automated checks, health 50");
    // 23 checks of the phone and 2 from the scan. Had the earlier a.disk stayed, there would be
    // 26. One pass and one fail make the health of 50.
    EXPECT_EQ(job->checks.size(), 25);
    EXPECT_EQ(job->checks[1].key, "a.ram");
    EXPECT_EQ(shop->latestScore(device->id), 50);
}

TEST_F(Bench, AChecklistLoadedAnewKeepsAnswersAndOwnChecks) {
    shop.change(job).checks.prepend(check("a.disk", CheckStatus::pass, true));
    shop.change(job).checks.append(check("c.1", CheckStatus::fail));
    shop.change(device).type = DeviceType::laptop;
    shop->reloadChecklist(job);
    job = shop->stored(job);
    // The scan's check stays first and the shop's own last, around the 19 for a laptop that
    // replace the phone's.
    ASSERT_EQ(job->checks.size(), 1 + 19 + 1);
    EXPECT_EQ(job->checks.first().key, "a.disk");
    EXPECT_EQ(job->checks.last().key, "c.1");

    // Index 0 is the scan's check, so index 3 lies within the laptop's checklist.
    shop.change(job).checks[3].status = CheckStatus::pass;
    const QString answered = job->checks[3].key;
    shop->reloadChecklist(job);
    job = shop->stored(job);
    EXPECT_EQ(job->checks[3].key, answered);
    EXPECT_EQ(job->checks[3].status, CheckStatus::pass);
}

TEST_F(Bench, ReadingsAreFoundAgainAfterNewsFromElsewhere) {
    BoardReading reading;
    reading.part = "U2";
    reading.value = "512";
    shop->addReading(job, reading);
    // The reading named nobody; adding it filled this in.
    EXPECT_EQ(shop->stored(job)->readings[0].by, "Anna");
    shop.replaceRecords();
    shop->markGood(job, reading, true);
    EXPECT_TRUE(shop->job(job->id)->readings[0].goodBoard);
    shop->removeReading(job, reading);
    EXPECT_TRUE(shop->job(job->id)->readings.isEmpty());
}

TEST_F(Bench, ReadingsWithoutAnIdAreToldApart) {
    for (const char* net : {"VCC_MAIN", "GND"}) shop.change(job).readings.append({.id = "", .net = net});
    // Both ids are empty, so matching by id alone could remove the first. The second is the one
    // that must go.
    shop->removeReading(job, shop->stored(job)->readings[1]);
    job = shop->stored(job);
    ASSERT_EQ(job->readings.size(), 1);
    EXPECT_EQ(job->readings[0].net, "VCC_MAIN");
}

TEST_F(Bench, AScanTellsAboutTheDevice) {
    shop.change(device).brand = "Apple";
    shop.change(device).os = DeviceOs::macos;
    // A blank brand and an unknown system must leave the device's own values alone, while the
    // model is trimmed.
    const OrderedMap<QString> profile{
        {"brand", " "}, {"model", " MacBook "}, {"os", "beos"}, {"cpu", "M2"}, {"ram", "16 GB"}};
    shop.replaceRecords();
    shop->applyProfileToDevice(device, profile);
    // Applied twice on purpose: the notes must not repeat the processor and memory.
    shop->applyProfileToDevice(device, profile);
    device = shop->device(device->id);
    EXPECT_EQ(device->title(), "Apple MacBook");
    EXPECT_EQ(device->os, DeviceOs::macos);
    EXPECT_EQ(device->notes, "M2, 16 GB RAM");
}

} // namespace
