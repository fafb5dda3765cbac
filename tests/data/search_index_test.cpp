#include "data/search_index.h"
#include "support/shop.h"

#include <gmock/gmock.h>

using JobTexts = SearchIndex::JobTexts;
using CustomerTexts = SearchIndex::CustomerTexts;
using namespace std::chrono_literals;

namespace {

struct Counter : TestShop {
    Ref<Job> addJob(const QString& customer, const QString& phone, const QString& model,
                    const QString& problem) {
        const Ref<Customer> owner = addCustomer(customer);
        change(owner).phone = phone;
        change(owner).contactPerson = "Contact of " + customer;
        const Ref<Device> device = addDevice(owner, DeviceType::phone, "SN-" + model);
        change(device).model = model;
        now = now + 1min;
        return (*this)->createJob(owner->id, device->id, problem);
    }
    QString found(const QString& typed, JobTexts in = JobTexts::all) {
        QStringList names;
        for (const auto& job : (*this)->search().jobs(typed, in))
            names << (*this)->customer(job->customerId)->name;
        return names.join(' ');
    }
};

} // namespace

TEST(SearchIndex, findsJobsByTheirOwnTextsTheirDeviceAndTheirCustomer) {
    Counter shop;
    const auto mette = shop.addJob("Mette", "+45 12 34 56 78", "iPhone 13", "Cracked SCREEN");
    const auto aase = shop.addJob("Åse", "+45 87 65 43 21", "Galaxy", "Battery");
    shop.change(aase).invoiceNumber = "F-77";
    shop.change(aase).formerNumber = "T-1A2B-9";
    shop->changed();

    const struct {
        const char *typed, *everything, *numbersAndNames;
    } cases[] = {{"", "Åse Mette", "Åse Mette"},
                 {"  ", "Åse Mette", "Åse Mette"},
                 {"screen", "Mette", ""},
                 {" IPHONE ", "Mette", "Mette"},
                 {"sn-gal", "Åse", "Åse"},
                 {"åse", "Åse", "Åse"},
                 {"contact of m", "Mette", ""},
                 {"f-77", "Åse", "Åse"},
                 {"t-1a2b", "Åse", "Åse"},
                 {"12 34", "Mette", "Mette"},
                 {"12 56", "", ""},
                 {"65", "", ""}, // too few digits for a phone
                 {"mettecontact", "", ""}};
    for (const auto& c : cases) {
        EXPECT_EQ(shop.found(c.typed), c.everything) << c.typed;
        EXPECT_EQ(shop.found(c.typed, JobTexts::numbersAndNames), c.numbersAndNames) << c.typed;
    }
}

// The search looks at many places at once: nothing may slip through between them.
TEST(SearchIndex, findsEveryPartOfALongText) {
    Counter shop;
    const QString problem = "q0w1e2r3t4y5u6i7o8p9aAsSdDfFgGhHjJkKlLzZxXcCvVbBnNmM+-";
    shop.addJob("Mette", "", "", problem);
    for (int length = 2; length <= problem.size(); length += 3)
        for (int at = 0; at + length <= problem.size(); ++at) {
            QString part = problem.mid(at, length);
            EXPECT_EQ(shop.found(part), "Mette") << part.toStdString();
            part[length / 2] = '#';
            EXPECT_EQ(shop.found(part), "") << part.toStdString();
        }
}

TEST(SearchIndex, followsEveryChange) {
    Counter shop;
    const auto first = shop.addJob("Mette", "", "iPhone", "Screen");
    shop.addJob("Bo", "", "Galaxy", "Screen");
    EXPECT_EQ(shop.found("screen"), "Bo Mette");

    shop.now = shop.now + 1min;
    shop.change(first).problem = "Water";
    shop->touch(shop.change(first));
    shop->changed();
    EXPECT_EQ(shop.found("screen"), "Bo");
    EXPECT_EQ(shop.found(""), "Mette Bo"); // the last changed first

    shop.replaceRecords();
    shop.change(shop->customer(first->customerId)).name = "Hanne";
    shop->changed();
    EXPECT_EQ(shop.found("hanne"), "Hanne");

    shop->deleteJob(first);
    EXPECT_EQ(shop.found(""), "Bo");

    shop->devices.pop_back(); // news from another computer: the job still names it
    shop->changed();
    EXPECT_EQ(shop.found("galaxy"), "");
    EXPECT_EQ(shop.found("screen"), "Bo");
}

TEST(SearchIndex, findsJobsByTheirCustomerWhateverOthersComeAndGo) {
    Counter shop;
    shop.addJob("Mette", "", "iPhone", "Screen");
    shop.addJob("Bo", "", "Galaxy", "Screen");
    EXPECT_EQ(shop.found("bo"), "Bo");
    shop.addJob("Ida", "", "Pixel", "Screen");
    EXPECT_EQ(shop.found("ida"), "Ida");

    const Ref<Customer> ida = shop->customers.back(); // her job comes from another computer before she does
    shop->customers.pop_back();
    shop->changed();
    EXPECT_EQ(shop.found("ida"), "");
    shop->customers.push_back(ida);
    shop->changed();
    EXPECT_EQ(shop.found("ida"), "Ida");

    shop->deleteCustomer(shop->customers.front());
    EXPECT_EQ(shop.found("bo"), "Bo");
    EXPECT_EQ(shop.found("pixel"), "Ida");
}

TEST(SearchIndex, findsCustomersByAsManyTextsAsASearchWants) {
    TestShop shop;
    const auto customer = shop.addCustomer("Café Solsikken");
    Customer& about = shop.change(customer);
    about.email = "hi@sol.example", about.contactPerson = "Ida", about.registrationNo = "DK1";
    about.address = "Havnegade 4";
    shop->changed();
    const auto finds = [&](const char* typed, CustomerTexts in) {
        return !shop->search().customers(typed, in).empty();
    };
    const std::pair<const char*, CustomerTexts> firstFoundBy[]{{"CAFÉ", CustomerTexts::nameAndEmail},
                                                               {"sol.ex", CustomerTexts::nameAndEmail},
                                                               {"ida", CustomerTexts::contactPerson},
                                                               {"dk1", CustomerTexts::registrationNo},
                                                               {"havne", CustomerTexts::all}};
    for (const auto& [typed, needed] : firstFoundBy)
        for (const auto in : {CustomerTexts::nameAndEmail, CustomerTexts::contactPerson,
                              CustomerTexts::registrationNo, CustomerTexts::all})
            EXPECT_EQ(finds(typed, in), in >= needed) << typed;
}

TEST(SearchIndex, knowsWhatBelongsToWhomAfterEveryChange) {
    Counter shop;
    const auto mette = shop.addCustomer("Mette"), bo = shop.addCustomer("Bo");
    const auto phone = shop.addDevice(mette, DeviceType::phone);
    const auto job = [&](const Ref<Customer>& whose) { return shop->createJob(whose->id, phone->id, ""); };
    const auto first = job(mette), second = job(bo), third = job(mette);
    using testing::ElementsAre;
    const auto ofMette = [&] { return shop->search().jobsOfCustomer(mette->id); };
    EXPECT_THAT(ofMette(), ElementsAre(first, third));

    shop.replaceRecords();
    EXPECT_THAT(ofMette(), ElementsAre(shop->jobs[0], shop->jobs[2]));
    shop.change(second).customerId = mette->id; // nobody is told
    EXPECT_THAT(ofMette(), ElementsAre(shop->jobs[0], shop->jobs[1], shop->jobs[2]));
    {
        const AppStore::Edit edit(*shop);
        Job& moving = shop->change(shop->jobs[0]);
        EXPECT_EQ(ofMette().size(), 3u);
        moving.customerId = bo->id;
        EXPECT_EQ(ofMette().size(), 2u);
    }
    EXPECT_EQ(ofMette().size(), 2u);
    shop->deleteJob(shop->jobs[1]);
    const auto last = job(mette);
    EXPECT_THAT(ofMette(), ElementsAre(shop->jobs[1], last));
    EXPECT_EQ(shop->search().jobsOfDevice(phone->id).size(), 3u);
    EXPECT_EQ(shop->search().devicesOf(mette->id).size(), 1u);
}

TEST(SearchIndex, listsCustomersByNameAndDevicesByAgeAfterEveryChange) {
    Counter shop;
    for (const char* name : {"Clara", "bo", "Anna"}) shop.addJob(name, "", name, "");
    const auto listed = [&](const char* typed) {
        QStringList all;
        for (const auto& customer : shop->search().customersByName(typed)) all << customer->name;
        for (const auto& device : shop->search().devices(typed)) all << device->model;
        return all.join(' ');
    };
    EXPECT_EQ(listed(""), "Anna bo Clara Anna bo Clara");
    shop.change(shop->customers[1]).name = "Zoe";
    shop.change(shop->devices[0]).createdAt = shop.now;
    shop->changed();
    EXPECT_EQ(listed(""), "Anna Clara Zoe Clara Anna bo");
    EXPECT_EQ(listed("a"), "Anna Clara Zoe Clara Anna");
}
