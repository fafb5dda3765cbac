#include "models/customer.h"

#include "models/fields.h"

#include <QStringList>

QString Customer::initials() const {
    const QStringList words = name.simplified().split(' ', Qt::SkipEmptyParts);
    if (words.isEmpty()) return "?";
    const auto first = [](const QString& word) { return word.left(word[0].isHighSurrogate() ? 2 : 1); };
    const QString letters =
        words.size() > 1 ? QString(first(words.first()) + first(words.last())) : first(words.first());
    return letters.toUpper();
}

template <class V> void Customer::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("kind", kind);
    v("name", name);
    v("contactPerson", contactPerson);
    if constexpr (V::reading) v("cvr", registrationNo); // its key in older files
    v("registrationNo", registrationNo);
    v("email", email);
    v("phone", phone);
    v("address", address);
    v("notes", notes);
    v("language", language);
    v("ean", ean, writtenWhenSet);
    v("anonymised", anonymised, writtenWhenSet);
    v("credit", credit, writtenWhenSet);
    v("points", points, writtenWhenSet);
    v("createdAt", createdAt);
}
QUELMO_FIELDS(Customer)
