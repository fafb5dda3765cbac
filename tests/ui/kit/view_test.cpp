#include "support/user.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/keys.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "util/errors.h"

#include <gtest/gtest.h>

#include <QMap>
#include <QRawFont>
#include <QShortcut>

namespace {

// Rows of any height, which the test changes.
class Rows : public View {
public:
    static inline Rows* one = nullptr;
    Rows() {
        one = this;
        for (int i = 0; i < 500; ++i) {
            names << QString("Row %1").arg(i);
            heights[names.back()] = 40 + i % 7 * 10;
        }
    }
    void change() { refresh(); }
    QStringList names;
    QMap<QString, int> heights;
    Scroller scroller;

private:
    Element build() override {
        return scroll(column({text("Above"), list(int(names.size()),
                                                  [this](int i) {
                                                      const QString& name = names[i];
                                                      return press(text(name))
                                                          .key(name)
                                                          .height(heights.value(name, 70))
                                                          .onTap([] {});
                                                  })}))
            .with(scroller);
    }
};

// Shows one page or another.
class Pages : public View {
public:
    static inline Pages* one = nullptr;
    explicit Pages(std::function<Element()> page)
        : page(std::move(page)) {
        one = this;
    }
    void show(std::function<Element()> other) {
        page = std::move(other);
        refresh();
    }

private:
    Element build() override { return page(); }
    std::function<Element()> page;
};

} // namespace

TEST(Rows, whatIsSeenStaysInPlaceWhenRowsChangeAboveIt) {
    Window window(view<Rows>());
    window.resize(600, 500);
    User user(window);
    Rows& rows = *Rows::one;
    rows.scroller.to(9000);
    settle();
    // The first row that is seen whole, and where it stands.
    const auto place = [&](const QString& name) {
        QWidget* row = user.find(name);
        return row ? row->mapTo(&window, QPoint(0, 0)).y() : -1;
    };
    QString seen;
    for (const QString& name : rows.names)
        if (seen.isEmpty() && user.find(name) && place(name) >= 0) seen = name;
    ASSERT_FALSE(seen.isEmpty());
    const int before = place(seen);

    const auto index = rows.names.indexOf(seen);
    rows.heights[rows.names[index - 3]] = 200;
    rows.change();
    settle();
    EXPECT_EQ(place(seen), before) << "after a row above grew";

    rows.names.prepend("New row");
    rows.change();
    settle();
    EXPECT_EQ(place(seen), before) << "after a row came above";

    rows.names.removeAt(2), rows.names.removeAt(3);
    rows.change();
    settle();
    EXPECT_EQ(place(seen), before) << "after rows went above";

    // Upwards, row after row turns out higher or lower than thought.
    for (int i = 0; i < 40; ++i) {
        const int offset = rows.scroller.offset();
        const int here = place(seen);
        rows.scroller.to(offset - 25);
        if (user.find(seen)) EXPECT_EQ(place(seen), here + 25);
    }
}

TEST(Rows, oneThatMovesFarLeavesTheOthersInPlaceAndTheEndWithinReach) {
    Window window(view<Rows>());
    window.resize(600, 500);
    User user(window);
    Rows& rows = *Rows::one;
    rows.names.clear();
    for (int i = 100; i < 400; ++i) rows.names << QString("Job %1").arg(i);
    rows.change();
    settle();
    rows.scroller.to(9000);
    settle();
    const auto place = [&](const QString& name) {
        const QWidget* row = user.find(name);
        return row ? row->mapTo(&window, QPoint()).y() : -1000;
    };
    int top = 0; // the row at the upper edge
    while (place(rows.names[top + 1]) <= 0) ++top;
    const QString next = rows.names[top + 2];
    const int before = place(next);
    rows.names.move(top, top - 35); // as a job does that is edited elsewhere
    rows.change();
    settle();
    EXPECT_EQ(place(next), before);
    rows.scroller.to(1000000);
    settle();
    EXPECT_EQ(place("Job 399"), window.height() - 70);
}

TEST(Rows, theLastOneStaysWhatItIsWhenAnotherComes) {
    Window window(view<Rows>());
    User user(window);
    Rows& rows = *Rows::one;
    rows.names = {"Row 1"};
    rows.change();
    settle();
    const QWidget* before = user.find("Row 1");
    rows.names.prepend("Row 0");
    rows.change();
    settle();
    EXPECT_EQ(user.find("Row 1"), before); // it may be held or have the keyboard
}

TEST(Texts, showExactlyTheirCharacters) {
    const QString name = "<b>x</b> &amp; <img src='/etc/passwd'>";
    Window window(filledButton(name, [] {}).tip(name).name("button"));
    User user(window);
    EXPECT_EQ(user.texts(), QStringList({name}));
    user.hover("button");
    user.waitFor([&] { return user.texts().size() == 2; }, "the tooltip");
    EXPECT_EQ(user.texts()[1], name);
}

TEST(Layers, theKeyboardStaysOnTop) {
    FieldText under, over;
    Window window(column({field("Under", under), filledButton("Open", [&] {
                              openLayer(
                                  [&](Leave leave) {
                                      return column({field("Over", over), textButton("Close", leave)});
                                  },
                                  {});
                          })}));
    User user(window);
    user.click("Open");
    QStringList reached;
    for (int i = 0; i < 4; ++i) {
        user.press(Qt::Key_Tab);
        reached << user.focused();
    }
    EXPECT_EQ(reached, QStringList({"Over", "Close", "Over", "Close"}));
    user.press(Qt::Key_Return);
    user.waitUntilGone("Over");
    EXPECT_EQ(user.focused(), "Open");
}

static Task<> askTwice() {
    co_await confirm({.title = "Sure?"});
    co_await confirm({.title = "Really sure?"});
}

TEST(Layers, afterTheLastQuestionTheKeyboardIsWhereTheFirstWasAsked) {
    Window window(column({filledButton("Save", [] {}), filledButton("Delete", askTwice)}));
    User user(window);
    user.click("Delete");
    user.click("Continue");
    user.waitToSee("Really sure?");
    user.click("Continue");
    user.waitUntilGone("Really sure?");
    EXPECT_EQ(user.focused(), "Delete");
}

TEST(Layers, whatAsksForTheKeyboardBeneathGetsItWhenItIsUncovered) {
    FieldText under, over;
    Window window(column({field("Under", under)}));
    User user(window);
    const Leave open = openLayer([&](Leave) { return column({field("Over", over).autofocus()}); }, {});
    settle();
    under.focus();
    user.type("1");
    EXPECT_EQ(over.text(), "1");
    open();
    user.waitUntilGone("Over");
    user.type("2");
    EXPECT_EQ(under.text(), "2");
}

TEST(Layers, onADialogTheProgramCanBeQuitAndAHeldReturnAnswersOnce) {
    Window window(text("Page"));
    User user(window);
    int asked = 0;
    window.mayClose = [&] { return ++asked, false; };
    confirm({.title = "Print the label?"});
    user.waitToSee("Print the label?");
    user.hold(Qt::Key_Return); // still from the question before
    EXPECT_TRUE(user.sees("Print the label?"));
    user.press(QKeySequence("Ctrl+Q"));
    EXPECT_EQ(asked, 1);
}

TEST(Layers, theSystemsMenusLeaveAKeyToWhatHasAUseForItOnTop) {
    QStringList done;
    const auto key = [&](Qt::Key letter, const QString& what) {
        return Key{Qt::CTRL | letter, [&done, what] { done << what; }};
    };
    Window window(withKeys({key(Qt::Key_N, "page")}, text("Jobs")));
    for (const Qt::Key letter : {Qt::Key_N, Qt::Key_P}) // a menu bar listens as shortcuts do
        QObject::connect(new QShortcut(Qt::CTRL | letter, &window), &QShortcut::activated,
                         [&] { done << "menu"; });
    User user(window);
    user.press(Qt::CTRL | Qt::Key_N);
    user.press(Qt::CTRL | Qt::Key_P);
    openLayer([&](Leave) { return withKeys({key(Qt::Key_P, "preview")}, text("Label")); }, {});
    user.waitToSee("Label");
    user.press(Qt::CTRL | Qt::Key_N);
    user.press(Qt::CTRL | Qt::Key_P);
    EXPECT_EQ(done.join(' '), "page menu menu preview");
}

TEST(Layers, aCoverHidesAndBlocksAllBeneath) {
    FieldText under, password;
    int pressed = 0;
    Window window(withKeys({{Qt::CTRL | Qt::Key_N, [&] { ++pressed; }}},
                           column({text("Mette Holm"), field("Under", under)})));
    User user(window);
    user.click("Under");
    snack("Job saved");
    const Leave open = window.open([&](Leave) { return column({field("Password", password).autofocus()}); },
                                   {.kind = LayerKind::cover});
    settle();
    confirm({.title = "Delete?"}); // asked by a flow that was under way
    settle();
    EXPECT_EQ(user.texts(), QStringList({"Password"}));
    EXPECT_EQ(window.grab().toImage().pixel(5, 5), window.grab().toImage().pixel(6, 5));
    user.press(Qt::Key_Escape);
    user.press(Qt::CTRL | Qt::Key_N);
    user.type("1234");
    EXPECT_EQ(password.text(), "1234");
    EXPECT_EQ(under.text(), "");
    EXPECT_EQ(pressed, 0);
    open();
    user.waitToSee("Mette Holm");
    EXPECT_TRUE(user.sees("Delete?"));
}

namespace {
class AskingPage : public View {
public:
    static inline bool answered = false;
    static inline std::weak_ptr<int> held; // by the flow
private:
    Element build() override {
        return filledButton("Ask", [this] { return question(); });
    }
    Task<> question() {
        const auto mine = std::make_shared<int>(1);
        held = mine, answered = false;
        co_await shown(confirm({.title = "Delete this job?"}));
        answered = true;
    }
};
} // namespace

TEST(Flows, endWithThePageThatWaits) {
    Window window(view<Pages>(std::function<Element()>([] { return view<AskingPage>(); })));
    User user(window);
    user.click("Ask");
    EXPECT_FALSE(AskingPage::held.expired());
    Pages::one->show([] { return text("Another page"); });
    user.waitToSee("Another page");
    user.click("Continue");
    user.waitUntilGone("Delete this job?");
    EXPECT_FALSE(AskingPage::answered);
    EXPECT_TRUE(AskingPage::held.expired());
}

namespace {
class SavingPage : public View {
public:
    static inline bool resumed = false;
    explicit SavingPage(Answer<bool> written)
        : written(std::move(written)) {}

private:
    Element build() override {
        return filledButton("Save", [this] { return save(); });
    }
    static Task<> saved(Answer<bool>::Wait written) {
        if (!co_await written) throw ShownError("The disk is full.");
    }
    Task<> save() {
        resumed = false;
        try {
            co_await shown(saved(written));
        } catch (const std::exception&) {
            resumed = true;
        }
    }
    const Answer<bool> written;
};
} // namespace

TEST(Flows, aPageThatHasGoneHearsOfNoFailureButThePersonDoes) {
    const Answer<bool> written;
    Window window(view<Pages>(std::function<Element()>([&] { return view<SavingPage>(written); })));
    User user(window);
    user.click("Save");
    Pages::one->show([] { return text("Another page"); });
    user.waitToSee("Another page");
    written.give(false);
    user.waitToSee("The disk is full.");
    EXPECT_FALSE(SavingPage::resumed);
}

TEST(Flows, endWithTheWindowThatTheyWaitFor) {
    {
        Window window(view<AskingPage>());
        User user(window);
        user.click("Ask");
        EXPECT_FALSE(AskingPage::held.expired());
    }
    settle();
    EXPECT_FALSE(AskingPage::answered);
    EXPECT_TRUE(AskingPage::held.expired());
}

TEST(Faults, ofAnActionOrAPageAreToldAndDoNotEndTheProgram) {
    bool broken = false;
    const auto page = [&]() -> Element {
        if (broken) throw std::runtime_error("no such job");
        return filledButton("Save", [] { throw std::runtime_error("out of luck"); });
    };
    Window window(view<Pages>(std::function<Element()>(page)));
    User user(window);
    user.click("Save");
    user.waitToSee("Something went wrong. Try again.");
    broken = true;
    Pages::one->show(page);
    settle();
    EXPECT_TRUE(user.sees("Save"));
}

TEST(Scrolling, anAreaAtItsEndLeavesTheWheelToTheOneAroundIt) {
    Scroller outer, inner;
    Window window(
        scroll(column({scroll(column({text("Inside"), space(400), text("Its end")})).with(inner).height(200),
                       space(2000)}))
            .with(outer));
    window.resize(600, 500);
    User user(window);
    user.turnWheel("Inside", 1000);
    EXPECT_GT(inner.offset(), 0);
    EXPECT_EQ(outer.offset(), 0);
    const int end = inner.offset();
    user.turnWheel("Its end", 50);
    EXPECT_EQ(inner.offset(), end);
    EXPECT_EQ(outer.offset(), 50);
    user.press(Qt::Key_End);
    user.waitFor([&] { return outer.offset() > 1000; }, "the page's end");
}

TEST(Scrolling, anOrdinaryMouseMovesSidewaysWithShift) {
    Scroller across;
    Window window(scroll(row({text("First"), space(0).width(2000), text("Last")})).sideways().with(across));
    window.resize(600, 500);
    User user(window);
    user.turnWheel("First", 100);
    EXPECT_EQ(across.offset(), 0);
    user.turnWheel("First", 100, Qt::ShiftModifier);
    EXPECT_EQ(across.offset(), 100);
}

TEST(TextSize, holdsForWhatStandsOnTheScreen) {
    FieldText model{"iPhone 13"};
    Window window(column({field("Model", model)}).across(Across::start));
    User user(window);
    const auto width = [&] { return user.find("Model")->fontMetrics().averageCharWidth(); };
    const int before = width();
    theme::setTextScale(1.5);
    Window::renewAll();
    settle();
    EXPECT_GT(width(), before);
    theme::setTextScale(1);
}

// A machine may have another version of the same font, which is read slowly and looks different.
TEST(Fonts, areTheProgramsOwn) {
    theme::load();
    const std::pair<QFont, const char*> fonts[] = {{theme::font(14), "Inter-Regular"},
                                                   {theme::font(14, QFont::Bold), "Inter-Bold"},
                                                   {theme::icons(20), "MaterialIcons-Regular"}};
    for (const auto& [font, file] : fonts) {
        const QRawFont shown = QRawFont::fromFont(font), own(QStringLiteral(":/assets/fonts/") + file, 14);
        ASSERT_TRUE(own.isValid()) << file;
        EXPECT_EQ(shown.fontTable("head"), own.fontTable("head")) << file;
    }
}
