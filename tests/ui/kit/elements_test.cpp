#include "support/user.h"
#include "ui/kit/controls.h"
#include "ui/kit/drag.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/menu.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/picker.h"
#include "ui/kit/picture.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "util/errors.h"

#include <QBuffer>
#include <QTest>
#include <QWidget>
#include <gtest/gtest.h>

namespace {

// A page that is built by the test, anew whenever something was chosen.
class Page : public View {
public:
    using Make = std::function<Element(Page&)>;
    explicit Page(Make make)
        : make(std::move(make)) {}
    Element build() override { return make(*this); }
    QStringList log;
    void note(const QString& what) { log << what, refresh(); }

private:
    Make make;
};

struct Shown {
    explicit Shown(Page::Make make)
        : window(view<Page>(Page::Make([this, make](Page& p) {
            page = &p;
            return make(p);
        }))) {}
    Page* page = nullptr;
    Window window;
    User user{window};
};

} // namespace

TEST(Elements, aGridSharesItsWidthAmongAsManyTilesAsFit) {
    const struct {
        int width, minTile, tiles, expected;
    } cases[] = {
        {400, 150, 3, 194}, {400, 150, 1, 400}, {100, 150, 2, 100}, {600, 150, 4, 141}, {500, 150, 4, 244}};
    for (const auto& c : cases) {
        Shown shown([&](Page&) {
            Elements tiles;
            for (int i = 0; i < c.tiles; ++i) tiles.push_back(press(text("tile")).name("tile").onTap([] {}));
            return column({grid(c.minTile, std::move(tiles)).width(c.width)});
        });
        EXPECT_EQ(shown.user.find("tile")->width(), c.expected) << c.width << " " << c.tiles;
    }
}

TEST(Elements, aPickerShowsNoValueThatItDoesNotOfferAndReportsTheChosenOne) {
    int value = 7;
    Shown shown([&](Page& page) {
        return picker("Technician", value, Choices<int>{{1, "Anna"}, {2, "Berit"}, {3, "Bo"}},
                      [&](int chosen) {
                          value = chosen;
                          page.refresh();
                      });
    });
    EXPECT_FALSE(shown.user.sees("Anna"));
    shown.user.click("Technician");
    shown.user.click("Berit");
    shown.user.waitFor([&] { return value == 2; });
    EXPECT_TRUE(shown.user.sees("Berit"));
}

TEST(Elements, aMenuIsWalkedByKeyboard) {
    const struct {
        std::vector<QKeySequence> keys;
        QString chosen;
    } cases[] = {
        {{Qt::Key_Return}, "Open"}, // opened by keyboard, it stands on the first line
        {{Qt::Key_Up, Qt::Key_Return}, "Delete"},
        {{Qt::Key_Down, Qt::Key_Return}, "Print label"}, // past what doesn't work now
        {{Qt::Key_P, Qt::Key_Return}, "Print label"},
        {{Qt::Key_P, Qt::Key_P, Qt::Key_Return}, "Put aside"},
        {{Qt::Key_P, Qt::Key_U, Qt::Key_Return}, "Put aside"},
        {{Qt::Key_Down, Qt::Key_Escape}, ""},
    };
    for (const auto& c : cases) {
        Shown shown([](Page& page) {
            return filledButton("More", [&page] {
                MenuItems items;
                for (const char* name : {"Open", "Send", "Print label", "Put aside", "Delete"})
                    items.push_back(MenuItem(name, [&page, name] { page.note(name); }).enabled(*name != 'S'));
                showMenu(items);
            });
        });
        shown.user.press(Qt::Key_Tab);
        shown.user.press(Qt::Key_Space);
        shown.user.waitToSee("Open");
        for (const auto& key : c.keys) shown.user.press(key);
        shown.user.waitUntilGone("Open");
        EXPECT_EQ(shown.page->log.join(" "), c.chosen);
        EXPECT_EQ(shown.user.focused(), "More");
    }
}

TEST(Elements, aMenuDoesNothingForAScreenThatHasGone) {
    bool there = true;
    Shown shown([&](Page& page) -> Element {
        if (!there) return text("Another page");
        return filledButton("More", [&page] { showMenu({{"Delete", [&page] { page.note("deleted"); }}}); });
    });
    shown.user.click("More");
    there = false;
    shown.page->refresh();
    shown.user.waitToSee("Another page");
    shown.user.click("Delete");
    shown.user.waitUntilGone("Delete");
    EXPECT_EQ(shown.page->log, QStringList());
}

TEST(Elements, aDoubleClickDoesOneThing) {
    const struct {
        const char* what;
        std::function<Element(Page&)> page;
    } cases[]{
        {"opens a dialog, beside which its second half lands",
         [](Page& page) {
             return column({filledButton("Here", [&page] {
                 page.note("opened");
                 openLayer([](Leave) { return text("Dialog"); },
                           {.closed = [&page] { page.note("closed"); }});
             })});
         }},
        {"brings something else under the mouse",
         [](Page& page) -> Element {
             if (!page.log.isEmpty()) return filledButton("Next", [&page] { page.note("next"); });
             return filledButton("Here", [&page] { page.note("opened"); }).key("first");
         }},
        {"brings a text under the mouse, which would be selected and typed over",
         [](Page& page) -> Element {
             if (!page.log.isEmpty()) return field("Problem", QString("Broken"));
             return filledButton("Here", [&page] { page.note("opened"); });
         }},
    };
    for (const auto& c : cases) {
        Shown shown(c.page);
        shown.user.doubleClickSlowly("Here");
        QTest::qWait(20);
        EXPECT_EQ(shown.page->log.join(" "), "opened") << c.what;
        EXPECT_NE(shown.user.focused(), "Problem") << c.what;
    }
}

TEST(Elements, aCardIsDraggedOnlyWhereItIsAccepted) {
    Shown shown([](Page& page) {
        const auto column = [&page](const QString& name) {
            return dropTarget([name](bool) { return box(text(name)).padding(40); })
                .accepts([name](const QString&) { return name != "Full"; })
                .onDrop([&page, name](const QString& what) {
                    if (name == "Locked") throw ShownError("Not now");
                    page.note(what + " to " + name);
                });
        };
        return row({panel(text("Card")).draggable({.what = "job-1"}).onTap([&page] { page.note("tapped"); }),
                    column("Ready"), column("Full"), column("Locked")});
    });
    shown.user.drag("Card", "Locked");
    shown.user.waitToSee("Not now");
    shown.user.drag("Card", "Full");
    EXPECT_EQ(shown.page->log, QStringList());
    shown.user.drag("Card", "Ready");
    EXPECT_EQ(shown.page->log, QStringList{"job-1 to Ready"});
    shown.user.click("Card");
    EXPECT_EQ(shown.page->log.last(), "tapped");
}

TEST(Elements, aPageHandsItsTitleToTheToolbarAndKeepsItsActions) {
    const auto toolbar = std::make_shared<ToolbarTitle>();
    Shown shown([&](Page&) {
        return toolbarScope(toolbar,
                            pageHeader("Jobs", "3 open", {filledButton("Scan label", [] {})}).inToolbar());
    });
    shown.user.waitFor([&] { return toolbar->title() == PageTitle{"Jobs", "3 open"}; });
    EXPECT_EQ(shown.user.texts(), QStringList{"Scan label"});
}

TEST(Elements, aDayIsPickedByKeyboardWithinItsLimits) {
    Shown shown([](Page& page) {
        return filledButton("Day", [&page]() -> Task<> {
            const auto day = co_await pickDate({.title = "When?",
                                                .start = QDate(2026, 3, 30),
                                                .first = QDate(2026, 1, 1),
                                                .last = QDate(2026, 4, 5)});
            page.note(day ? day->toString(Qt::ISODate) : "none");
        });
    });
    shown.user.click("Day");
    shown.user.waitToSee("March 2026");
    shown.user.press(Qt::Key_Down);
    shown.user.press(Qt::Key_Right);
    shown.user.waitToSee("April 2026");
    shown.user.press(Qt::Key_Return);
    shown.user.waitFor([&] { return !shown.page->log.isEmpty(); });
    EXPECT_EQ(shown.page->log.join(" "), "2026-04-05");
}

TEST(Elements, aTimeIsTypedAsPeopleWriteIt) {
    const struct { QString typed, time; } cases[] = {{"930", "09:30"}, {"9.05", "09:05"}, {"17", "17:00"}};
    for (const auto& c : cases) {
        Shown shown([](Page& page) {
            return filledButton("Ask", [&page]() -> Task<> {
                const auto time = co_await pickTime({.title = "When?", .start = QTime(8, 0)});
                page.note(time ? time->toString("HH:mm") : "none");
            });
        });
        shown.user.click("Ask");
        shown.user.waitToSee("When?");
        shown.user.type("25\n"); // not a time: stays open
        EXPECT_TRUE(shown.user.sees("When?"));
        shown.user.fill("Time", c.typed + "\n");
        shown.user.waitFor([&] { return !shown.page->log.isEmpty(); });
        EXPECT_EQ(shown.page->log.join(" "), c.time);
    }
}

TEST(Elements, aSmallPictureOfALargeOneInTwoColoursKeepsThem) {
    QImage image(300, 300, QImage::Format_Mono);
    image.setColorTable({0xFFFF0000, 0xFFFFFFFF});
    image.fill(0);
    QBuffer png;
    ASSERT_TRUE(png.open(QIODevice::WriteOnly) && image.save(&png, "PNG"));
    const QImage read = readPicture(png.data(), {}, {96, 96}, false);
    EXPECT_EQ(read.pixel(0, 0), 0xFFFF0000);
    EXPECT_EQ(read.pixel(1, 0), 0xFFFF0000);
}
