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
        {[&] { user.click("Continue"); }, "yes"}, {[&] { user.press(Qt::Key_Return); }, "yes"},
        {[&] { user.click("Cancel"); }, "no"},    {[&] { user.press(Qt::Key_Escape); }, "no"},
        {[&] {
             user.clickAt({5, 5}); }, "no"},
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

TEST_F(MessagesTest, aThirdClickInHasteMeansNothingThatOpenedMeanwhile) {
    Asking::ask = []() -> Task<QString> {
        co_await confirm({.title = "Delete this job?"});
        co_return "left";
    };
    user.tripleClick("Ask");
    EXPECT_TRUE(user.sees("Delete this job?")); // a click beside it would have closed it
    EXPECT_EQ(Asking::answer, "waiting");
    user.click("Cancel");
    user.waitFor([] { return Asking::answer == "left"; });
}

TEST_F(MessagesTest, aTextIsReturnedAsItWasTyped) {
    const TextQuestion rename{.title = "Rename", .label = "Name", .initial = "Old"};
    ask(rename);
    EXPECT_EQ(user.focused(), "Name");
    user.fill("Name", " New ");
    user.press(Qt::Key_Return);
    user.waitFor([] { return Asking::answer == "< New >"; }, "the text");

    ask(rename);
    user.fill("Name", "");
    user.click("Save");
    user.waitFor([] { return Asking::answer == "<>"; }, "an empty text");

    ask(rename);
    user.press(Qt::Key_Escape);
    user.waitFor([] { return Asking::answer == "none"; }, "no text");

    ask({.title = "Note", .label = "Text", .maxLines = 3, .confirmLabel = "Add"});
    user.type("one\ntwo");
    EXPECT_EQ(Asking::answer, "waiting");
    user.click("Add");
    user.waitFor([] { return Asking::answer == "<one\ntwo>"; }, "both lines");
}

TEST_F(MessagesTest, aShortMessageReplacesTheOneOnScreen) {
    snack("Job saved");
    snack("Label printed");
    settle();
    EXPECT_FALSE(user.sees("Job saved"));
    EXPECT_TRUE(user.sees("Label printed"));

    bool undone = false;
    snack("Line removed", "Undo", [&] { undone = true; });
    user.click("Undo");
    EXPECT_TRUE(undone);
    user.waitUntilGone("Line removed");
}

TEST_F(MessagesTest, whatIsOfferedIsReachedByKeyboardToo) {
    bool undone = false;
    user.press(Qt::Key_Tab);
    const QString before = user.focused();
    offer("Line removed", "Undo", [&] { undone = true; });
    settle();
    for (int i = 0; i < 20 && user.focused() != "Undo"; ++i) user.press(Qt::Key_Tab);
    user.press(Qt::Key_Space);
    EXPECT_TRUE(undone);
    user.waitUntilGone("Line removed");
    EXPECT_EQ(user.focused(), before);
}

static QStringList logged;

TEST(FriendlyError, saysWhatSomebodyAtTheCounterCanDo) {
    const struct {
        std::exception_ptr error;
        QString sentence;
    } cases[] = {
        {std::make_exception_ptr(ConnectionError("refused")),
         "No connection. Check the internet and try again."},
        {std::make_exception_ptr(FileError("no such file")),
         "The file could not be read or saved. Check that the folder exists and is not read-only."},
        {std::make_exception_ptr(ShownError("This PIN is taken.")), "This PIN is taken."},
        {std::make_exception_ptr(std::invalid_argument("bad")), "Something went wrong. Try again."},
        {std::make_exception_ptr(42), "Something went wrong. Try again."},
    };
    const auto before = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext&, const QString& line) { logged << line; });
    for (const auto& c : cases) {
        logged.clear();
        EXPECT_EQ(friendlyError(c.error), c.sentence);
        ASSERT_EQ(logged.size(), 1);
        EXPECT_TRUE(logged[0].startsWith("error: "));
    }
    qInstallMessageHandler(before);
}
