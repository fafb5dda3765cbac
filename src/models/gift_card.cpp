#include "models/gift_card.h"

#include "models/fields.h"

template <class V> void GiftCard::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("code", code);
    v("amount", amount);
    v("balance", balance);
    v("issuedAt", issuedAt);
    if constexpr (V::reading) expires = issuedAt + validity;
    v("expires", expires);
    v("method", method);
    v("seller", seller, writtenWhenSet);
}
QUELMO_FIELDS(GiftCard)
