#pragma once

#include "models/enum_texts.h"
#include "models/line_item.h"
#include "models/new_id.h"
#include "models/totals.h"
#include "util/time.h"

#include <QList>

enum class ExpenseCategory : quint8 {
    stock,
    tools,
    premises,
    shipping,
    software,
    marketing,
    office,
    vehicle,
    other
};
constexpr auto textsOf(ExpenseCategory) {
    return std::array{EnumText{"stock", trLater("Parts and stock")},
                      EnumText{"tools", trLater("Tools and equipment")},
                      EnumText{"premises", trLater("Rent and premises")},
                      EnumText{"shipping", trLater("Shipping and postage")},
                      EnumText{"software", trLater("Software and subscriptions")},
                      EnumText{"marketing", trLater("Marketing")},
                      EnumText{"office", trLater("Office and supplies")},
                      EnumText{"vehicle", trLater("Travel and vehicle")},
                      EnumText{"other", trLater("Other costs")}};
}

// A supplier's receipt or any other expense.
struct Purchase {
    QString id = newId();
    Time date = Time::now();
    QString supplier;
    QString reference; // the supplier's number
    ExpenseCategory category = ExpenseCategory::stock;
    QList<LineItem> lines; // in the purchase's currency
    QString currency;      // empty: the shop's
    double rate = 1;       // what one unit of that currency is worth in the shop's
    double taxRate = 0;
    bool amountsIncludeTax = true;
    QString method;
    std::optional<QString> photo; // a media file
    QString notes;
    QString by;
    Time createdAt = Time::now();

    double lineSum() const { return sumOf(lines); }
    Totals totals() const { return Totals::of(amountsIncludeTax, lineSum(), taxRate); }
    Totals local() const; // in the shop's currency
    bool isForeign(const QString& home) const { return !currency.isEmpty() && currency != home; }

    template <class V> void fields(V& v);
};
