#include "data/errors.h"
#include "data/exchange/decode_text.h"
#include "data/exchange/read_table.h"
#include "l10n/l10n.h"
#include "support/workbook.h"

#include <gtest/gtest.h>

using Rows = QList<QStringList>;

static QString refusal(const QString& name, const QByteArray& bytes) {
    try {
        readTable(name, bytes);
    } catch (const ShopFormatError& error) {
        return error.message;
    }
    return {};
}

static constexpr auto noWorkbook =
    "This is not an Excel workbook (.xlsx). Save the list as CSV or XLSX and try again.";

TEST(ReadingText, UnderstandsEveryCodePage) {
    struct Case {
        const char *text, *bytes, *language = "en";
    };
    for (const Case& one : {
             Case{"Åse Sørensen", "Åse Sørensen"}, Case{"Åse Sørensen", "\xC5se S\xF8rensen"}, // Windows
             Case{"Åse Sørensen", "\x81se S\xBFrensen"},                                       // Mac
             Case{"GÅRD, Gård, Müller, café", "G\x81RD, G\x8Crd, M\x9Fller, caf\x8E"},
             Case{"D’Angelo – “Café” 5 €", "D\x92"
                                           "Angelo \x96 \x93"
                                           "Caf\xE9\x94 5 \x80"}, // Windows
             Case{"Michał Dąbrowski", "Micha\xB3 D\xB9"
                                      "browski"},
             Case{"Żółć", "\xAF\xF3\xB3\xE6", "pl"},
             Case{"Zażółć gęślą jaźń", "Za\xFD\x97\xB8\x8D g\xAB\xE6l\x88 ja\x90\xC4", "pl"}, // Mac
         })
        L10n::inLanguage(one.language, [&] { EXPECT_EQ(decodeText(one.bytes), one.text); });

    const QByteArray wide("N\0a\0v\0n\0\xF8\0", 10);
    EXPECT_EQ(decodeText("\xFF\xFE" + wide), "Navnø");
    EXPECT_EQ(decodeText(QByteArray("\xFE\xFF\0N\0\xF8", 6)), "Nø");
}

TEST(ReadingCsv, TakesQuotesAndSeparatorsAsTheyCome) {
    EXPECT_EQ(parseCsv("\uFEFF\n ; \na;\"b, \"\"c\"\"\r\nd\";e\r\rf\"g\";\n").rows,
              (Rows{{"a", "b, \"c\"\nd", "e"}, {"f\"g\"", ""}}));
    EXPECT_EQ(parseCsv("a;b,c").rows, (Rows{{"a", "b,c"}}));
    EXPECT_EQ(parseCsv("a\tb,c\td,e,f\n").rows, (Rows{{"a\tb", "c\td", "e", "f"}}));
    EXPECT_EQ(parseCsv("\"a,b,c\";d").rows, (Rows{{"a,b,c", "d"}}));
    EXPECT_EQ(parseCsv("\"open;\nend").rows, (Rows{{"open;\nend"}}));
    EXPECT_TRUE(parseCsv(" \n;;\n\"\"").rows.isEmpty());
}

TEST(ReadingWorkbooks, TakesEveryKindOfCell) {
    const QByteArray shared =
        "<si><t>Name</t></si><si><r><t>Caf</t></r><r><t xml:space=\"preserve\">é </t></r>"
        "<rPh><t>no</t></rPh></si><si/>";
    const Table table = readXlsx(workbook(R"(
        <row r="1"><c r="A1" t="s"><v>0</v></c><c r="C1" t="inlineStr"><is><t>In</t><t>line</t></is></c></row>
        <row r="2"/>
        <row r="5"><c t="s"><v>1</v></c><c t="s"><v>9</v></c><c t="b"><v>1</v></c><c t="b"><v>0</v></c>
            <c t="str"><f>A1&amp;"x"</f><v>A &amp;lt; &#x41;</v></c><c t="e"><v>#DIV/0!</v></c><c t="d"><v>2026-03-05</v></c></row>
        <row r="6"><c r="XFE6"><v>1</v></c><c r="B6"><v>1</v></c><c r="B6"><v>2</v></c><c r="C6"/></row>)",
                                          shared));
    EXPECT_EQ(table.rows, (Rows{{"Name", "", "Inline"},
                                {"Café", "", "TRUE", "FALSE", "A &lt; A", "#DIV/0!", "2026-03-05"},
                                {"", "2"}}));
}

TEST(ReadingWorkbooks, WritesNumbersAsPeopleDo) {
    for (const auto& [stored, shown] :
         QList<std::pair<QByteArray, QString>>{{"3", "3"},
                                               {"-7.0", "-7"},
                                               {"-0", "0"},
                                               {"2.5E-3", "0.0025"},
                                               {"0.30000000000000004", "0.3"},
                                               {"1234.5678", "1234.5678"},
                                               {"1E+15", "1E+15"},
                                               {"5712345678901", "5712345678901"},
                                               {"soon", "soon"}})
        EXPECT_EQ(readXlsx(workbook("<row><c><v>" + stored + "</v></c></row>")).rows, (Rows{{shown}}));

    const Table table = readXlsx(workbook("<row><c><v>1.234</v></c><c t=\"str\"><v>1.234</v></c></row>"));
    EXPECT_EQ(table.rows, (Rows{{"1.234", "1.234"}}));
    EXPECT_EQ(table.amount(0, 0), "1.2340"); // never a thousand
    EXPECT_EQ(table.amount(0, 1), "1.234");
}

TEST(ReadingWorkbooks, FindsTheFirstSheetOfAnyProgram) {
    const auto sheet = [](const QByteArray& text) {
        return "<?xml version=\"1.0\"?><x:worksheet xmlns:x=\"urn:s\"><x:sheetData><x:row><x:c "
               "t=\"inlineStr\"><x:is><x:t>" +
               text + "</x:t></x:is></x:c></x:row></x:sheetData></x:worksheet>";
    };
    const QByteArray bytes =
        zipped({{"xl/worksheets/sheet10.xml", sheet("ten")}, {"XL\\Worksheets\\Sheet2.xml", sheet("two")}});
    EXPECT_EQ(readTable("list.csv", bytes).rows, (Rows{{"two"}}));
    EXPECT_EQ(readXlsx(zipped({{"xl/worksheets/sheet.xml", sheet("only")}})).rows, (Rows{{"only"}}));
}

TEST(ReadingFiles, RefusesWhatCannotBeRead) {
    const QByteArray compound = "\xD0\xCF\x11\xE0";
    EXPECT_TRUE(refusal("a.xls", "Name;Phone").startsWith("Old Excel files"));
    EXPECT_TRUE(refusal("a.csv", compound).startsWith("Old Excel files"));
    const QByteArray encrypted = zipped({{"xl/worksheets/sheet1.xml", "<worksheet/>"}}, "secret");
    const QString name = "EncryptedPackage";
    const QByteArray protectedBook =
        compound + QByteArray(reinterpret_cast<const char*>(name.utf16()), name.size() * 2);
    for (const QByteArray& bytes : {encrypted, protectedBook})
        EXPECT_TRUE(refusal("a.xlsx", bytes).startsWith("The file is protected with a password."));

    QByteArray damaged = workbook("<row><c><v>1</v></c></row>");
    damaged[60] = char(damaged[60] ^ 0x55);
    const QByteArray laughs =
        "<!DOCTYPE x [<!ENTITY a \"ha\"><!ENTITY b \"&a;&a;\">]><worksheet>&b;</worksheet>";
    for (const QByteArray& bytes : {QByteArray("Name;Phone"), zipped({{"notes.txt", "hello"}}), damaged,
                                    workbook("<row><c><v>1</c></row>"), workbook("<row>").left(80),
                                    zipped({{"xl/worksheets/sheet1.xml", laughs}})})
        EXPECT_EQ(refusal("a.XLSX", bytes), noWorkbook);
}

TEST(ReadingFiles, StopsBeforeTheMemoryIsFull) {
    const QString tooLarge = "The file is too large to import.";
    // Each of these rows would be as wide as a sheet can be.
    const QByteArray wide = QByteArray("<row><c r=\"XFD1\"><v>1</v></c></row>").repeated(2000);
    EXPECT_EQ(refusal("a.xlsx", workbook(wide)), tooLarge);
    // One long text in a great many cells.
    const QByteArray text = "<si><t>" + QByteArray(1'000'000, 'a') + "</t></si>";
    EXPECT_EQ(
        refusal("a.xlsx", workbook(QByteArray("<row><c t=\"s\"><v>0</v></c></row>").repeated(1000), text)),
        tooLarge);
    EXPECT_EQ(refusal("a.csv", QByteArray(11'000'000, ';') + "a"), tooLarge);

    // An archive that says that its sheet is small.
    QByteArray lying = zipped({{"xl/worksheets/sheet1.xml", QByteArray(largestTableFile + 1, ' ')}});
    const qsizetype directory = lying.lastIndexOf("PK\x01\x02");
    for (const qsizetype size : {qsizetype(22), directory + 24})
        lying.replace(size, 4, QByteArray("\x10\0\0\0", 4));
    EXPECT_FALSE(refusal("a.xlsx", lying).isEmpty());
    EXPECT_EQ(
        refusal("a.xlsx", zipped({{"xl/worksheets/sheet1.xml", QByteArray(largestTableFile + 1, ' ')}})),
        tooLarge);
}
