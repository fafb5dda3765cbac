#include "l10n/l10n.h"

#include "util/number.h"
#include <QDebug>
#include <QFile>
#include <QHash>
#include <array>
#include <atomic>
#include <cmath>
#include <memory>
#include <mutex>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <vector>

namespace {

// A table without texts of its own may stand for a language that says everything longer.
struct Table : QHash<QString, QString> {
    bool saysMore = false;
};
constexpr Language languages[]{
    {"en", "English", "English"},        {"da", "Dansk", "Danish"},    {"sv", "Svenska", "Swedish"},
    {"nb", "Norsk bokmål", "Norwegian"}, {"de", "Deutsch", "German"},  {"nl", "Nederlands", "Dutch"},
    {"fr", "Français", "French"},        {"es", "Español", "Spanish"}, {"it", "Italiano", "Italian"},
    {"ro", "Română", "Romanian"},        {"pl", "Polski", "Polish"},
};
constexpr int english = 0, none = -1;

// Documents are also made in the background, so tables are read without a lock and never freed.
std::array<std::atomic<const Table*>, std::size(languages)> tables;
std::atomic<int> screenLanguage = english;
thread_local int documentLanguage = none;

int indexOf(const QString& code) {
    const auto& all = appLanguages();
    for (int i = 0; i < all.size(); ++i)
        if (code == QLatin1String(all[i].code)) return i;
    return none;
}

int activeIndex() { return documentLanguage != none ? documentLanguage : screenLanguage.load(); }

constexpr QChar meaning = u'\4'; // what follows says which meaning a text has

QString withoutMeaning(const QString& text) { return text.left(text.indexOf(meaning)); }

// Letters are said twice here and there, never in a placeholder.
QString longer(const QString& text) {
    QString result;
    int owed = 0; // in tenths of a letter
    bool placeholder = false;
    for (const QChar c : text) {
        placeholder = c == u'{' || (placeholder && c != u'}');
        result += c;
        if (placeholder || !c.isLetter() || (owed += 4) < 10) continue;
        result += c.toLower();
        owed -= 10;
    }
    return result;
}

QString find(int language, const QString& text) {
    if (language <= english) return {};
    const Table* table = tables[size_t(language)].load(std::memory_order_acquire);
    if (!table) return {};
    if (table->saysMore) return longer(withoutMeaning(text));
    const QString own = table->value(text);
    return own.isNull() && text.contains(meaning) ? table->value(withoutMeaning(text)) : own;
}

Table parse(const QByteArray& json) {
    const auto root = nlohmann::json::parse(json.begin(), json.end());
    if (!root.is_object()) throw std::runtime_error("not a JSON object");
    Table table;
    for (const auto& [key, value] : root.items()) {
        if (!value.is_string()) continue;
        const auto text = QString::fromStdString(value.get_ref<const std::string&>());
        if (!text.trimmed().isEmpty()) table.insert(QString::fromStdString(key), text);
    }
    return table;
}

void store(int language, Table table) {
    static std::mutex guard;
    static std::vector<std::unique_ptr<const Table>> kept;
    const std::lock_guard lock(guard);
    kept.push_back(std::make_unique<const Table>(std::move(table)));
    tables[size_t(language)].store(kept.back().get(), std::memory_order_release);
}

bool isWord(QChar c) {
    const char16_t u = c.unicode();
    return (u >= 'a' && u <= 'z') || (u >= 'A' && u <= 'Z') || (u >= '0' && u <= '9') || u == '_';
}

// The length of the placeholder that begins here, braces included, else 0.
qsizetype placeholderAt(QStringView text) {
    if (text.isEmpty() || text.front() != '{') return 0;
    qsizetype end = 1;
    while (end < text.size() && isWord(text[end])) ++end;
    return end > 1 && end < text.size() && text[end] == '}' ? end + 1 : 0;
}

QString filled(const QString& text, const Params& params) {
    QString result;
    for (qsizetype at = 0; at < text.size();) {
        const auto rest = QStringView(text).sliced(at);
        const auto length = std::max<qsizetype>(placeholderAt(rest), 1);
        const auto param = std::find_if(params.rbegin(), params.rend(), [&](const Param& p) {
            return length > 1 && rest.sliced(1, length - 2) == p.name;
        });
        if (param != params.rend())
            result += param->value;
        else
            result += rest.first(length);
        at += length;
    }
    return result;
}

// A value that ends in a full stop, put before the full stop of the text, leaves one of them.
QString withoutDoubleStops(const QString& text) {
    QString result;
    for (qsizetype at = 0; at < text.size();) {
        qsizetype stops = 0;
        while (at + stops < text.size() && text[at + stops] == '.') ++stops;
        const auto after = at + stops;
        const bool doubled = stops == 2 && (after == text.size() || text[after].isSpace());
        const auto length = std::max<qsizetype>(stops, 1);
        result += QStringView(text).sliced(at, doubled ? 1 : length);
        at += length;
    }
    return result;
}

} // namespace

Param::Param(const QString& name, double value)
    : name(name)
    , value(printed(value)) {}

QString tr(const QString& text, const Params& params) {
    const QString translated = find(activeIndex(), text);
    const QString shown = translated.isNull() ? withoutMeaning(text) : translated;
    return params.isEmpty() ? shown : withoutDoubleStops(filled(shown, params));
}

QString trn(double n, const QString& one, const QString& other, const Params& params) {
    const bool whole = n == std::trunc(n) && std::fabs(n) < 1e15;
    const Param count = whole ? Param("n", qint64(n)) : Param("n", n);
    return tr(n == 1 ? one : other, Params{count} + params);
}

QString trLabel(const QString& label) {
    const int language = activeIndex();
    if (language == english || label.isEmpty()) return withoutMeaning(label);
    if (const QString whole = find(language, label); !whole.isNull()) return whole;
    const QString separator = QStringLiteral(" · ");
    QStringList parts = label.split(separator);
    for (QString& part : parts) part = tr(part);
    return parts.join(separator);
}

const QList<Language>& appLanguages() {
    static const QList<Language> all(std::begin(languages), std::end(languages));
    return all;
}

bool isAppLanguage(const QString& code) { return indexOf(code) != none; }

const Language& languageOf(const QString& code) { return appLanguages()[std::max(indexOf(code), english)]; }

QString languageForCountry(const QString& countryCode) {
    static const QHash<QString, QString> languages{
        {"DK", "da"}, {"SE", "sv"}, {"NO", "nb"}, {"DE", "de"}, {"AT", "de"}, {"CH", "de"},
        {"LU", "de"}, {"NL", "nl"}, {"BE", "nl"}, {"FR", "fr"}, {"ES", "es"}, {"MX", "es"},
        {"IT", "it"}, {"MT", "it"}, {"RO", "ro"}, {"MD", "ro"}, {"PL", "pl"},
    };
    return languages.value(countryCode.toUpper(), "en");
}

QString L10n::language() { return appLanguages()[screenLanguage].code; }
QString L10n::active() { return appLanguages()[activeIndex()].code; }

LanguageSignal& L10n::signal() {
    static LanguageSignal signal;
    return signal;
}

void L10n::use(const QString& code) {
    ensure(code);
    const int language = std::max(indexOf(code), english);
    if (screenLanguage.exchange(language) != language) Q_EMIT signal().changed();
}

void L10n::ensure(const QString& code) {
    const int language = indexOf(code);
    if (language <= english || tables[size_t(language)].load()) return;
    QFile file(":/assets/l10n/" + code + ".json");
    if (file.open(QIODevice::ReadOnly)) return install(code, file.readAll());
    qDebug().noquote() << "Translations for" << code << "could not be loaded:" << file.errorString();
    store(language, {});
}

void L10n::install(const QString& code, const QByteArray& json) {
    const int language = indexOf(code);
    if (language <= english) return;
    try {
        store(language, parse(json));
    } catch (const std::exception& error) {
        qDebug().noquote() << "Translations for" << code << "could not be loaded:" << error.what();
        store(language, {});
    }
}

void L10n::installLonger(const QString& code) {
    if (const int language = indexOf(code); language > english) {
        Table table;
        table.saysMore = true;
        store(language, std::move(table));
    }
}

QString L10n::lookup(const QString& language, const QString& text) { return find(indexOf(language), text); }

L10n::Scope::Scope(const QString& code)
    : before(documentLanguage) {
    documentLanguage = std::max(indexOf(code), english);
}
L10n::Scope::~Scope() { documentLanguage = before; }
