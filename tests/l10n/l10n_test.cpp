/*
 * Checks how texts are looked up, filled in and counted in the language in use. The fixture
 * installs small Danish and German tables and a test picks one with L10n::use; a text without a
 * usable translation comes back in English. The choice outlasts a test, so the destructor sets
 * English again for the next one.
 */
#include "l10n/in_sentence.h"

#include <gtest/gtest.h>

#include <QCoroTask>
#include <QSignalSpy>
#include <QtConcurrent>

namespace {

struct Texts : testing::Test {
    Texts() {
        L10n::install("da", R"({"Card": "Kort", "Cash": " Kontant ", "Other": "  ", "Size": 5,
                               "{n} job": "{n} sag", "{n} jobs": "{n} sager",
                               "{name} signed in": "Logget ind: {name}",
                               "Open": "Åbn", "Open\u0004jobs": "Åbne", "Phone": "Telefon"})");
        L10n::install("de", R"({"Card": "Karte", "Card · Cash": "Beides"})");
    }
    ~Texts() override { L10n::use("en"); }
};

TEST_F(Texts, FillsPlaceholders) {
    EXPECT_EQ(tr("{name} signed in"), "{name} signed in");
    EXPECT_EQ(tr("{name} signed in", {{"name", "Anna"}}), "Anna signed in");
    EXPECT_EQ(tr("{name} signed in", {{"other", 1}}), "{name} signed in");
    // Values are put in once and not searched again, so the "{b}" that replaces {a} stays. {c d}
    // and the single { are no placeholders.
    EXPECT_EQ(tr("{a}{b} {c d} {", {{"a", "{b}"}, {"b", 2.5}}), "{b}2.5 {c d} {");
    // Two full stops that meet at the end of a value become one, as in "a/s." before "."; those
    // elsewhere stay, as in "Wait..." and "x..y".
    EXPECT_EQ(tr("Saved {file}.", {{"file", "a/s."}}), "Saved a/s.");
    EXPECT_EQ(tr("Wait... {n}.. x..y", {{"n", 1}}), "Wait... 1. x..y");
    EXPECT_EQ(tr("Odd.."), "Odd..");
    L10n::use("da");
    EXPECT_EQ(tr("{name} signed in", {{"name", "Anna"}}), "Logget ind: Anna");
}

TEST_F(Texts, CountsInTwoForms) {
    // Only 1 takes the first form; 0 and 2.5 take the second. An n given by hand replaces the
    // number in the text, while the count still picks the form.
    const auto jobs = [](double n) { return trn(n, "{n} job", "{n} jobs"); };
    EXPECT_EQ(jobs(1.0), "1 job");
    EXPECT_EQ(jobs(0), "0 jobs");
    EXPECT_EQ(jobs(2.5), "2.5 jobs");
    EXPECT_EQ(trn(3, "{n} job", "{n} jobs", {{"n", "three"}}), "three jobs");
    L10n::use("da");
    EXPECT_EQ(jobs(1) + jobs(3), "1 sag3 sager");
}

TEST_F(Texts, FallsBackToEnglish) {
    L10n::use("da");
    EXPECT_EQ(tr("Cash"), " Kontant ");
    EXPECT_EQ(tr("Other"), "Other");
    EXPECT_EQ(tr("Size"), "Size");
    // A table that is no object can be installed and used, but its texts fall back to English. An
    // unknown code switches to English itself.
    L10n::install("sv", "[1]");
    L10n::use("sv");
    EXPECT_EQ(L10n::language(), "sv");
    EXPECT_EQ(tr("Card"), "Card");
    L10n::use("xx");
    EXPECT_EQ(L10n::language(), "en");
}

TEST_F(Texts, TellTwoMeaningsOfOneWordApart) {
    EXPECT_EQ(tr("Open\4jobs"), "Open");
    L10n::use("da");
    // Without an entry for its context, "Phone\4device" takes the translation of plain Phone.
    EXPECT_EQ(tr("Open") + tr("Open\4jobs") + tr("Phone\4device"), "ÅbnÅbneTelefon");
}

TEST_F(Texts, KeepGermanNounsLargeInSentences) {
    EXPECT_EQ(inSentence("Laptop"), "laptop");
    L10n::use("de");
    EXPECT_EQ(inSentence("Laptop"), "Laptop");
}

TEST_F(Texts, CanBeTriedLonger) {
    L10n::installLonger("pl");
    L10n::use("pl");
    const QString text = tr("Ready to collect {number}\4job", {{"number", "5"}});
    EXPECT_TRUE(text.endsWith(" 5"));
    // "Ready to collect 5" has 18 characters, and the other 5 are what installLonger added.
    EXPECT_EQ(text.size(), 18 + 5);
}

TEST_F(Texts, TranslatesLabelsOfSeveralParts) {
    EXPECT_EQ(trLabel("Received\4goods"), "Received");
    L10n::use("da");
    // The parts around the dot are translated one by one, but an entry for the whole label goes
    // first, as Beides shows below.
    EXPECT_EQ(trLabel("Card · Screen"), "Kort · Screen");
    L10n::use("de");
    EXPECT_EQ(trLabel("Card · Cash"), "Beides");
}

TEST_F(Texts, MakesDocumentsInTheirOwnLanguages) {
    QSignalSpy changes(&L10n::signal(), &LanguageSignal::changed);
    L10n::use("da");
    const auto card = [] { return tr("Card"); };
    // Each call gives back the language that was active before it: German, English for the unknown
    // zz, then German again.
    const auto nested =
        L10n::inLanguage("de", [&] { return card() + L10n::inLanguage("zz", card) + card(); });
    EXPECT_EQ(nested, "KarteCardKarte");
    // A document made in the background leaves the screens in their language.
    auto other = QtConcurrent::run([&] { return L10n::inLanguage("de", card); });
    EXPECT_EQ(card(), "Kort");
    EXPECT_EQ(other.result(), "Karte");
    // The language is restored after an exception too; otherwise active() would still be de.
    EXPECT_THROW(L10n::inLanguage("de", []() -> int { throw 1; }), int);
    EXPECT_EQ(L10n::active(), "da");
    // Only use("da") sends a signal; the documents made in between send none.
    EXPECT_EQ(changes.size(), 1);
}

// Nothing that waits can be started in a document's language.
static_assert(Awaitable<QCoro::Task<int>> && Awaitable<QFuture<int>> && !Awaitable<QString>);

TEST(Languages, SuggestedByCountry) {
    // Country codes are read in either case, while the language code DA is refused.
    EXPECT_EQ(languageForCountry("ch"), "de");
    EXPECT_EQ(languageForCountry("BE"), "nl");
    EXPECT_EQ(languageForCountry("US"), "en");
    EXPECT_FALSE(isAppLanguage("no") || isAppLanguage("DA"));
    EXPECT_STREQ(languageOf("zz").englishName, "English");
}

} // namespace
