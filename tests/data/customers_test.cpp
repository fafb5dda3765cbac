/*
 * Tests how customers are recognised, sorted, saved from a form, deleted and anonymised. Every
 * test starts from a fresh shop with one customer and her phone. Deleting a customer takes her
 * devices and jobs along, but is refused while an invoice, credit, a device bought from her or a
 * credited sale still needs her. Anonymising keeps the records and takes the personal details out
 * of them.
 */
#include "data/customer_jobs.h"
#include "models/fields.h"
#include "support/shop.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

template <class T> std::vector<std::string> namesOf(const Records<T>& records) {
    std::vector<std::string> names;
    for (const auto& record : records) names.push_back(record->name.toStdString());
    return names;
}

class Customers : public testing::Test {
protected:
    TestShop shop;
    Ref<Customer> maja = shop.addCustomer("Maja Holm");
    Ref<Device> phone = shop.addDevice(maja, DeviceType::phone);
};

TEST_F(Customers, TheSamePersonIsRecognised) {
    shop.change(maja).phone = "1234-5678";
    shop.change(maja).email = "maja@holm.dk";
    // The stored 1234-5678 is found with +45 or 0045 in front and with other spacing; name and
    // email are found whatever their case and extra blanks. The last digits alone match nobody,
    // and neither do empty fields.
    const struct {
        const char *name, *phone, *email;
        bool same;
    } cases[]{
        {"M", "+45 12 34 56 78", "", true}, {"M", "0045 1234 5678", "", true}, {" maja  HOLM ", "", "", true},
        {"M", "", "MAJA@holm.dk ", true},   {"", "5678", "", false},           {"", "", "", false},
    };
    for (const auto& [name, phone, email, same] : cases) {
        Customer typed;
        typed.name = name, typed.phone = phone, typed.email = email;
        EXPECT_EQ(shop->similarCustomers(typed).size(), same ? 1u : 0u) << name << phone << email;
    }
    // A stored customer is not reported as similar to itself.
    EXPECT_TRUE(shop->similarCustomers(*maja).empty());
}

TEST_F(Customers, AreSortedByName) {
    for (const char* name : {"Émile", "Zoe", "Bert", "anna"}) shop.addCustomer(name);
    // Case does not count, but É comes after Z, so Émile is last instead of standing between Bert
    // and Maja.
    EXPECT_THAT(namesOf(shop->customersSorted()), ElementsAre("anna", "Bert", "Maja Holm", "Zoe", "Émile"));
}

TEST_F(Customers, AFormSavesOverNewsFromElsewhere) {
    // These copies play a form that was opened before the credit was given. They keep their ids,
    // so saving them updates the records and adds none, and the old credit in the copy must not
    // overwrite the 50.
    Customer customer = *maja;
    Device device = *phone;
    shop.change(maja).credit = 50; // given back at another counter meanwhile
    customer.phone = "11223344";
    device.model = "Pixel";
    shop->upsertCustomer(customer);
    shop->upsertDevice(device);
    EXPECT_EQ(shop->customers.size(), 1u);
    EXPECT_EQ(shop->customer(maja->id)->phone, "11223344");
    EXPECT_DOUBLE_EQ(shop->customer(maja->id)->credit, 50);
    EXPECT_EQ(shop->devices.size(), 1u);
    EXPECT_EQ(shop->device(phone->id)->model, "Pixel");
}

TEST_F(Customers, StayWhenTheBooksNeedThem) {
    const Ref<Customer> other = shop.addCustomer("Ida");
    // The two flags tell whether deleting the customer and deleting only the phone succeed. An
    // invoice for the phone in Ida's name blocks both: the phone is needed, and Maja cannot go
    // without it.
    const struct {
        const char* what;
        std::function<void()> happened;
        bool customerGoes, deviceGoes;
    } cases[]{
        {"nothing", [] {}, true, true},
        {"a repair", [&] { shop->createJob(maja->id, phone->id, ""); }, true, true},
        {"the device's invoice in another name",
         [&] { shop->issueInvoice(shop->createJob(other->id, phone->id, "")); }, false, false},
        {"an invoice without device", [&] { shop->issueInvoice(shop->createJob(maja->id, "", "")); }, false,
         true},
        {"credit", [&] { shop.change(maja).credit = 0.01; }, false, true},
        {"a device bought from them",
         [&] {
             const auto used = std::make_shared<UsedDevice>();
             used->sellerId = maja->id, used->deviceId = phone->id;
             shop->usedDevices.push_back(used);
         },
         false, false},
        {"a credited sale",
         [&] {
             const auto sale = std::make_shared<Sale>();
             sale->customerId = maja->id;
             sale->creditNotes.emplaceBack();
             shop->sales.push_back(sale);
         },
         false, true},
    };
    for (const auto& [what, happened, customerGoes, deviceGoes] : cases) {
        SCOPED_TRACE(what);
        for (const bool whole : {true, false}) {
            shop->jobs.clear(), shop->sales.clear(), shop->usedDevices.clear();
            // The round before may have deleted from these lists, so each round fills them again.
            shop->customers = {maja, other}, shop->devices = {phone};
            happened();
            shop.replaceRecords();
            const bool gone = whole ? shop->deleteCustomer(maja) : shop->deleteDevice(phone);
            EXPECT_EQ(gone, whole ? customerGoes : deviceGoes);
            // Deleting the phone leaves both customers. Deleting Maja leaves only Ida, and the
            // phone goes too.
            EXPECT_EQ(shop->customers.size(), whole && gone ? 1u : 2u);
            EXPECT_EQ(shop->devices.size(), gone ? 0u : 1u);
            EXPECT_TRUE(!gone || shop->jobsOfDevice(phone->id).empty());
        }
    }
}

TEST_F(Customers, TakeAlsoTheJobsThatOthersBookedForTheirDevices) {
    const Ref<Customer> other = shop.addCustomer("Ida");
    const Ref<Job> own = shop->createJob(maja->id, "", ""),
                   booked = shop->createJob(other->id, phone->id, "");
    shop->createJob(other->id, "", "");
    // Maja's own job has no device, and the other one was booked by Ida for Maja's phone. Ida's
    // second job touches neither, so it is the one that remains after the deletion.
    EXPECT_THAT(jobsConcerning(*shop, maja->id), ElementsAre(own, booked));
    EXPECT_TRUE(shop->deleteCustomer(maja));
    EXPECT_EQ(shop->jobs.size(), 1u);
}

TEST_F(Customers, AnonymisedLeaveNoPersonalData) {
    shop.change(maja).phone = "12345678";
    shop.change(maja).registrationNo = "DK1";
    const Ref<Job> job = shop->createJob(maja->id, phone->id, "Broken");
    shop.change(job).returnAddress = "Street 1";
    shop.change(job).unlockCode = "1234";
    shop.change(job).photos.append({.file = "photo.jpg"});
    shop->issueInvoice(job);
    const auto checkIn = std::make_shared<SelfCheckIn>();
    checkIn->name = "Maja", checkIn->phone = "12345678", checkIn->email = "maja@holm.dk",
    checkIn->jobId = job->id;
    shop->selfCheckIns.push_back(checkIn);

    shop.replaceRecords();
    shop->anonymiseCustomer(maja);
    const Ref<Customer> now = shop->customer(maja->id);
    EXPECT_TRUE(now->anonymised);
    EXPECT_EQ(now->name, "Deleted customer");
    // The written records are searched as text, so a detail left in any of their fields is
    // noticed, also in the job and the check-in.
    std::string all =
        writeRecord(*now) + writeRecord(*shop->job(job->id)) + writeRecord(*shop->selfCheckIns[0]);
    // "1234" is the unlock code and also the start of the phone number, so either of them would be
    // found by it.
    for (const char* personal : {"Maja", "12345678", "DK1", "Street 1", "1234", "photo.jpg", "holm.dk"})
        EXPECT_EQ(all.find(personal), std::string::npos) << personal;
    // The fault that was reported stays in the job.
    EXPECT_NE(all.find("Broken"), std::string::npos);
    EXPECT_EQ(shop->activity.back()->text, "Customer Maja Holm anonymised");
}

} // namespace
