#include "ui/stock/item_dialog.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/shared/scan_code.h"
#include "ui/shop/record_dialog.h"

#include <cmath>

namespace {

// Stock is counted in whole pieces.
QString wholeNumber(const QString& typed) {
    if (typed.isEmpty()) return "0";
    const auto number = readNum(typed);
    return number ? QString::number(std::round(*number), 'f', 0) : typed;
}

class ItemDialog : public RecordDialog<PriceItem> {
public:
    ItemDialog(LeaveWith<QString> leave, const PriceItem& opened)
        : RecordDialog(std::move(leave), opened) {}

private:
    Element build() override {
        const bool isPart = form->kind == ItemKind::part;
        Elements fields{kinds(), name(), codeAndDevice(), prices()};
        if (isPart) fields.push_back(stock());
        fields.push_back(barcode());
        fields.push_back(form.input(tr("Notes"), &PriceItem::notes).lines(2));
        return dialogPanel({.title = stored() ? tr("Edit item") : tr("New price list item"),
                            .body = column(std::move(fields)).gap(14),
                            .actions = stored() ? withRemoval(
                                                      tr("Delete"), [this] { start(remove()); }, buttons())
                                                : buttons(),
                            .width = 520});
    }

    Element kinds() {
        return segments(Choices<ItemKind>{{ItemKind::service, tr("Service"), "handyman"},
                                          {ItemKind::part, tr("Part"), "memory"}},
                        form->kind, form.setter(&PriceItem::kind), SegmentStyle::texts);
    }
    Element name() {
        const bool isPart = form->kind == ItemKind::part;
        return form.needed(isPart ? tr("Part name") : tr("Service name"), &PriceItem::name)
            .hint(isPart ? tr("e.g. iPhone 14 Pro battery") : tr("e.g. Screen replacement, labour per hour"))
            .autofocus(!stored());
    }
    Element codeAndDevice() {
        Choices<std::optional<DeviceType>> types{{std::nullopt, tr("Any device")}};
        for (const DeviceType type : allOf<DeviceType>()) types.push_back({type, labelOf(type)});
        return pair(form.input(tr("SKU / part no."), &PriceItem::sku),
                    form.picker(tr("For device type"), &PriceItem::deviceType, types));
    }
    Element prices() {
        const AppSettings& shop = store->settings;
        const Params words{{"tax", shop.taxLabel()}, {"currency", shop.currency}};
        const Element price =
            form.numberOrNone(shop.pricesIncludeTax ? tr("Price incl. {tax} ({currency})", words)
                                                    : tr("Price excl. {tax} ({currency})", words),
                              &PriceItem::price);
        if (form->kind == ItemKind::service) return price;
        return pair(price, form.numberOrNone(tr("Cost excl. {tax} (internal)", words), &PriceItem::cost));
    }
    Element stock() {
        Elements fields{form.turn(tr("Track stock"), tr("Adding it to a job takes it from stock"),
                                  &PriceItem::trackStock)};
        if (form->trackStock)
            fields.push_back(pair(form.input(tr("In stock"), &PriceItem::stock, wholeNumber),
                                  form.input(tr("Warn at or below"), &PriceItem::minStock, wholeNumber)));
        fields.push_back(form.input(tr("Supplier"), &PriceItem::supplier));
        fields.push_back(
            form.input(tr("Location"), &PriceItem::location).hint(tr("Shelf, drawer or bin, e.g. B3")));
        return column(std::move(fields)).gap(14);
    }
    Element barcode() {
        return form.input(tr("Barcode (EAN / UPC)"), &PriceItem::barcode)
            .help(tr("Scan it at the counter to add the product to a sale"))
            .trailing(iconButton("qr_code_scanner", tr("Scan"), [this] { start(scan()); }));
    }
    static Element pair(Element first, Element second) {
        return pairOf(std::move(first), std::move(second), {.from = 500, .below = 14});
    }

    Task<> scan() {
        const auto code = co_await shown(scanCode({.title = tr("Scan barcode")}));
        if (code) form.set(&PriceItem::barcode, *code);
    }

    std::shared_ptr<const PriceItem> stored() const override { return store->item(id); }

    Task<> save() override {
        if (!form.check()) co_return;
        PriceItem item = edited();
        if (item.kind == ItemKind::service) item.cost = 0, item.trackStock = false;
        edit([&](AppStore& shop) { shop.upsertItem(item); }, {.needs = Permission::prices});
        leave(id);
    }

    Task<> remove() {
        const auto item = stored();
        if (!item) co_return leave();
        const bool sure = co_await shown(confirm({.title = tr("Delete {name}?", {{"name", item->name}}),
                                                  .message = tr("Jobs that already use it keep their lines."),
                                                  .confirmLabel = tr("Delete"),
                                                  .destructive = true}));
        if (!sure) co_return;
        edit([this](AppStore& shop) { shop.deleteItem(shop.item(id)); }, {.needs = Permission::prices});
        leave();
    }
};

} // namespace

Task<std::optional<QString>> showPriceItemDialog(QString itemId) {
    const auto existing = store->item(itemId);
    if (!existing && !itemId.isEmpty()) co_return snack(tr("This item was deleted.")), std::nullopt;
    const PriceItem opened = existing ? *existing : PriceItem{.kind = ItemKind::service};
    const auto saved = co_await ask<QString>(
        [opened](const LeaveWith<QString>& leave) { return view<ItemDialog>(leave, opened); });
    co_return saved;
}
