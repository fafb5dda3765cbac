#pragma once

#include "models/purchase_order.h"
#include "ui/kit/view.h"

// The orders to suppliers: those still open, then those that are done.
class OrdersView : public View {
public:
    OrdersView();

private:
    Element build() override;
    Element actions();
    Task<> orderLowStock();
};

Element statusPill(OrderStatus status);
