/*
 * Checks the property list parser with one small document per case: what each kind of value
 * becomes, and that anything unreadable gives an invalid QVariant. The helper wraps a single value
 * in a plist element, so most cases name just the part that matters.
 */
#include "probing/property_list.h"

#include <gtest/gtest.h>

namespace {

QVariant read(const QString& value) {
    return parsePlistXml("<?xml?><plist version=\"1.0\">" + value + "</plist>");
}

TEST(PropertyList, ReadsEachKindOfValue) {
    // Entities are decoded once, so &amp;lt; ends as &lt; and not as <. Strings keep their outer
    // spaces; data stays in base64 but loses its white space. A number too large for 64 bits is
    // kept as text. Of two equal keys the last wins, and a control character becomes a space.
    const std::vector<std::pair<const char*, QVariant>> cases{
        {"<string> a &amp;lt; &#x41;&#65; </string>", " a &lt; AA "},
        {"<string/>", ""},
        {"<data>\n QUJD\n RA== </data>", "QUJDRA=="},
        {"<integer> -12 </integer>", -12LL},
        {"<integer>0x1F</integer>", 31LL},
        {"<integer>99999999999999999999</integer>", "99999999999999999999"},
        {"<integer/>", 0LL},
        {"<real>2.5</real>", 2.5},
        {"<!-- a note --><false/>", false},
        {"<array><true/><dict/></array>", QVariantList{true, QVariantMap()}},
        {"<dict><key>a</key><string>1</string><key>a</key><string>\x01</string></dict>",
         QVariantMap{{"a", " "}}},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(read(text), value) << text;
}

TEST(PropertyList, GivesNothingForWhatItCannotRead) {
    // The last value opens 100,000 arrays inside one another; the parser has to refuse it without
    // using up the stack.
    for (const QString& value :
         {QString("<uid>1</uid>"), QString("<string a=\"b\">x</string>"), QString("<true>yes</true>"),
          QString("<dict><string>x</string></dict>"), QString("<dict><key>a</key></dict>"),
          QString("<array><true/>"), QString("<string>&file;</string>"), QString(),
          QString("<array>").repeated(100000)})
        EXPECT_FALSE(read(value).isValid()) << qPrintable(value.left(50));
    EXPECT_FALSE(parsePlistXml("No device found.").isValid());
    // A readable list whose root isn't a dictionary gives an empty map.
    EXPECT_TRUE(parsePlistDict("<plist><array/></plist>").isEmpty());
    // Entities of a document are not known to it.
    EXPECT_FALSE(parsePlistXml("<!DOCTYPE plist [<!ENTITY x SYSTEM \"file:///etc/passwd\">]>"
                               "<plist><string>&x;</string></plist>")
                     .isValid());
}

} // namespace
