#include "support/user.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/messages.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "util/errors.h"

#include <gtest/gtest.h>

namespace {

// A page with a button that asks a question and keeps the answer.
class Asking : public View {
public:
    static inline std::function<Task<QString>()> ask;
    static inline QString answer;
    Element build() override {
        return column({filledButton("Ask", [this] { return question(); })}).padding(20);
    }
    Task<> question() {
        answer = "waiting";
        answer = co_await shown(ask());
    }
};

class MessagesTest : public testing::Test {
protected:
    Window window{view<Asking>()};
    User user{window};

    void ask(Question question) {
        Asking::ask = [question]() -> Task<QString> {
            const bool yes = co_await confirm(question);
            co_return yes ? "yes" : "no";
        };
        user.click("Ask");
    }
    void ask(TextQuestion question) {
        Asking::ask = [question]() -> Task<QString> {
            const auto text = co_await promptText(question);
            co_return text ? "<" + *text + ">" : "none";
        };
        user.click("Ask");
    }
};

} // namespace

TEST_F(MessagesTest, aQuestionIsOnlyAnsweredByItsConfirmButton) {
    const Question remove{.title = "Delete this job?", .message = "The <b>customer</b> stays."};
    const struct {
        std::function<void()> act;
        QString answer;
    } cases[] = {
        {[&] { user.click("Continue"); }, "yes"},
        {[&] { user.click("Cancel"); }, "no"},
        {[&] { user.press(Qt::Key_Escape); }, "no"},
        {[&] {
             user.clickAt({5, 5});
         },
         "no"},
    };
    for (const auto& c : cases) {
        ask(remove);
        EXPECT_TRUE(user.sees("The <b>customer</b> stays."));
        EXPECT_EQ(Asking::answer, "waiting");
        c.act();
        user.waitUntilGone("Delete this job?");
        EXPECT_EQ(Asking::answer, c.answer);
        EXPECT_EQ(user.focused(), "Ask");
    }
}
