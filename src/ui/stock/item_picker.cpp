#include "ui/stock/item_picker.h"
#include "data/price_list.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shop/open.h"

namespace {

class ItemPicker : public View {
public:
    ItemPicker(LeaveWith<QString> leave, std::optional<DeviceType> wanted)
        : leave(std::move(leave))
        , wanted(wanted) {
        follow(*store);
    }

private:
    Element build() override {
        const auto input = field(tr("Search"), searched)
                               .icon("search")
                               .autofocus()
                               .onChange([this](const QString&) { refresh(); })
                               .onSubmit([this] { takeOnlyMatch(); });
        const Records<PriceItem> items = matches();
        return box(column({padded({24, 24, 24, 18}, heading(tr("Add from price list"))
                                                        .font(20, theme::semibold, -0.3)
                                                        .lineHeight(1.25)),
                           padded({24, 0, 24, 8}, input), items.empty() ? nothingFound() : rows(items),
                           padded({24, 12, 24, 16},
                                  row({fill(), textButton(tr("Cancel"), [this] { leave(); })}))}))
            .look({.fill = theme::surface, .border = theme::line, .radius = 20})
            .upTo(480 + 48)
            .height(600);
    }

    Element rows(const Records<PriceItem>& items) {
        return scroll(padded({14, 4, 14, 4}, list(int(items.size()),
                                                  [this, items](int i) { return itemRow(*items[size_t(i)]); })
                                                 .gap(0)
                                                 .usualHeight(54)))
            .lined();
    }
    Element itemRow(const PriceItem& item) {
        const bool isPart = item.kind == ItemKind::part, isOut = item.stocked() && item.stock < 1;
        QString about = item.deviceType ? labelOf(*item.deviceType) : tr("Any device");
        if (item.stocked())
            about += " · " + (isOut ? tr("out of stock") : tr("{count} in stock", {{"count", item.stock}}));
        const QRgb color = isPart ? theme::lavender : theme::gold;
        return press(
                   row({icon(isPart ? "memory" : "handyman", 20, color),
                        column(
                            {text(item.name).weight(theme::medium).cut(),
                             caption(about).font(12.5).color(isOut ? theme::error : theme::secondary).cut()})
                            .grow(),
                        text(fmtMoney(item.price)).weight(theme::semibold)}))
            .looks({.radius = 12}, {.fill = 0x0FFFFFFF, .radius = 12})
            .padding(10, 7)
            .oneStop()
            .key(item.id)
            .onTap([this, id = item.id] { leave(id); });
    }

    Element nothingFound() {
        Elements all{text(store->items.empty() ? tr("Your price list is empty.") : tr("No matches."))
                         .color(theme::secondary)};
        if (store->can(Permission::prices))
            all.push_back(outlinedButton(
                tr("New item"), [this] { return makeNew(); }, "add"));
        return column(std::move(all)).gap(16).across(Across::center).along(Along::center).grow();
    }
    Task<> makeNew() {
        if (const auto made = co_await shown(editPriceItem({}))) leave(*made);
    }

    Records<PriceItem> matches() {
        Records<PriceItem> found =
            priceSearch().find(store->items, searched.text(), PriceSearch::In::supplierToo);
        std::ranges::stable_sort(found, {}, [this](const Ref<PriceItem>& item) {
            return item->deviceType == wanted ? 0 : item->deviceType ? 2 : 1;
        });
        return found;
    }
    void takeOnlyMatch() {
        if (const Records<PriceItem> found = matches(); found.size() == 1) leave(found[0]->id);
    }

    const LeaveWith<QString> leave;
    const std::optional<DeviceType> wanted;
    FieldText searched;
};

} // namespace

Task<std::optional<QString>> showItemPicker(std::optional<DeviceType> wanted) {
    const auto content = [wanted](const LeaveWith<QString>& leave) {
        return view<ItemPicker>(leave, wanted);
    };
    co_return co_await ask<QString>(content);
}
