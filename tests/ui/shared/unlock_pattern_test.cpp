#include "support/user.h"
#include "ui/kit/layout.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/shared/unlock_pattern.h"

#include <gtest/gtest.h>

TEST(UnlockPattern, takesAlongTheDotBetweenTwoOthersAsPhonesDo) {
    Window window{space(1)};
    window.resize(1000, 700);
    User user{window};
    const auto dot = [](int n) { return QPointF(((n - 1) % 3 + 0.5) / 3, ((n - 1) / 3 + 0.5) / 3); };
    startFlow([]() -> Task<> { co_await capturePattern(); }());
    const struct {
        int from, to;
        const char* drawn;
    } drags[]{{1, 3, "1 → 2 → 3"}, {7, 3, "7 → 5 → 3"}, {2, 8, "2 → 5 → 8"}, {1, 2, "1 → 2"}};
    for (const auto& [from, to, drawn] : drags) {
        user.draw("pattern-pad", {dot(from), dot(to)});
        EXPECT_TRUE(user.texts().contains(drawn)) << drawn;
    }
    user.click("Clear");
    for (const char* number : {"5", "1", "9"}) user.type(number);
    EXPECT_TRUE(user.texts().contains("5 → 1 → 9")) << "the dot between was drawn before";
    user.click("Save");
    EXPECT_TRUE(user.sees("Draw the unlock pattern")) << "four dots at least";
}

TEST(UnlockPattern, readsWhatOthersHaveWritten) {
    EXPECT_EQ(parsePattern("1-5-9"), (QList{1, 5, 9}));
    EXPECT_EQ(parsePattern("3- 10-x-0 - 7"), (QList{3, 7}));
    EXPECT_TRUE(parsePattern("").isEmpty());
}
