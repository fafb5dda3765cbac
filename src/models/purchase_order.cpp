#include "models/purchase_order.h"

#include "models/fields.h"

double PurchaseOrder::total() const {
    double sum = 0;
    for (const OrderLine& line : lines) sum += line.qty * line.unitCost;
    return sum;
}

int PurchaseOrder::outstanding() const {
    int units = 0;
    for (const OrderLine& line : lines) units += line.outstanding();
    return units;
}

template <class V> void OrderLine::fields(V& v) {
    v("itemId", itemId, writtenWhenSet);
    v("description", description);
    v("sku", sku);
    v("qty", qty, strictType);
    v("received", received, strictType);
    v("unitCost", unitCost);
}
QUELMO_FIELDS(OrderLine)

template <class V> void PurchaseOrder::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("number", number);
    v("supplier", supplier);
    v("supplierEmail", supplierEmail);
    v("status", status);
    v("lines", lines);
    v("notes", notes);
    v("by", by);
    v("createdAt", createdAt);
    v("sentAt", sentAt, writtenWhenSet);
    v("expectedAt", expectedAt, writtenWhenSet);
    v("purchaseIds", purchaseIds);
}
QUELMO_FIELDS(PurchaseOrder)
