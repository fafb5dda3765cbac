#pragma once

#include "models/enum_texts.h"
#include "models/new_id.h"
#include "util/time.h"

#include <QStringList>
#include <algorithm>
#include <optional>

enum class OrderStatus : quint8 { draft, sent, partly, received, cancelled };
constexpr auto textsOf(OrderStatus) {
    return std::array{EnumText{"draft", trLater("Draft")}, EnumText{"sent", trLater("Sent")},
                      EnumText{"partly", trLater("Partly received")},
                      EnumText{"received", trLater("Received\4goods")},
                      EnumText{"cancelled", trLater("Cancelled\4order")}};
}

struct OrderLine {
    std::optional<QString> itemId;
    QString description;
    QString sku;
    int qty = 1;
    int received = 0;
    double unitCost = 0; // expected

    int outstanding() const { return std::max(0, qty - received); } // units still to come

    template <class V> void fields(V& v);
};

struct PurchaseOrder {
    QString id = newId();
    QString number;
    QString supplier;
    QString supplierEmail;
    OrderStatus status = OrderStatus::draft;
    QList<OrderLine> lines;
    QString notes;
    QString by;
    Time createdAt = Time::now();
    std::optional<Time> sentAt;
    std::optional<Time> expectedAt;
    QStringList purchaseIds; // booked when goods of this order came

    double total() const;
    int outstanding() const;

    template <class V> void fields(V& v);
};
