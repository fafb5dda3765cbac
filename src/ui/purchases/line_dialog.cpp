#include "ui/purchases/line_dialog.h"
#include "data/price_list.h"
#include "ui/kit/dialog.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/suggesting.h"
#include "ui/shop/record_dialog.h"

namespace {

class LineDialog : public View {
public:
    LineDialog(LeaveWith<LineItem> leave, std::optional<LineItem> line, bool withTax)
        : leave(std::move(leave))
        , isNew(!line)
        , withTax(withTax)
        , form(line.value_or(LineItem{.qty = 1}), [this] { refresh(); }) {
        form.submit = [this] { save(); };
        if (const auto item = store->item(form->itemId)) partName.set(item->name);
    }

private:
    Element build() override {
        const Params tax{{"tax", store->settings.taxLabel()}};
        const QString price =
            withTax ? tr("Price per unit incl. {tax}", tax) : tr("Price per unit excl. {tax}", tax);
        return dialogPanel(
            {.title = isNew ? tr("Add line") : tr("Edit line"),
             .body = column({form.input(tr("Description"), &LineItem::description)
                                 .autofocus(isNew)
                                 .error(missing ? tr("Required") : QString()),
                             row({column({form.input(tr("Quantity"), &LineItem::qty)}).grow(1),
                                  column({form.numberOrNone(price, &LineItem::unitPrice)}).grow(2)})
                                 .across(Across::start),
                             part()})
                         .gap(14),
             .actions = cancelAndSave([this] { leave(); }, [this] { save(); }),
             .width = 440});
    }

    Element part() {
        const auto input =
            field(tr("Into stock (price-list part)"), partName)
                .hint(tr("Not a stock item"))
                .help(partUnknown ? QString() : tr("Leave it empty for what isn't a stock item"))
                .error(partUnknown ? tr("No part has this name") : QString())
                .onChange([this](const QString&) { choosePart({}); })
                .onSubmit([this] { save(); });
        return suggestingField(input, [this](const QString& typed) { return partsNamed(typed); });
    }
    std::vector<Suggestion> partsNamed(const QString& typed) {
        std::vector<Suggestion> all;
        if (typed.trimmed().isEmpty()) return all;
        for (const Ref<PriceItem>& item :
             priceSearch().find(store->items, typed, PriceSearch::In::nameAndSku)) {
            if (item->kind != ItemKind::part) continue;
            all.push_back({"memory", item->name, item->sku, [this, item] {
                               partName.set(item->name);
                               choosePart(item->id);
                           }});
            if (all.size() == 20) break;
        }
        return all;
    }
    void choosePart(std::optional<QString> id) {
        partUnknown = false;
        form.set(&LineItem::itemId, id);
    }

    void save() {
        if (!form.check()) return;
        const Ref<PriceItem> part = store->item(form->itemId);
        LineItem line = *form;
        if (line.description.isEmpty() && part) line.description = part->name;
        missing = line.description.isEmpty();
        partUnknown = !part && !partName.isBlank();
        refresh();
        if (missing) return form.focus(&LineItem::description);
        if (partUnknown) return partName.focus();
        if (line.qty == 0) line.qty = 1; // below nothing: sent back to the supplier
        line.isPart = line.itemId.has_value();
        line.unitCost = 0, line.serial.clear();
        leave(line);
    }

    const LeaveWith<LineItem> leave;
    const bool isNew, withTax;
    Form<LineItem> form;
    FieldText partName;
    bool missing = false, partUnknown = false;
};

} // namespace

Task<std::optional<LineItem>> editPurchaseLine(std::optional<LineItem> line, bool withTax) {
    const auto dialog = [line, withTax](const LeaveWith<LineItem>& leave) {
        return view<LineDialog>(leave, line, withTax);
    };
    co_return co_await ask<LineItem>(dialog);
}
