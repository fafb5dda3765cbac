#pragma once

#include "data/purchase_list.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/field.h"
#include "ui/kit/view.h"

// What the shop bought, what it ordered, and the used devices that it bought in.
class PurchasesPage : public View {
public:
    PurchasesPage() { follow(*store); }

private:
    enum class Part { purchases, orders, usedDevices };

    Element build() override;
    Element header();
    Element parts();
    Elements actions();
    Element partsAnd(Elements actions);
    Element periods();
    Element figures(const PurchaseList& list);
    Element search();
    Element rows();
    std::optional<TimeRange> range() const;

    Part part = Part::purchases;
    std::optional<ReportPeriod> period = ReportPeriod::thisMonth; // none: every purchase
    FieldText query;
    Records<Purchase> listed;                 // as last built
    EachMinute minute{[this] { refresh(); }}; // it moves on with the month
};
