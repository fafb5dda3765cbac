#pragma once

#include "util/awaitable.h"

#include <QList>
#include <QObject>
#include <QString>
#include <concepts>
#include <type_traits>
#include <utility>

// Every text that a person sees is written in English and passed through tr() where it is shown:
//     tr("{name} signed in", {{"name", person}})
//     trn(count, "{n} job", "{n} jobs")
// Inside a QObject, whose own tr() comes first, write ::tr().
//
// Where one English word has two meanings, the less usual one says which after \4, which nobody sees:
//     tr("Open\4jobs")
// A table may have a translation for that meaning alone; otherwise the word's own one holds.

// A value for a placeholder in braces.
struct Param {
    Param(const QString& name, const QString& value)
        : name(name)
        , value(value) {}
    Param(const QString& name, const char* value)
        : name(name)
        , value(value) {}
    Param(const QString& name, double value);
    template <std::integral Whole>
    requires(!std::same_as<Whole, bool> && !std::same_as<Whole, char>) Param(const QString& name, Whole value)
        : name(name)
        , value(QString::number(value)) {}

    QString name, value;
};
using Params = QList<Param>;

QString tr(const QString& text, const Params& params = {});
// The first text for exactly one, the second for every other count; {n} is the count.
QString trn(double n, const QString& one, const QString& other, const Params& params = {});
// Also translates a label that is a list of parts joined by " · ".
QString trLabel(const QString& label);

// Marks a text that a table or a constant holds and that tr() translates later, so that it gets into the
// list of texts to translate.
constexpr const char* trLater(const char* text) { return text; }

struct Language {
    const char *code, *name, *englishName;
};

const QList<Language>& appLanguages();
bool isAppLanguage(const QString& code);
const Language& languageOf(const QString& code); // English for an unknown code
QString languageForCountry(const QString& countryCode);

// Tells the screens when the app language has changed.
class LanguageSignal : public QObject {
    Q_OBJECT
Q_SIGNALS:
    void changed();
};

class L10n {
public:
    // The language of the screens.
    static QString language();
    static LanguageSignal& signal();
    // Loads the language's table and makes it the language of the screens; English for an unknown code.
    static void use(const QString& code);

    // The language in force here: that of the document being made, else that of the screens.
    static QString active();
    // Makes a document in its own language. Load the language first, and never wait inside: other work
    // would then run in the document's language, so a body that can wait doesn't compile.
    template <class Body> static auto inLanguage(const QString& code, Body&& body) {
        using Result = std::invoke_result_t<Body>;
        static_assert(!Awaitable<Result>, "wait before or after the document is made, not inside");
        const Scope scope(code);
        return std::forward<Body>(body)();
    }

    // Loads a language's table from the assets, once.
    static void ensure(const QString& code);
    // Takes a table: a JSON object of English texts and their translations.
    static void install(const QString& code, const QByteArray& json);
    // Fills a language's table with the English texts themselves, 40 % longer, to try whether screens have
    // room for other languages.
    static void installLonger(const QString& code);
    // The translation in a loaded table, else a null text.
    static QString lookup(const QString& language, const QString& text);

private:
    class Scope {
    public:
        explicit Scope(const QString& code);
        ~Scope();
        Scope(const Scope&) = delete;

    private:
        int before;
    };
};
