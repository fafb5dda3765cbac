#include "app/program.h"
#include "data/edit.h"
#include "support/servers.h"
#include "support/user.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/messages/tell_customer.h"
#include "ui/shop/open.h"
#include "ui/shop/quitting.h"

#include <QFile>
#include <gmock/gmock.h>

TEST(Program, EndsWithACheckInThatIsHalfTyped) {
    {
        const Program program;
        User user(*Window::current());
        user.waitFor([] { return store != nullptr; }, "the shop");
        edit([](AppStore& shop) { shop.settings.setupDone = true; });
        settle();
        startFlow(startNewJob({}));
        user.fill("In the customer's words", "Does not charge");
    }
    EXPECT_FALSE(store);
}

TEST(Program, QuitsWhenAMessageOnItsWayHasBeenNoted) {
    TestWebServer gateway([](const auto&) { return TestWebServer::Answer{}; });
    const Program program;
    User user(*Window::current());
    user.waitFor([] { return store != nullptr; }, "the shop");
    const QString jobId = edit([](AppStore& shop) {
        shop.settings.smsProvider = "gatewayapi", shop.settings.smsKey = "key",
        shop.settings.smsAuto = {"ready"};
        const Ref<Customer> customer =
            shop.upsertCustomer({.name = "Mette Holm", .phone = "+45 12 34 56 78"});
        return shop.createJob(customer->id, shop.upsertDevice({.customerId = customer->id})->id, "Broken")
            ->id;
    });
    const QString lock = store->folder() + "/quelmo.lock";
    user.waitFor([&] { return QFile::exists(lock); }, "the data's lock");
    edit([](AppStore& shop) { shop.settings.setupDone = true; });
    settle();
    startFlow(tellTheCustomer(jobId, MessageKind::ready));
    std::optional<Unfinished> another(std::in_place);
    Window::current()->mayClose();
    startFlow(startNewJob({}));
    user.fill("In the customer's words", "Typed meanwhile");
    another.reset();
    while (QFile::exists(lock)) QCoreApplication::processEvents();
    EXPECT_EQ(store->job(jobId)->notes.last().text, "Message to customer (SMS): Ready to collect");
    EXPECT_THAT(store->settings.checkInDraft.json, testing::HasSubstr("Typed meanwhile"));
}
