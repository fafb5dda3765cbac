#pragma once

#include <QStringList>

// An id for a new record, unique in the shop and among its computers: ten digits of time, then chance.
QString newId();

// The same id wherever it is made from the same words.
QString idFrom(const QStringList& words);
