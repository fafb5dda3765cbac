#include "support/user.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"

#include <gtest/gtest.h>

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QTimer>

namespace {

// A page whose state changes all the time, as when other computers of the shop are at work.
class BusyPage : public View {
public:
    static inline BusyPage* one = nullptr;
    BusyPage() { one = this; }
    void change() {
        ++changes;
        refresh();
    }
    FieldText model, words, code;
    QStringList order{"model", "words"};
    Scroller scroller;
    int changes = 0;
    bool wideRow = false;

private:
    Element build() override {
        Elements parts;
        for (int i = 0; i < 30; ++i)
            parts.push_back(
                text(QString("Line %1 of change %2").arg(i).arg(changes)).key(QString::number(i)));
        // What stands around the fields comes and goes.
        if (changes % 2) parts.push_back(filledButton("Now and then", [] {}));
        for (const QString& key : order)
            parts.push_back(key == "model" ? field("Model", model).key(key)
                                           : field("Words", words).lines(2, 5).key(key));
        if (changes % 3) parts.push_back(field("Code", code));
        parts.push_back(space(2000));
        const auto all = scroll(column(parts)).with(scroller);
        return wideRow ? Element(row({all, text("Beside")})) : Element(column({all}));
    }
};

class TypingTest : public testing::Test {
protected:
    TypingTest() { window.resize(900, 600); }
    Window window{view<BusyPage>()};
    User user{window};
    BusyPage& page = *BusyPage::one;
    QLineEdit* model() { return qobject_cast<QLineEdit*>(user.find("Model")); }
};

} // namespace

TEST_F(TypingTest, nothingIsLostWhileThePageChangesFiftyTimesASecond) {
    user.click("Model");
    const int offset = 200;
    page.scroller.to(offset);
    QTimer others;
    QObject::connect(&others, &QTimer::timeout, [&] { page.change(); });
    others.start(20);

    const QString typed = "iPhone 13 Pro Max 256 GB, gråblå, købt i Ærøskøbing";
    for (const QChar letter : typed) {
        user.type(letter);
        const int seen = page.changes;
        user.waitFor([&] { return page.changes > seen; });
    }
    EXPECT_GT(page.changes, 50);
    EXPECT_EQ(page.model.text(), typed);
    ASSERT_TRUE(model());
    EXPECT_EQ(model()->text(), typed);
    EXPECT_TRUE(model()->hasFocus());

    model()->setSelection(7, 2);
    const int seen = page.changes;
    user.waitFor([&] { return page.changes > seen + 5; });
    EXPECT_EQ(model()->selectedText(), "13");
    user.type("14");
    EXPECT_EQ(page.model.text().left(13), "iPhone 14 Pro");
    EXPECT_EQ(model()->cursorPosition(), 9);
    EXPECT_EQ(page.scroller.offset(), offset);

    user.press(QKeySequence::Undo);
    EXPECT_EQ(page.model.text(), typed);
}

TEST_F(TypingTest, aFieldKeepsItsPlaceInTheTextWhenThePageIsArrangedAnew) {
    for (const char* name : {"Model", "Words"}) {
        user.fill(name, "one two");
        user.press(Qt::Key_Left);
        user.press(Qt::Key_Left);
        std::reverse(page.order.begin(), page.order.end());
        page.change();
        user.type("X");
        page.wideRow = !page.wideRow; // other elements stand around it: the field itself is another one now
        page.change();
        settle();
        user.type("Y");
        EXPECT_EQ(user.valueOf(name), "one tXYwo");
    }
}

TEST_F(TypingTest, goesOnBehindWhatAButtonWrote) {
    for (FieldText* text : {&page.model, &page.words}) {
        text->focus();
        text->set("Cracked screen");
        user.type(", Battery");
        EXPECT_EQ(text->text(), "Cracked screen, Battery");
    }
}

TEST(Capitals, comeOnlyWithWhatIsTyped) {
    FieldText name{"Jens de"};
    Window window(column({field("Name", name).capitals()}));
    User user(window);
    user.click("Name");
    user.press(Qt::Key_End);
    user.press(Qt::Key_Backspace);
    EXPECT_EQ(name.text(), "Jens d");
    user.type(" lund");
    EXPECT_EQ(name.text(), "Jens d Lund");
    for (const char* small : {"Jan van der Berg", "Maria de la Cruz", "Van den Berg", "Anna Van"}) {
        name.clear();
        user.type(QString(small).toLower());
        EXPECT_EQ(name.text(), small);
    }
    name.clear();
    user.type("Anna Van Dam"); // as somebody means it
    EXPECT_EQ(name.text(), "Anna Van Dam");
}

TEST_F(TypingTest, aFieldOfManyLinesGrowsWithItsTextAndShowsItFromTheStart) {
    user.click("Words");
    auto* words = qobject_cast<QPlainTextEdit*>(user.find("Words"));
    const int before = words->height();
    user.type("a\nb\nc\nd");
    const int four = words->height();
    EXPECT_GT(four, before);
    EXPECT_EQ(words->verticalScrollBar()->value(), 0);
    user.type("\ne\nf\ng");
    EXPECT_LT(words->height(), 2 * four); // five lines at most
    EXPECT_EQ(page.words.text(), "a\nb\nc\nd\ne\nf\ng");
    page.words.set("a");
    settle();
    EXPECT_EQ(words->height(), before);
    page.words.set(QString("one long line ").repeated(50));
    settle();
    EXPECT_GE(words->height(), four);
}

// The field finds its height only when it has its width, and scrolls into view in the middle of that.
TEST(Typing, aLongTextThatStartsOutOfViewKeepsWhatFollowsInPlace) {
    Window window(text("Page"));
    window.resize(600, 400);
    User user(window);
    const FieldText words(QString("A text of several lines ").repeated(10));
    openLayer(
        [&](Leave) {
            return dialogPanel({.title = "Long",
                                .body = column({space(250), field("Words", words).lines(2, 10).autofocus(),
                                                filledButton("Below", [] {})})});
        },
        {});
    user.waitToSee("Below");
    const auto topOf = [&](const char* what) { return user.find(what)->mapTo(&window, QPoint()).y(); };
    EXPECT_LT(topOf("Below") - topOf("Words") - user.find("Words")->height(), 20);
}
