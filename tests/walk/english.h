#pragma once

#include <QHash>
#include <QSet>
#include <QString>
#include <QStringList>

// Finds English in what a screen or paper shows in another language.
class English {
public:
    explicit English(const QString& language); // reads its table
    void readData();                           // of the shop: what people typed stays as it is

    // What of a text is English that the table has otherwise, or that never went through it; empty when all
    // is well.
    QString in(const QString& text) const;
    bool isData(const QString& text) const;

private:
    QHash<QString, QString> table;
    QSet<QString> own, foreign; // words of the translations, and those of the English texts alone
    QStringList data;           // the longest first
};
