#include "models/line_item.h"

#include "models/fields.h"

template <class V> void LineItem::fields(V& v) {
    v("description", description);
    v("qty", qty);
    v("unitPrice", unitPrice);
    v("isPart", isPart);
    v("itemId", itemId, writtenWhenSet);
    v("unitCost", unitCost);
    v("serial", serial, writtenWhenSet);
}
QUELMO_FIELDS(LineItem)
