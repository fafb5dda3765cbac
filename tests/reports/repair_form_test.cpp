/*
 * Checks the data behind the repair form, and in the last test its PDF too. Offer holds a shop, a
 * job and a device at a fixed moment; a test changes their fields, and form() then works out the
 * data afresh from what they hold. The rows are looked up by key through value(), and missing()
 * tells in words what must still be filled in.
 */
#include "reports/repair_form.h"

#include "models/format.h"
#include "reports/job_doc.h"
#include "reports/pdf_reader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace testing;

namespace {

struct Offer {
    Offer() {
        shop.businessName = "Harbour Repairs";
        shop.address = "Quay 1";
        shop.phone = "12 34";
        shop.email = "a@b.example";
        shop.taxRate = 25;
        job.problem = "No picture";
        job.repairTitle = "New screen";
        job.lineItems = {{.description = "Screen", .qty = 1, .unitPrice = 100}};
    }
    RepairFormData form() const {
        // Runs under the shop's formats and is repeated on each call, so a change to job, shop or
        // device shows in the next result.
        return Fmt::with(shop, [&] { return repairFormData(job, shop, "Mette", &device); });
    }
    QString value(const QString& key) const {
        for (const RepairFormRow& row : form().rows())
            if (row.key == key) return row.value;
        // Something no row holds, so that a missing row can't pass for an empty one.
        return "no such row";
    }

    // Stands for now in these tests; the dates and day counts expected below are reckoned from
    // this evening.
    ClockOverride clock{[] { return Time::local(2026, 3, 5, 18); }};
    AppSettings shop;
    Job job;
    Device device{.brand = "Apple", .model = "iPhone 13", .serial = "X1"};
};

} // namespace

TEST(RepairForm, SaysWhatIsStillMissing) {
    Offer offer;
    offer.device.type = DeviceType::phone;
    EXPECT_EQ(offer.value("c"), "Apple iPhone 13 · Phone · S/N X1");
    EXPECT_THAT(offer.form().missing(), ElementsAre("Time to complete the repair"));

    offer.job.lineItems.clear();
    offer.job.formPriceMethod = "By the hour";
    // Without the address two rows lack their content: the address itself and the place to hand
    // over the goods. A country alone doesn't fill them.
    offer.shop.address.clear();
    offer.shop.countryName = "Denmark";
    EXPECT_THAT(offer.form().missing(),
                ElementsAre("Geographical address", "Price for repair: calculation method and maximum price",
                            "Time to complete the repair", "Place to hand over the goods"));
    EXPECT_EQ(offer.form().rows().size(), 15);
    // A replacement adds one row, the 16th.
    offer.job.formReplacement = true;
    EXPECT_EQ(offer.form().rows().size(), 16);
    EXPECT_EQ(offer.value("g.cost"), "Free of charge");
}

TEST(RepairForm, BindsForThirtyDaysAtLeast) {
    Offer offer;
    offer.job.formValidityDays = 14;
    // The 14 days asked for are raised to 30: 5 March plus 30 days is 4 April. The 45 days below
    // stand as they are and end on 19 April.
    EXPECT_EQ(fmtDate(offer.form().validUntil), "04.04.2026");
    offer.job.formValidityDays = 45;
    EXPECT_EQ(fmtDate(offer.form().validUntil), "19.04.2026");
}

TEST(RepairForm, FillsInTheDaysUpToThePromise) {
    Offer offer;
    const auto days = [&](Time promised) {
        // Emptied first, so that the number returned comes from this prefill and not from the call
        // before.
        offer.job.formDays.reset();
        offer.job.promisedAt = promised;
        prefillRepairForm(offer.job, offer.shop, {}, nullptr);
        return offer.job.formDays;
    };
    EXPECT_EQ(days(Time::local(2026, 3, 7, 9)), 2);
    // One hour ahead still makes a whole day, and so does a promise already past, as on the next
    // line: the form never gets 0 or less here.
    EXPECT_EQ(days(Time::local(2026, 3, 5, 19)), 1);
    EXPECT_EQ(days(Time::local(2026, 3, 1)), 1);
}

TEST(RepairForm, AddsTaxToTheFeeWherePricesLeaveItOut) {
    Offer offer;
    offer.shop.pricesIncludeTax = false;
    offer.shop.diagnosisFee = 100;
    // 100 plus 25 % tax is 125, in both rows that name the fee.
    EXPECT_THAT(offer.value("k").toStdString(), HasSubstr("125,00"));
    EXPECT_THAT(offer.value("e").toStdString(), HasSubstr("125,00"));

    const JobRecords records{offer.job, Customer{.name = "Mette"}, offer.device};
    const QString paper = PdfReader(build(JobDoc::repairForm, records, {offer.shop, {}})).text(0);
    EXPECT_TRUE(paper.contains("Apple iPhone 13") && paper.contains("Harbour Repairs will carry out"));
}
