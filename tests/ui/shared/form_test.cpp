#include "support/user.h"
#include "ui/kit/controls.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/shared/form.h"

#include <gtest/gtest.h>

namespace {

struct Record {
    QString name = "Screen";
    double price = 33.3333;
    std::optional<double> limit;
    int stock = 3;
    bool isPart = true;
};

class Editor : public View {
public:
    static inline Editor* one = nullptr;
    Editor() { one = this; }
    void hear(const Record& news) { form.follow(news), refresh(); }
    Form<Record> form{Record{}, [this] { refresh(); }};

private:
    Element build() override {
        return column({form.needed("Name", &Record::name), form.input("Price", &Record::price),
                       form.input("Limit", &Record::limit), form.input("Stock", &Record::stock),
                       form.tick("Is a part", &Record::isPart),
                       textButton("Check", [this] { form.check(); })});
    }
};

struct FormTest : testing::Test {
    Window window{view<Editor>()};
    User user{window};
    Form<Record>& form = Editor::one->form;
    Record stored;
};

} // namespace

TEST_F(FormTest, onlyWhatWasEditedIsSavedAndTheRestFollowsTheRecord) {
    user.fill("Name", " Glass ");
    user.click("Is a part");
    stored.price = 40, stored.stock = 2;
    stored.name = "Display";
    Editor::one->hear(stored);
    EXPECT_EQ(user.valueOf("Name"), " Glass ");
    EXPECT_EQ(user.valueOf("Stock"), "2");
    EXPECT_EQ(form->price, 40);

    Record other = stored;
    other.stock = 9;
    form.saveTo(other);
    EXPECT_EQ(other.name, "Glass");
    EXPECT_FALSE(other.isPart);
    EXPECT_EQ(other.stock, 9);
}

TEST_F(FormTest, aNumberLeftAloneStaysExactAndATextThatIsNoneIsNeverSaved) {
    const QString shown = user.valueOf("Price");
    user.fill("Price", "5");
    user.fill("Price", shown);
    EXPECT_EQ(form->price, 33.3333);

    const struct {
        const char *field, *typed, *problem;
    } cases[]{{"Price", "12x", "Type a number"},
              {"Price", "", "Type a number"},
              {"Limit", "much", "Type a number"},
              {"Stock", "1.5", "Type a whole number"},
              {"Name", " ", "Required"}};
    for (const auto& c : cases) {
        const QString before = user.valueOf(c.field);
        user.fill(c.field, c.typed);
        user.click("Check");
        EXPECT_TRUE(user.sees(c.problem)) << c.field << c.typed;
        EXPECT_EQ(user.focused(), c.field);
        EXPECT_THROW(form.saveTo(stored), ShownError);
        EXPECT_EQ(stored.price, 33.3333);
        user.fill(c.field, before);
        EXPECT_FALSE(user.sees(c.problem));
    }
    user.fill("Limit", "1,5");
    form.saveTo(stored);
    EXPECT_EQ(stored.limit, 1.5);
    user.fill("Limit", "");
    EXPECT_EQ(form->limit, std::nullopt);
}
