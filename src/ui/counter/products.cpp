#include "data/price_list.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/counter/panels.h"
#include "ui/kit/controls.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shared/scan_code.h"
#include "ui/shop/open.h"

#include <QTimer>
#include <algorithm>

namespace {

using namespace std::chrono_literals;

constexpr int rowsShown = 40;
constexpr int edge = 14; // beside the list, for its scroll bar

class Products : public View {
public:
    Products(std::shared_ptr<Till> till, Scroller page)
        : till(std::move(till))
        , page(std::move(page)) {
        follow(*store);
        pause.setSingleShot(true);
        pause.callOnTimeout([this] { refresh(); });
    }

private:
    Element build() override {
        // Beside the sale it has its height from the start, so that nothing moves when the first article is
        // sold.
        const int height = 466;
        const Element list = scroll(padded({0, 0, edge, 0}, articles()))
                                 .lined()
                                 .minHeight(isWide() ? height : 0)
                                 .maxHeight(height);
        return panel(column({padded({0, 0, edge, 0}, top()), padded({0, 0, edge, 0}, searchField()), list})
                         .gap(14))
            .padding({22, 20, 22 - edge, 14})
            .name("counter-products");
    }

    Element top() {
        Elements actions{flush(textButton(
                             tr("Scan"), [this] { start(scan()); }, "qr_code_scanner")),
                         flush(textButton(
                             tr("Custom item"), [this] { start(addOther()); }, "edit"))};
        return wrap({title(tr("Products and services")), row(std::move(actions)).gap(20).height(24)})
            .gap(16, 8)
            .along(Along::between);
    }

    Element searchField() {
        return field("", till->search)
            .icon("search")
            .hint(tr("Search name or SKU"))
            .name("counter-search")
            // The list follows when somebody pauses: a scanner is through by then.
            .onChange([this](const QString&) { pause.start(80ms); })
            .onSubmit([this] { take(); });
    }

    // --- The articles ---

    Element articles() {
        Records<PriceItem> found = matching();
        if (found.empty()) return nothing();
        const int more = int(found.size()) - rowsShown;
        if (more > 0) found.resize(rowsShown);
        Elements rows = each(found, [this](const Ref<PriceItem>& item) { return article(*item); });
        if (more > 0)
            rows.push_back(padded({0, 10, 0, 10},
                                  caption(tr("{count} more: search to narrow down", {{"count", more}}))));
        return column(std::move(rows)).gap(4);
    }

    // Parts before services, each by name.
    Records<PriceItem> matching() const {
        Records<PriceItem> found =
            priceSearch().find(store->items, till->search.text(), PriceSearch::In::barcodeToo);
        std::stable_partition(found.begin(), found.end(),
                              [](const Ref<PriceItem>& item) { return item->kind == ItemKind::part; });
        return found;
    }

    Element article(const PriceItem& item) {
        const bool isPart = item.kind == ItemKind::part;
        Elements words{text(item.name).weight(theme::medium).cut()};
        if (item.stocked())
            words.push_back(
                caption(item.stock > 0 ? tr("{count} in stock", {{"count", item.stock}}) : tr("Out of stock"))
                    .color(item.lowStock() ? theme::error : theme::secondary)
                    .cut());
        return press(row({icon(isPart ? "memory" : "build", 20, isPart ? theme::lavender : theme::gold),
                          column(std::move(words)).grow(), text(fmtMoney(item.price)).weight(theme::medium),
                          icon("add", 20, theme::at(0.6, theme::white))})
                         .gap(14))
            .looks({.radius = 12}, {.fill = 0x08FFFFFF, .radius = 12})
            .padding(0, 3)
            .minHeight(46)
            .reach(10)
            .oneStop()
            .key(item.id)
            .onTap([this, id = item.id] {
                page.hold("counter-products"); // another piece, not what the growing sale would push there
                if (const Ref<PriceItem> now = store->item(id)) till->add(*now);
            });
    }

    Element nothing() {
        if (!store->items.empty()) return caption(tr("No matches."));
        Elements all{caption(tr("Add the accessories you sell to the price list, or sell a custom item."))};
        if (store->can(Permission::prices))
            all.push_back(row({outlinedButton(
                tr("New item"), [] { return newItem(); }, "add")}));
        return column(std::move(all)).gap(14);
    }
    static Task<> newItem() { co_await editPriceItem({}); }

    // --- Adding ---

    // Return, which scanners type after each code.
    void take() {
        if (till->search.isBlank()) return;
        const Ref<PriceItem> item = theOne();
        if (item) {
            till->search.clear();
            till->add(*item);
        }
        till->search.focus(!item); // the next scan replaces a code that nothing has
        // Between two scans the list stands as it was.
        pause.start(item ? 80ms : 0ms);
    }

    // The one with this code, else the only one that matches.
    Ref<PriceItem> theOne() const {
        if (const Ref<PriceItem> item = store->itemByCode(till->search.text())) return item;
        const Records<PriceItem> found = matching();
        return found.size() == 1 ? found[0] : nullptr;
    }

    Task<> scan() {
        const auto code = co_await shown(scanCode({.title = tr("Scan a product")}));
        if (code) till->addByCode(*code);
    }

    Task<> addOther() {
        const auto line = co_await shown(editLine({.withTax = store->settings.pricesIncludeTax}));
        if (line && mayCharge(*line, {})) till->add(*line);
    }

    const std::shared_ptr<Till> till;
    Scroller page;
    QTimer pause; // of typing
};

} // namespace

Element productsPanel(std::shared_ptr<Till> till, const Scroller& page) {
    return view<Products>(std::move(till), page);
}
