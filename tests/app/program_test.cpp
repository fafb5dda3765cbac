#include "app/program.h"
#include "data/edit.h"
#include "support/user.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <gtest/gtest.h>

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
