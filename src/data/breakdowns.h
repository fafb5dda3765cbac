#pragma once

#include "models/enum_texts.h"
#include "util/time.h"

#include <QList>

class AppStore;
struct AppSettings;
struct SavedReportView;

// The money of a period in groups: what was sold by whom, what was paid how, what was bought where.

enum class BreakdownBy {
    deviceType,
    technician,
    repair,
    customerKind,
    customer,
    paymentMethod,
    expenseCategory,
    supplier
};
constexpr auto textsOf(BreakdownBy) {
    return std::array{EnumText{"deviceType", trLater("Device type")},
                      EnumText{"technician", trLater("Technician")},
                      EnumText{"repair", trLater("Repair")},
                      EnumText{"customerKind", trLater("Customer type")},
                      EnumText{"customer", trLater("Customer")},
                      EnumText{"paymentMethod", trLater("Payment method")},
                      EnumText{"expenseCategory", trLater("Expense category")},
                      EnumText{"supplier", trLater("Supplier")}};
}

enum class Measure { total, count, average };
constexpr auto textsOf(Measure) {
    return std::array{EnumText{"total", trLater("Total")}, EnumText{"count", trLater("Count")},
                      EnumText{"average", trLater("Average")}};
}

struct BreakdownRow {
    QString label;
    double count = 0, total = 0;

    double value(Measure measure) const;
};

// The largest first. Repairs are those sold in the period, before tax, whatever was credited of them; money
// is what came in, less refunds; purchases are before tax, in the shop's currency.
QList<BreakdownRow> breakdown(const AppStore& shop, Time from, Time to, BreakdownBy by,
                              Measure sortBy = Measure::total);

// Takes the place of a view of the same name, and comes last.
void saveView(AppSettings& settings, const SavedReportView& view);
