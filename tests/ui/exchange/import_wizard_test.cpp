#include "support/everyone.h"
#include "support/screen_test.h"
#include "support/workbook.h"
#include "ui/exchange/import_wizard.h"
#include "ui/kit/layout.h"
#include "ui/kit/view.h"
#include "ui/shared/picking.h"

#include <QFile>

class ImportTest : public ScreenTest {
protected:
    ~ImportTest() override { askForFiles = before; }

    User& openWizard(std::optional<ImportTarget> target, QSize size = {1440, 900}) {
        User& user = open(fill(), size);
        startFlow(showImportWizard(target));
        settle();
        return user;
    }
    void choose(User& user, const QString& name, const QByteArray& bytes) {
        QFile file(shop.path(name));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(bytes);
        file.close();
        static QString path;
        path = file.fileName();
        askForFiles = [](FileQuestion) -> Task<QStringList> { co_return QStringList{path}; };
        user.click("Choose CSV or Excel file…");
    }

    const std::function<Task<QStringList>(FileQuestion)> before = askForFiles;
};

TEST_F(ImportTest, aListOfCustomersMovesInOnce) {
    const QString list = "Navn;Telefon;Kategori\nAnna;1;A\nBo;2;B\n;3;C\n";
    for (const QString& message : {"Imported 2 customers.", "Discard what you typed?"}) {
        User& user = openWizard(std::nullopt);
        user.click("Customers");
        user.fill("Or paste cells here", list);
        user.click("Use pasted text");
        user.waitToSee("3 rows from the pasted text");
        expectEveryoneCanUse(*window);
        EXPECT_TRUE(user.sees("1 without a name"));
        user.click(message.startsWith("Imp") ? "Import" : "Cancel");
        user.waitToSee(message);
        EXPECT_EQ(shop->customers.size(), 2u);
    }
    EXPECT_TRUE(user->sees("2 already in the app"));
}

TEST_F(ImportTest, whatIsChosenCountsAtOnce) {
    User& user = openWizard(ImportTarget::stock);
    QByteArray list = "Item no.;Item name;Category;Cost price;Retail price;On hand\n";
    for (int i = 0; i < 120; ++i) {
        const QByteArray n = QByteArray::number(i);
        list += "CHP-" + n + ";Charging port " + n + ";Spare parts, phones;64,50;249,00;4\n";
    }
    choose(user, "stock-march.csv", list);
    user.waitToSee("120 rows from stock-march.csv");
    EXPECT_TRUE(user.sees("120 to import"));
    EXPECT_TRUE(user.sees("CHP-0 · 249,00 kr. · 4 in stock"));
    EXPECT_TRUE(user.sees("…and 70 more"));
    user.screenshot("import-stock");

    user.click("column-2");
    user.click("Ignore");
    user.waitToSee("Choose which column holds the name.");
    user.waitToSee("0 to import");
    user.click("column-3");
    user.click("Name");
    user.waitUntilGone("Choose which column holds the name.");
    user.waitToSee("120 to import");
    user.click("column-1");
    user.click("Ignore");
    user.waitToSee("119 already in the app");
    user.click("Import");
    user.waitToSee("Imported 1 item, skipped 119.");
    EXPECT_EQ(shop->items.at(0)->name, "Spare parts, phones");
}

TEST_F(ImportTest, aFileThatCannotBeReadSaysWhy) {
    User& user = openWizard(ImportTarget::customers, {800, 600});
    user.screenshot("import-source");
    choose(user, "empty.csv", ";;\n");
    user.waitToSee("No rows found in empty.csv.");
    choose(user, "old.xls", "Name");
    user.waitToSee("Old Excel files (.xls) cannot be read.");
    choose(user, "people.xlsx",
           workbook("<row><c t=\"inlineStr\"><is><t>bo@shop.example</t></is></c>"
                    "<c t=\"inlineStr\"><is><t>Bo</t></is></c></row>"));
    user.waitToSee("1 row from people.xlsx");
    EXPECT_TRUE(user.sees("Column 2"));
    user.screenshot("import-narrow");
    user.click("Back");
    user.press(Qt::Key_Escape);
    user.waitUntilGone("Import customers");
}
