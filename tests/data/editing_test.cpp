/*
 * Tests that an edit of the shop happens completely or not at all. A table of operations is run
 * through edit() three ways: failing at the end, succeeding, and on a shop that is open elsewhere;
 * the shop's JSON before and after shows whether anything stayed behind. Other tests cover
 * permissions, caught errors, the copies an edit writes to, the deletion of files and the
 * comparison of two shop states. data/edit.h has to stay the first include, or the check below
 * could trip over a parser that another header brought in.
 */
#include "data/edit.h"
#ifdef SIMDJSON_H
#error "the JSON parser is back in the store's header"
#endif

#include "data/changes.h"
#include "data/demo_data.h"
#include "data/search_index.h"
#include "support/shop.h"
#include "util/files.h"

#include <gtest/gtest.h>

// A shop with a bit of everything.
class Editing : public testing::Test {
protected:
    Editing() {
        loadDemoData(*shop);
        job = shop->jobs[1]; // ready, with an invoice
        open = shop->jobs[2];
        customer = shop->customer(open->customerId);
        part = shop->items[6];
        order = shop->orders[0];
        card = shop->sellGiftCard("Card", 50);
        appointment = shop->addAppointment(shop.now, customer->id, open->deviceId, 30, "Broken");
        checkIn = shop->addSelfCheckIn({.name = "Ida", .phone = "12345678"});
        // The amounts give the operations below something to work on: paying with credit, for
        // example, spends 10 of these 20.
        shop.change(customer).credit = 20;
        shop.change(customer).points = 5;
        shop->settings.loyaltyEvery = 10;
        shop->settings.pointValue = 1;
        shop->settings.diagnosisFee = 10;
        // edit() takes no shop as an argument and works on the one this pointer names.
        store = &*shop;
    }
    // Runs before the members are destroyed, so the pointer does not outlive the shop.
    ~Editing() override { store = nullptr; }

    // Plays another counter that holds the data, by writing a lock with a foreign session and the
    // current time into the folder. Both %1 are filled by the one arg(). A failed ASSERT leaves
    // only this function, not the test that called it.
    void openElsewhere() {
        const QString lock = R"({"session":"other","device":"Counter","since":"%1","at":"%1"})";
        writeFile(shop.path("quelmo.lock"), lock.arg(shop.now.iso()).toUtf8());
        finished(shop->checkLock());
        ASSERT_TRUE(shop->readOnly());
    }

    // Stays ahead of the members below: stranger is added to the shop while the members are set
    // up, before the constructor's body loads the sample.
    TestShop shop;
    Ref<Job> job, open;
    Ref<Customer> customer, stranger = shop.addCustomer("Bo");
    Ref<PriceItem> part;
    Ref<PurchaseOrder> order;
    Ref<GiftCard> card;
    Ref<Appointment> appointment;
    Ref<SelfCheckIn> checkIn;

    const LineItem line{.description = "Labour", .qty = 1, .unitPrice = 10};
    using Operation = std::function<void(AppStore&)>;
    // The lambdas capture the fixture and not the records, so they may be written here although
    // job, open and the others are only set later, in the constructor's body. They go on using the
    // records from then, even after an edit has put newer copies in the shop. A new operation
    // belongs in this table and must change something, as the first test expects exactly one
    // notification from it.
    const std::vector<std::pair<const char*, Operation>> operations{
        {"create job", [&](AppStore& s) { s.createJob(customer->id, open->deviceId, "Dead"); }},
        {"set status", [&](AppStore& s) { s.setStatus(open, JobStatus::cancelled); }},
        {"decline quote", [&](AppStore& s) { s.declineQuote(open, true); }},
        {"hand over", [&](AppStore& s) { s.handOver(open, Payment{.amount = 10, .method = "Card"}); }},
        {"send back", [&](AppStore& s) { s.shipBack(open, {}, "77"); }},
        {"take job", [&](AppStore& s) { s.takeJob(open); }},
        {"pickup", [&](AppStore& s) { s.setPickup(open, shop.now); }},
        {"delete job", [&](AppStore& s) { s.deleteJob(open); }},
        {"add line", [&](AppStore& s) { s.addLine(open, line); }},
        {"add part", [&](AppStore& s) { s.addItemToJob(open, part); }},
        {"remove line", [&](AppStore& s) { s.removeLine(open, open->lineItems[0]); }},
        {"change line", [&](AppStore& s) { s.changeLine(open, open->lineItems[0], line); }},
        {"reading", [&](AppStore& s) { s.addReading(open, {.part = "U1"}); }},
        {"checklist", [&](AppStore& s) { s.reloadChecklist(open); }},
        {"invoice", [&](AppStore& s) { s.issueInvoice(open); }},
        {"combined invoice", [&](AppStore& s) { s.issueCombinedInvoice(customer->id, {open}); }},
        {"payment", [&](AppStore& s) { s.addPayment(job, {.amount = 10, .method = "Card"}); }},
        {"pay with credit", [&](AppStore& s) { s.payWithCredit(open, 10); }},
        {"pay with gift card", [&](AppStore& s) { s.payWithGiftCard(open, card->code); }},
        {"credit note", [&](AppStore& s) { s.creditJob(job, {.amount = 1, .reason = "Late"}); }},
        {"redeem points", [&](AppStore& s) { s.redeemPoints(customer); }},
        {"sell gift card", [&](AppStore& s) { s.sellGiftCard("Cash", 10); }},
        {"sell", [&](AppStore& s) { s.createSale({{.qty = 1, .itemId = part->id}}, "Cash"); }},
        {"close day", [&](AppStore& s) { s.closeDay(shop.now, 10, ""); }},
        {"buy in",
         [&](AppStore& s) { s.buyInDevice(s.device(open->deviceId), "ID 7", "Cash", customer, 20, 10); }},
        {"save customer", [&](AppStore& s) { s.upsertCustomer({.name = "New"}); }},
        {"anonymise", [&](AppStore& s) { s.anonymiseCustomer(customer); }},
        {"delete customer", [&](AppStore& s) { s.deleteCustomer(stranger); }},
        {"save item", [&](AppStore& s) { s.upsertItem({.name = "New"}); }},
        {"delete item", [&](AppStore& s) { s.deleteItem(part); }},
        {"stocktake",
         [&](AppStore& s) {
             s.applyStocktake({{part, 99}});
         }},
        {"save purchase", [&](AppStore& s) { s.savePurchase({.lines = {{.qty = 2, .itemId = part->id}}}); }},
        {"delete purchase", [&](AppStore& s) { s.deletePurchase(s.purchases[0]); }},
        {"receive order",
         [&](AppStore& s) {
             s.receiveOrder(order, {{0, 1}}, "");
         }},
        {"cancel order", [&](AppStore& s) { s.cancelOrder(order); }},
        {"job from appointment", [&](AppStore& s) { s.startJobFromAppointment(appointment); }},
        {"confirm check-in", [&](AppStore& s) { s.confirmSelfCheckIn(checkIn); }},
        {"clock in", [&](AppStore& s) { s.clockIn("Anna"); }},
        {"tick note", [&](AppStore& s) { s.toggleTodayNote(s.todayNotes[0]); }},
        {"manual", [&](AppStore& s) { s.addManualLink("https://example.com", "", "", "All"); }},
        {"next number", [&](AppStore& s) { s.setNextNumber("job", 500); }},
    };
};

TEST_F(Editing, AnErrorAtItsEndLeavesEverythingAsItWas) {
    int told = 0;
    const auto listening = shop->listen([&] { ++told; });
    const std::string before = shop->toJson();
    // An hour later, any time that a failed operation leaves behind differs from the one in the
    // JSON above.
    shop.now = shop.now + std::chrono::hours(1);
    for (const auto& [what, operation] : operations) {
        SCOPED_TRACE(what);
        const auto failing = [&, act = operation](AppStore& s) {
            act(s);
            // Thrown when the operation has done all its work, so there is something to undo.
            throw Refusal("no");
        };
        EXPECT_THROW(edit(failing), Refusal);
        EXPECT_EQ(shop->toJson(), before);
    }
    EXPECT_EQ(told, 0);
    // Without the error each of them does change something.
    for (const auto& [what, operation] : operations) {
        SCOPED_TRACE(what);
        // Copies the lists but shares the records in them. That is enough to restore the shop,
        // because an edit writes to copies and leaves these records alone.
        const ShopData kept = *shop;
        edit(operation);
        // One edit tells its listeners once, however many changes it makes. The count returns to
        // zero for the next operation.
        EXPECT_EQ(std::exchange(told, 0), 1);
        // Puts back only the data, so that every operation starts from the same shop; otherwise a
        // deleted job would be missing for those after it.
        static_cast<ShopData&>(*shop) = kept;
    }
}

TEST_F(Editing, IsRefusedWhileTheDataIsOpenElsewhere) {
    openElsewhere();
    const std::string before = shop->toJson();
    for (const auto& [what, operation] : operations) {
        SCOPED_TRACE(what);
        // An operation refuses by itself too, not only when it is wrapped in edit().
        EXPECT_THROW(operation(*shop), ShopError);
        EXPECT_THROW(edit(operation), ShopError);
    }
    // The result of these two has to be waited for, so they are tested apart from the table.
    EXPECT_THROW(finished(shop->setPin("Anna", "1234")), ShopError);
    EXPECT_THROW(finished(shop->setSignature(job, "png", true)), ShopError);
    EXPECT_EQ(shop->toJson(), before);
}

// With the staff lock on and Bo signed in, the same change is refused twice, once for a missing
// permission and once because he is no owner. After he gets the permission it goes through,
// without his becoming an owner.
TEST_F(Editing, NeedsTheRight) {
    finished(shop->setPin("Anna", "1234"));
    shop->settings.staff["Anna"].owner = true;
    shop->settings.staffLock = true;
    shop->signedIn = "Bo";
    const auto rename = [](AppStore& s) { s.settings.businessName = "Bo's"; };
    EXPECT_THROW(edit(rename, {.needs = Permission::prices}), ShopError);
    EXPECT_THROW(edit(rename, {.byOwner = true}), ShopError);
    // Both refusals left the name as it was.
    EXPECT_EQ(shop->settings.businessName, "");
    shop->settings.staff["Bo"].permissions = {Permission::prices};
    edit(rename, {.needs = Permission::prices});
    EXPECT_EQ(shop->settings.businessName, "Bo's");
}

// The wrong code makes the inner operation fail. Although the caller swallows that error, the edit
// as a whole must throw and the taking of the job must be undone, or half an operation could be
// stored.
TEST_F(Editing, FailsWithItsPartsThoughSomebodyCatchesTheirErrors) {
    const std::string before = shop->toJson();
    const auto careless = [&](AppStore& s) {
        s.takeJob(open);
        try {
            s.payWithGiftCard(open, "wrong");
        } catch (const Refusal&) {
        }
    };
    EXPECT_ANY_THROW(edit(careless));
    EXPECT_EQ(shop->toJson(), before);
}

TEST_F(Editing, WritesToACopyThatIsTheSameForTheWholeEdit) {
    edit([&](AppStore& s) {
        const Ref<Job> made = s.createJob(customer->id, open->deviceId, "");
        s.change(made).problem = "Dead";
        // The job was made in this edit, so changing it writes to the very record that made points
        // to.
        EXPECT_EQ(made->problem, "Dead");
        // This job is older than the edit, so the first change makes a copy. Later changes in the
        // same edit, such as addNote, must write to that same copy, or own would miss the note.
        Job& own = s.change(open);
        own.problem = "Wet";
        s.addNote(open, "Noted", true);
        EXPECT_EQ(own.notes.last().text, "Noted");
        EXPECT_EQ(&own, s.job(open->id).get());
        // The search within an edit already sees what the edit has changed.
        EXPECT_FALSE(s.search().jobs("wet", SearchIndex::JobTexts::all).empty());
        // Changed after the search has run, so an index kept from then would still say "Wet"; the
        // last check below makes sure it does not.
        own.problem = "Rusty";
    });
    // Whoever held the record before the edit still sees the old text; stored() leads to the
    // current one.
    EXPECT_NE(open->problem, "Rusty");
    EXPECT_EQ(shop->stored(open)->problem, "Rusty");
    EXPECT_EQ(shop->search().jobs("rusty", SearchIndex::JobTexts::all).size(), 1u);
}

TEST_F(Editing, DeletesFilesOnlyWhenItHasSucceeded) {
    finished(shop->addPhoto(open, "picture", "jpg"));
    // Read through stored(), as open still points to the job from before the photo was added.
    const JobPhoto photo = shop->stored(open)->photos[0];
    const auto removeAndFail = [&](AppStore& s) {
        s.removePhoto(open, photo);
        throw Refusal("no");
    };
    EXPECT_THROW(edit(removeAndFail), Refusal);
    // A file cannot be brought back like a record, so it has to survive an edit that fails.
    EXPECT_TRUE(QFile::exists(shop->mediaFile(photo.file)));
    edit([&](AppStore& s) { s.removePhoto(open, photo); });
    // The file is only expected to be gone once the flush is through.
    finished(shop->flush());
    EXPECT_FALSE(QFile::exists(shop->mediaFile(photo.file)));
}

TEST(Changes, NameEachRecordThatDiffers) {
    const auto record = [](const char* id) { return std::make_shared<Customer>(Customer{.id = id}); };
    Records<Customer> all;
    for (const char* id : {"a", "b", "c", "d", "e", "f"}) all.push_back(record(id));
    // Makes a list from letters. A small letter from a to f gives the shared record itself, which
    // counts as unchanged. Any other letter gives a new record with the small letter as its id: D
    // is a changed d, while X is an addition, since x was not there before.
    const auto customers = [&](const char* ids) { // capitals are new copies
        Records<Customer> list;
        for (const char* id = ids; *id; ++id) {
            const QString typed = QChar(*id), small = typed.toLower();
            const auto known = std::ranges::find(all, typed, [](const auto& one) { return one->id; });
            list.push_back(known != all.end() ? *known : record(small.toUtf8()));
        }
        return list;
    };
    struct Case {
        const char *before, *now, *changed;
    };
    // In the fourth case "bDefX" keeps b, e and f, has a new copy of d, lacks a and c and adds x.
    // Order alone is no change, so the reversed list reports nothing.
    for (const Case& c : {Case{"abcdef", "abcdef", ""},
                          {"abcdef", "abCdeF", "*c *f"},
                          {"abcdef", "adef", "-b -c"},
                          {"abcdef", "bDefX", "-a -c +x *d"},
                          {"abc", "XabcY", "+x +y"},
                          {"abcdef", "fedcba", ""},
                          {"abc", "", "-a -b -c"},
                          {"", "ab", "+a +b"},
                          {"abc", "CBA", "*a *b *c"}}) {
        ShopData before, now;
        before.customers = customers(c.before);
        now.customers = customers(c.now);
        before.activity = {std::make_shared<ActivityEntry>()};
        // Both states share the same entry, so this list must not be reported.
        now.activity = before.activity;
        QStringList found;
        eachChange(before, now, [&](const QString& list, const auto& was, const auto& is) {
            EXPECT_EQ(list, "customers");
            // The lambda is compiled for the records of every list, and the test keeps it valid
            // for those without an id. An empty was means added, an empty is means removed, and
            // both together mean changed.
            if constexpr (requires { is->id; }) found << (!was ? "+" + is->id : (is ? "*" : "-") + was->id);
        });
        // Both sides are sorted, so the order in which changes are reported is left open.
        found.sort();
        QStringList expected = QString(c.changed).split(' ', Qt::SkipEmptyParts);
        expected.sort();
        EXPECT_EQ(found, expected) << c.before << ' ' << c.now;
    }
}
