#include "support/user.h"
#include "ui/kit/accessible_events.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/kit/scroll.h"
#include "ui/kit/switches.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"

#include <gtest/gtest.h>

#include <QAccessible>
#include <QMetaEnum>

namespace {

QStringList told; // what a screen reader is told of, in place of the system

QString kindOf(QAccessible::Role role) {
    return QString::fromLatin1(QMetaEnum::fromType<QAccessible::Role>().valueToKey(role)).toLower();
}
void listen(QAccessibleEvent* event) {
    if (event->type() == QAccessible::TextInserted)
        told << static_cast<QAccessibleTextInsertEvent*>(event)->textInserted();
#if QT_VERSION >= QT_VERSION_CHECK(6, 8, 0)
    if (event->type() == QAccessible::Announcement)
        told << "news: " + static_cast<QAccessibleAnnouncementEvent*>(event)->message();
#endif
    const QAccessibleInterface* about = event->accessibleInterface();
    if (!about) return;
    const QString name = about->text(QAccessible::Name);
    if (event->type() == QAccessible::ObjectShow && about->role() == QAccessible::Notification)
        told << "news: " + name;
    if (event->type() == QAccessible::TextCaretMoved) told << "cursor: " + name;
    if (event->type() == QAccessible::Focus)
        told << kindOf(about->role()) + ": " + name + " " + about->text(QAccessible::Description);
}
// Before the first window, which passes on what it is told.
const auto before = QAccessible::installUpdateHandler(listen);

// Each thing as its kind and name, in the order in which they are met.
void read(QAccessibleInterface* one, QStringList& found) {
    if (one->state().invisible) return;
    const QString name = one->text(QAccessible::Name), more = one->text(QAccessible::Description);
    if (!name.isEmpty() && one->role() != QAccessible::Section)
        found << kindOf(one->role()) + ": " + name + (more.isEmpty() ? QString() : " (" + more + ")");
    for (int i = 0; i < one->childCount(); ++i) {
        QAccessibleInterface* child = one->child(i);
        EXPECT_EQ(child->parent(), one) << qPrintable(child->text(QAccessible::Name));
        EXPECT_EQ(one->indexOfChild(child), i);
        read(child, found);
    }
}
std::string heard(Window& window) {
    settle();
    QStringList found;
    read(QAccessible::queryAccessibleInterface(&window), found);
    return found.join('\n').toStdString();
}

} // namespace

TEST(Hearing, everythingIsMetInItsOrderWithItsNameAndKind) {
    FieldText name{"Mette"};
    const auto nothing = [](auto&&...) {};
    const struct {
        Element shown;
        std::string heard;
    } cases[]{
        {column({title("Jobs"), text("3 open"), text("for the eye").says(Says::nothing)}),
         "heading: Jobs\nstatictext: 3 open"},
        {filledButton("Save", [] {}).tip("Ctrl+Return"), "button: Save (Ctrl+Return)"},
        {iconButton("close", "Close", [] {}), "button: Close"},
        {iconButton("more_vert", "More", [] {}).of("S-12"), "button: More, S-12"},
        {field("Name", name).help("As on the receipt"),
         "editabletext: Name (As on the receipt)\nstatictext: As on the receipt"},
        {picker("Language", 1, Choices<int>{{1, "Dansk"}}, nothing), "combobox: Language, Dansk"},
        {checkBox("Print", true, nothing), "checkbox: Print"},
        {tabs(Choices<int>{{1, "Overview"}, {2, "Money"}}, 2, nothing),
         "pagetab: Overview\npagetab: Money (Selected)"},
        {list(2, [](int i) { return panel(text(QString("Job %1").arg(i))).onTap([] {}); }),
         "listitem: Job 0 (1 of 2)\nlistitem: Job 1 (2 of 2)"},
    };
    for (const auto& c : cases) {
        Window window(column({c.shown}));
        User user(window);
        EXPECT_EQ(heard(window), c.heard);
    }
}

TEST(Hearing, aDialogIsNamedExplainedAndHidesWhatLiesBeneath) {
    Window window(filledButton("Beneath", [] {}));
    User user(window);
    confirm({.title = "Discard?", .message = "What you entered is lost.", .destructive = true});
    EXPECT_EQ(heard(window), "dialog: Discard? (What you entered is lost.)\nheading: Discard?\n"
                             "statictext: What you entered is lost.\nbutton: Cancel\nbutton: Continue");
}

TEST(Hearing, newsProblemsAndShortMessagesAreSpokenAsTheyAppear) {
    class Form : public View {
        Element build() override {
            const QString tries = error.isEmpty() ? "0" : "1";
            return column({text(tries).news("Tries: " + tries), field("Name", name).error(error),
                           filledButton("Save", [this] {
                               error = "Required";
                               refresh();
                               snack("Not saved");
                           })});
        }
        FieldText name;
        QString error;
    };
    Window window(view<Form>());
    User user(window);
    told.clear();
    user.click("Save");
    user.waitToSee("Required");
    told.sort();
    EXPECT_EQ(told.filter("news: ").join('|'), "news: Not saved|news: Required|news: Tries: 1");
}

TEST(Hearing, noLetterOfASecretIsTold) {
    FieldText pin;
    Focus keyboard;
    QString typed;
    Window window(column(
        {field("New PIN", pin).secret(),
         withKeys({}, focusArea(keyboard, text("••")).secret("PIN")).onText([&](const QString& letter) {
             typed += letter;
         })}));
    User user(window);
    told.clear();
    QAccessibleTextInsertEvent event(user.find("New PIN"), 0, "4711"); // as Qt sends it
    tellWithoutSecrets(&event);
    EXPECT_EQ(told.join('|'), QString(4, QChar(0x2022)));

    keyboard.take();
    user.type("12");
    EXPECT_EQ(typed, "12");
    const auto* area = QAccessible::queryAccessibleInterface(window.focusWidget());
    EXPECT_TRUE(area->state().passwordEdit); // a screen reader doesn't speak the keys pressed there
    EXPECT_EQ(area->text(QAccessible::Name), "PIN");
}

TEST(Hearing, theCursorOfAFieldIsNoNewsBeforeTheFieldItself) {
    FieldText first, second;
    Window window(column({field("First", first), field("Second", second)}));
    User user(window);
    const auto cursorMoves = [&](const char* in) {
        told.clear();
        QAccessibleTextCursorEvent event(user.find(in), 0);
        tellWithoutSecrets(&event);
        return told.join('|');
    };
    const auto arrive = [&](const char* in) {
        QAccessibleEvent event(user.find(in), QAccessible::Focus);
        tellWithoutSecrets(&event);
    };
    first.focus();
    arrive("First");
    EXPECT_EQ(cursorMoves("First"), "cursor: First");
    second.focus();
    if (told.filter("editabletext: Second").isEmpty()) // newer versions of Qt have told of the focus by now
        EXPECT_EQ(cursorMoves("Second"), "");
    arrive("Second");
    EXPECT_EQ(cursorMoves("Second"), "cursor: Second");
}

TEST(Hearing, aListIsOneStopAndItsRowsAreHeardAsTheArrowsComeToThem) {
    class Jobs : public View {
    public:
        Focus here;
        int chosen = -1;

    private:
        Element build() override {
            const auto row = [this](int i) {
                return panel(text(QString("Job %1").arg(i)))
                    .selected(i == chosen)
                    .onTap([] {})
                    .key(QString::number(i));
            };
            const auto down = [this] { ++chosen, refresh(); };
            return withKeys({{Qt::Key_Down, down}}, column({filledButton("Before", [] {}),
                                                            scroll(focusArea(here, list(20000, row))).grow(),
                                                            filledButton("After", [] {})}));
        }
    };
    Window window(view<Jobs>());
    User user(window);
    user.press(Qt::Key_Tab);
    user.press(Qt::Key_Tab);
    told.clear();
    user.press(Qt::Key_Down);
    user.press(Qt::Key_Down);
    EXPECT_EQ(told.join('|'), "listitem: Job 0 1 of 20000|listitem: Job 1 2 of 20000");
    user.press(Qt::Key_Tab);
    EXPECT_EQ(user.focused(), "After");
}

TEST(Hearing, aFieldIsReadToItsLastLetter) {
    FieldText price;
    price.set("1500");
    Window window(column({field("Price", price)}));
    User user(window);
    auto* text = QAccessible::queryAccessibleInterface(user.find("Price"))->textInterface();
    ASSERT_TRUE(text);
    int from = -1, to = -1; // what a screen reader asks for and reads: all that has the same looks
    text->attributes(0, &from, &to);
    EXPECT_EQ(text->text(from, to), "1500");
}

TEST(Hearing, aPageIsNamedAlsoWhenItOpensAtAField) {
    Window window(text("Beneath"));
    User user(window);
    told.clear();
    const FieldText search;
    openLayer(
        [&](Leave) {
            return column({title("Check in"), field("Search", search).autofocus()});
        },
        {.kind = LayerKind::page});
    user.waitFor([] { return told.contains("news: Check in"); });
    EXPECT_EQ(user.focused(), "Search");
}
