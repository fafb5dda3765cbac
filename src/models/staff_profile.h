#pragma once

#include "models/enum_texts.h"

#include <QList>
#include <optional>

enum class Permission : quint8 { reports, prices, remove, refunds, counter, invoices, discounts };
constexpr auto textsOf(Permission) {
    return std::array{EnumText{"reports", trLater("See reports, purchases and margins")},
                      EnumText{"prices", trLater("Change prices and settings")},
                      EnumText{"delete", trLater("Delete customers, devices, jobs and payments")},
                      EnumText{"refunds", trLater("Refund sales and close the day")},
                      EnumText{"counter", trLater("Sell at the counter")},
                      EnumText{"invoices", trLater("Issue invoices")},
                      EnumText{"discounts", trLater("Give discounts below the price list")}};
}

enum class TodayView : quint8 { owner, bench, counter };
constexpr auto textsOf(TodayView) {
    return std::array{EnumText{"owner"}, EnumText{"bench"}, EnumText{"counter"}};
}

// A person's PIN, rights and choices, kept in the settings under the person's name.
struct StaffProfile {
    QString pinHash; // empty: no PIN
    QString salt;
    bool owner = false; // may do everything
    QList<Permission> permissions{Permission::counter, Permission::invoices};
    std::optional<TodayView> todayView;
    QString seenVersion; // whose release notes the person has seen

    template <class V> void fields(V& v);
};
