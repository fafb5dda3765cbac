#include "support/everyone.h"
#include "support/screen_test.h"
#include "support/servers.h"
#include "ui/assistant/ask_dialog.h"
#include "ui/kit/text.h"
#include "ui/kit/view.h"

namespace {

class AskDialogTest : public ScreenTest {
protected:
    AskDialogTest() {
        shop->settings.aiKey = "k";
        open(text("Reports"));
        startFlow(showAskDialog());
        user->waitToSee("Who owes us money, and how much?");
    }
    int status = 200;
    TestWebServer server{[this](const auto&) {
        return TestWebServer::Answer{
            status, R"({"content":[{"type":"text","text":"Two customers:\n\n- Klub Kajen: 3.180,00 kr."}]})"};
    }};
};

TEST_F(AskDialogTest, TalksAboutTheShop) {
    expectEveryoneCanUse(*window);
    EXPECT_TRUE(server.requests.isEmpty()) << "nothing leaves before somebody asks";
    user->press(Qt::Key_Return); // nothing typed
    user->screenshot("suggestions");
    user->click("Who owes us money, and how much?");
    user->waitToSee("Klub Kajen");
    EXPECT_FALSE(user->sees("What should I reorder?"));
    user->screenshot("answer");

    status = 500;
    user->click("question");
    user->type("And since when?");
    user->press(Qt::Key_Return);
    user->waitFor([&] { return server.requests.size() >= 2; });
    EXPECT_TRUE(server.requests[1].body.contains("Who owes us money"));
    EXPECT_TRUE(server.requests[1].body.contains("And since when?"));
    user->waitUntilGone("And since when?");
    user->screenshot("failed");

    status = 200;
    user->type("Thanks");
    user->press(Qt::Key_Return);
    user->waitToSee("Thanks");
    user->waitFor([&] { return server.requests.last().body.contains("Thanks"); });
    EXPECT_FALSE(server.requests.last().body.contains("since when")) << "what failed isn't sent again";
}

} // namespace
