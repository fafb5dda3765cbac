/*
 * Finds untranslated words by comparing a text with a language's table and with the texts in the
 * shop's own data. The constructor fills the table and the two word sets, readData() then collects
 * the shop's texts, and in() judges by both. readData() must run again once the shop's data has
 * changed, or new names may count as English.
 */
#include "walk/english.h"

#include "data/store.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

static QStringList wordsOf(QString text) {
    // Letters and apostrophes make a word, so "Orders ({n})" gives just "orders".
    static const QRegularExpression gap("[^\\p{L}'’]+"), placeholder("\\{\\w+\\}");
    QStringList words;
    for (const QString& word : text.remove(placeholder).toLower().split(gap, Qt::SkipEmptyParts))
        if (word.size() > 2) words << word;
    return words;
}

English::English(const QString& language) {
    QFile file(":/assets/l10n/" + language + ".json");
    if (!file.open(QFile::ReadOnly)) return; // English itself
    const QJsonObject texts = QJsonDocument::fromJson(file.readAll()).object();
    for (auto text = texts.begin(); text != texts.end(); ++text) {
        const QString translated = text.value().toString();
        table.insert(text.key(), translated);
        for (const QString& word : wordsOf(translated)) own << word;
    }
    for (const QString& text : table.keys())
        for (const QString& word : wordsOf(text.section(u'\4', 0, 0))) foreign << word;
    // A word that the translations use too proves nothing.
    foreign -= own;
}

static void collect(const QJsonValue& value, QSet<QString>& texts) {
    if (value.isString() && value.toString().size() > 2) texts << value.toString();
    for (const QJsonValue& one : value.toArray()) collect(one, texts);
    const QJsonObject object = value.toObject();
    for (const QJsonValue& one : object) collect(one, texts);
}

void English::readData() {
    QSet<QString> texts;
    collect(QJsonDocument::fromJson(QByteArray::fromStdString(store->toJson())).object(), texts);
    for (const Ref<PriceItem>& item : store->items) table.remove(item->name); // named by the shop
    data = texts.values();
    // in() blanks these in order: were "iPad" taken before "iPad Air", "Air" would be left over.
    std::ranges::sort(data, std::greater(), &QString::size);
}

bool English::isData(const QString& text) const {
    return std::ranges::any_of(data,
                               [&](const QString& one) { return one.contains(text) || text.contains(one); });
}

QString English::in(const QString& text) const {
    if (table.isEmpty()) return {};
    static const QRegularExpression joints(" · |\n|: ");
    for (const QString& part : text.split(joints)) {
        // A part that is itself a key is reported whole, unless it is a single word that
        // translations use too.
        const auto translated = table.find(part);
        if (translated != table.end() && *translated != part && !own.contains(part.toLower())) return part;
    }
    QString rest = text;
    for (const QString& typed : data) rest.replace(typed, " ");
    QStringList found;
    for (const QString& word : wordsOf(rest))
        if (foreign.contains(word)) found << word;
    // One text of the data must hold all the words found; two texts with one word each do not
    // excuse them.
    const auto holdsAll = [&](const QString& typed) { // a line of a paper may be a part of it
        return std::ranges::all_of(
            found, [&](const QString& word) { return typed.contains(word, Qt::CaseInsensitive); });
    };
    return std::ranges::any_of(data, holdsAll) ? QString() : found.join(' ');
}
