#pragma once

#include "data/price_list.h"
#include "ui/kit/field.h"
#include "ui/kit/view.h"

// What the shop sells and uses: services and parts, their prices, and what is on the shelf.
class PriceListPage : public View {
public:
    PriceListPage();

private:
    enum class Filter { all, services, parts, low };

    Element build() override;
    Element header();
    Element search();
    Element filters();
    Element items();
    static bool passes(Filter filter, const PriceItem& item);
    Task<> printTags();

    FieldText query;
    Filter filter = Filter::all;
    Records<PriceItem> listed; // as last built
};
