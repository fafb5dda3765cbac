#include "support/user.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/menu.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"

#include <gtest/gtest.h>

namespace {
class Form : public View {
public:
    FieldText name, notes, off;

private:
    Element build() override {
        return scroll(column({field("Name", name), space(2000), field("Off", off).enabled(false),
                              field("Notes", notes).lines(2), filledButton("Save", [] {})}));
    }
};
} // namespace

TEST(FocusOrder, aContextMenuOpensWithoutAKeyOfItsOwn) {
    Window window(filledButton("Card", [] {}).onContextMenu([] { showMenu({{"Ready", [] {}}}); }));
    User user(window);
    user.press(Qt::Key_Tab);
    user.press(Qt::SHIFT | Qt::Key_F10);
    user.waitToSee("Ready");
    EXPECT_EQ(user.focused(), "menu-item-0");
}

TEST(FocusOrder, tabGoesOnFromWhereAButtonHasGone) {
    class Chips : public View {
        Element build() override {
            return column(
                {filledButton("First", [] {}), space(100), filledButton("Second", [] {}),
                 when(there, filledButton("Clear", [this] { there = false, refresh(); }).key("clear")),
                 filledButton("Third", [] {})});
        }
        bool there = true;
    };
    Window window(view<Chips>());
    User user(window);
    for (int i = 0; i < 3; ++i) user.press(Qt::Key_Tab);
    user.press(Qt::Key_Space);
    user.waitUntilGone("Clear");
    user.press(Qt::Key_Tab);
    EXPECT_EQ(user.focused(), "Third");
}

TEST(FocusOrder, tabReachesEveryFieldAndButtonAndBringsItIntoView) {
    Window window(view<Form>());
    window.resize(600, 400);
    User user(window);
    for (const char* next : {"Name", "Notes", "Save", "Name"}) {
        user.press(Qt::Key_Tab);
        EXPECT_EQ(user.focused(), next);
        user.waitFor([&] {
            const QWidget* here = window.focusWidget();
            return !here->visibleRegion().isEmpty() && here->visibleRegion().boundingRect() == here->rect();
        });
    }
    user.press(Qt::SHIFT | Qt::Key_Tab);
    EXPECT_EQ(user.focused(), "Save");
}

TEST(FocusOrder, downLeadsFromASearchIntoWhatItFound) {
    FieldText typed;
    const auto found = [](const QString& name) { return filledButton(name, [] {}).oneStop(); };
    Window window(column({field("Search", typed), filledButton("Filter", [] {}),
                          filling(scroll(column({found("First"), found("Second")})))}));
    User user(window);
    user.press(Qt::Key_Tab);
    user.press(Qt::Key_Down);
    EXPECT_EQ(user.focused(), "First");
    user.press(Qt::Key_Down);
    EXPECT_EQ(user.focused(), "Second");
}
