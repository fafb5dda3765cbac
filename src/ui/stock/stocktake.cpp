#include "ui/stock/stocktake.h"
#include "data/edit.h"
#include "data/price_list.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/messages.h"
#include "ui/kit/scroll.h"
#include "ui/shared/scan_code.h"
#include "ui/shop/record_dialog.h"

#include <QApplication>
#include <QTimer>

namespace {

const QString listName = "stocktake";

// What was counted, or what is wrong with it. Neither while the line is empty.
struct Count {
    explicit Count(const FieldText& typed)
        : problem(readValue(typed.trimmed(), pieces)) {}
    std::optional<int> pieces;
    QString problem;
};

class Stocktake : public View {
public:
    explicit Stocktake(LeaveWith<bool> leave)
        : leave(std::move(leave))
        , priceList(store->items) {
        follow(*store);
        this->leave.ask([this] { return mayLeave(); });
        QObject::connect(qApp, &QApplication::focusChanged, &focusWatch, [this] { settle(); });
    }

private:
    Element build() override {
        listed = partsNamed(query.text());
        settle();
        const int changes = changed();
        const QString label = changes ? trn(changes, "Save 1 change", "Save {n} changes") : tr("Save");
        return dialogPanel(
            {.title = tr("Stocktake"),
             .body = column({text(tr("Type what you count; leave a line empty to keep its stock. Scanning a "
                                     "product counts one more each time."))
                                 .color(theme::secondary),
                             searchRow(), lines()})
                         .gap(14),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(label, [this] { save(); }).enabled(changes > 0)},
             .width = 560,
             .listHeight = 574});
    }

    void settle() {
        for (const auto& [id, count] : counts)
            if (!count.hasFocus()) settled[id] = count.text();
    }

    Records<PriceItem> partsNamed(const QString& typed) const {
        auto found = priceSearch().find(priceList, typed, PriceSearch::In::nameAndSku);
        std::erase_if(found, [](const Ref<PriceItem>& item) { return !item->stocked(); });
        return found;
    }

    Element searchRow() {
        return row({filling(field("", query)
                                .icon("search")
                                .hint(tr("Search"))
                                .name("stocktake-search")
                                .autofocus()
                                .onChange([this](auto&) { refresh(); })
                                .onSubmit([this] { countTyped(); })),
                    iconButton("qr_code_scanner", tr("Scan"), [this] { start(scan()); })
                        .size(48, 48)
                        .look({.border = theme::line, .radius = 24})})
            .gap(8);
    }

    Element lines() {
        if (listed.empty() && partsNamed({}).empty())
            return centered(text(tr("No stocked parts yet.")).color(theme::secondary)).grow();
        if (listed.empty()) return column({caption(tr("No matches."))}).grow();
        const auto line = [this](int i) { return this->line(i); };
        return scroll(list(int(listed.size()), line).gap(8).usualHeight(48).name(listName))
            .with(scroller)
            .lined();
    }
    Element line(int i) {
        const PriceItem& part = *listed[size_t(i)];
        const int stock = stockOf(part);
        QStringList about{part.sku, part.location, tr("{count} in stock", {{"count", stock}})};
        about.removeAll({});
        const QString wrong = Count(counts[part.id]).problem;
        return row({column({text(part.name).weight(theme::medium).cut(),
                            wrong.isEmpty() ? caption(about.join(" · ")).cut() : problem(wrong).font(12)})
                        .grow(),
                    field("", counts[part.id])
                        .hint(QString::number(stock))
                        .spoken(part.name)
                        .name("count-" + part.id)
                        .align(Qt::AlignRight)
                        .onChange([this](auto&) { refresh(); })
                        .onSubmit([this, i] { counted(i); })
                        .width(96)})
            .gap(16)
            .padding({0, 0, 12, 0})
            .key(part.id);
    }
    void counted(int line) {
        FieldText& count = counts[listed[size_t(line)]->id];
        const QString typed = count.trimmed();
        if (!isArticleCode(*store, typed)) return moveTo(line + 1);
        count.set(settled[listed[size_t(line)]->id]); // the code was typed over it
        countOneMore(typed);
        query.focus(true);
    }
    void moveTo(int line) {
        if (line >= int(listed.size())) return;
        counts[listed[size_t(line)]->id].focus(true);
        scroller.revealRow(listName, line);
    }

    // As it is now: somebody may sell while others count.
    static int stockOf(const PriceItem& part) {
        const Ref<PriceItem> now = store->item(part.id);
        return now ? now->stock : part.stock;
    }
    int changed() const {
        return int(std::ranges::count_if(counts, [](const auto& one) {
            const Count count(one.second);
            const Ref<PriceItem> part = store->item(one.first);
            return part && (!count.problem.isEmpty() || (count.pieces && part->stock != *count.pieces));
        }));
    }

    Task<> scan() {
        const auto code = co_await shown(scanCode({.title = tr("Scan a product")}));
        if (code) countOneMore(*code);
    }
    // Hand scanners type the code and Return.
    void countTyped() {
        if (query.isBlank()) return;
        if (!store->itemByCode(query.text()) && !listed.empty()) return moveTo(0); // found by its name
        countOneMore(query.trimmed());
        query.focus(true); // the next code replaces one that nothing has
    }
    void countOneMore(const QString& code) {
        const Ref<PriceItem> item = store->itemByCode(code);
        const Records<PriceItem> parts = partsNamed({});
        const auto place =
            std::ranges::find_if(parts, [&](const auto& one) { return item && one->id == item->id; });
        if (place == parts.end())
            return snack(tr("No stocked product has the code \"{code}\"", {{"code", code}}));
        FieldText& text = counts[item->id];
        const Count count(text);
        if (count.problem.isEmpty()) text.set(QString::number(count.pieces.value_or(0) + 1));
        showAll(parts, int(place - parts.begin()));
        if (!count.problem.isEmpty()) text.focus(true);
    }
    void showAll(const Records<PriceItem>& parts, int line) {
        query.clear();
        listed = parts;
        refresh();
        QTimer::singleShot(0, [scroller = scroller, line]() mutable { scroller.revealRow(listName, line); });
    }

    void save() {
        QList<std::pair<Ref<PriceItem>, int>> counted;
        const Records<PriceItem> parts = partsNamed({});
        for (size_t i = 0; i < parts.size(); ++i) {
            const Count count(counts[parts[i]->id]);
            if (!count.problem.isEmpty()) {
                showAll(parts, int(i));
                return counts[parts[i]->id].focus(true);
            }
            if (count.pieces) counted.append({parts[i], *count.pieces});
        }
        edit([&](AppStore& shop) { shop.applyStocktake(counted); }, {.needs = Permission::prices});
        leave(true);
    }

    Task<bool> mayLeave() {
        if (!changed()) co_return true;
        co_return co_await askToDiscard();
    }

    const LeaveWith<bool> leave;
    const Records<PriceItem> priceList; // as it was when the counting began
    Records<PriceItem> listed;
    std::map<QString, FieldText> counts; // as typed, by the part's id
    std::map<QString, QString> settled;  // the same, before somebody began to type there
    FieldText query;
    Scroller scroller;
    QObject focusWatch; // the last member: gone first
};

} // namespace

Task<> showStocktake() {
    co_await ask<bool>([](const LeaveWith<bool>& leave) { return view<Stocktake>(leave); });
}
