#pragma once

#include <QHash>
#include <QStringList>

// What a customer typed, by the names of the fields.
using CheckInForm = QHash<QString, QString>;

// The pages that customers see, in the language of the screens.
QByteArray boardPage(const QString& shop);
QByteArray counterScreenPage(const QString& shop);
QByteArray checkInPage(const QString& shop, const QStringList& terms, const CheckInForm& typed = {},
                       const QString& error = {});
QByteArray thanksPage(const QString& shop);
