#pragma once

#include <QString>

// PINs and codes: how they are drawn, kept and compared.

QString newSalt();
// Slow on purpose: run it in the background.
QString hashPin(const QString& salt, const QString& pin);
// Whether the PIN fits the stored hash, which may have the form of older versions.
bool pinFits(const QString& hash, const QString& salt, const QString& pin);
bool isOldPinHash(const QString& hash);

// Takes the same time wherever the texts differ.
bool sameSecret(const QString& a, const QString& b);

// Symbols that nobody mistakes for one another.
QString randomSymbols(int count);
// ABCD-EFGH
QString inGroups(const QString& symbols);
