#include "data/edit.h"
#include "data/price_list.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/counter/choose_customer.h"
#include "ui/counter/panels.h"
#include "ui/counter/sale_done.h"
#include "ui/kit/controls.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/stepper.h"
#include "ui/kit/view.h"
#include "ui/shop/money_methods.h"
#include "ui/shop/open.h"
#include "util/money.h"

namespace {

constexpr QRgb faint = theme::at(0.6, theme::white);

class SalePanel : public View {
public:
    SalePanel(std::shared_ptr<Till> till, Scroller page)
        : till(std::move(till))
        , page(std::move(page)) {
        follow(*this->till);
        follow(*store);
    }

private:
    Element build() override {
        if (till->method.isEmpty()) till->method = moneyMethods().value(0);
        return panel(
                   column({top(), lines(), fill(), when(!till->isEmpty(), [this] { return sum(); }), ways()})
                       .gap(14))
            .padding(22, 20);
    }

    Element top() {
        Elements all{title(tr("Sale")).grow()};
        if (!till->isEmpty())
            all.push_back(flush(textButton(tr("Clear"), [this] { clear(); })).height(24).room(10));
        return row(std::move(all)).minHeight(24);
    }

    // --- What is sold ---

    Element lines() {
        if (till->isEmpty()) return caption(tr("Tap a product to add it."));
        return column(each(till->lines(), [this](const Till::Line& line) { return soldLine(line); }));
    }

    Element soldLine(const Till::Line& line) {
        const LineItem& item = line.item;
        const auto words = column({text(item.description).weight(theme::medium).lines(2),
                                   caption(fmtNum(item.qty) + " × " + fmtMoney(item.unitPrice)).cut()});
        const auto step = [this, key = line.key](int by) {
            return Action([this, key, by] { till->step(key, by); });
        };
        const Element what = press(words)
                                 .looks({.radius = 8}, {.fill = 0x08FFFFFF, .radius = 8})
                                 .reach(8)
                                 .grow()
                                 .onTap([this, key = line.key] { start(change(key)); });
        return row({what, stepper({tr("Fewer"), tr("More\4one more"), step(-1), step(1)}),
                    text(fmtMoney(item.qty * item.unitPrice))
                        .weight(theme::semibold)
                        .align(Qt::AlignRight)
                        .minWidth(88)})
            .padding(0, 5)
            .key(line.key);
    }

    Task<> change(QString key) {
        const auto rung = [this, key] {
            const auto at = std::ranges::find(till->lines(), key, &Till::Line::key);
            return at == till->lines().end() ? std::optional<LineItem>() : at->item;
        };
        const auto edited =
            co_await shown(editLine({.line = rung(), .withTax = store->settings.pricesIncludeTax}));
        const auto before = rung();
        if (edited && before && mayCharge(*edited, before)) till->change(key, *edited);
    }

    void clear() {
        const Till::Kept kept = till->keep();
        empty();
        snack(tr("Sale cleared."), tr("Undo"), [kept, on = std::weak_ptr(till)] {
            if (const auto till = on.lock()) till->restore(kept);
        });
    }

    void empty() {
        page.hold("counter-products");
        till->clear();
    }

    // --- What it comes to ---

    Element sum() {
        const Totals totals = till->totals();
        const Params amounts{
            {"tax", fmtTax(totals.rate)}, {"amount", fmtMoney(totals.tax)}, {"net", fmtMoney(totals.net)}};
        const QString tax = totals.includesTax ? tr("Includes {tax}: {amount}", amounts)
                                               : tr("Net {net} + {tax} {amount}", amounts);
        return column({hairline(),
                       row({column({text(tr("Total")).font(16, theme::semibold), caption(tax)}).grow(),
                            text(fmtMoney(totals.gross))
                                .font(32, theme::semibold, -0.8)
                                .lineHeight(1.25)
                                .news(inWords(totals.gross))}),
                       customer(), cash()})
            .gap(14);
    }

    // What somebody hears who rings up an article.
    QString inWords(double sum) const {
        QStringList words{tr("Total"), fmtMoney(sum)};
        if (const Till::Line* line = till->latest())
            words.prepend(fmtNum(line->item.qty) + " × " + line->item.description);
        return words.join(", ");
    }

    Element customer() {
        const Ref<Customer> chosen = till->customer();
        const Element end =
            chosen ? Element(iconButton(
                         "close", tr("Remove customer"), [this] { till->setCustomer({}); }, faint))
                   : Element(flush(textButton(tr("Add"), [this] { start(addCustomer()); })));
        return row({icon("person_outline", 20, theme::secondary),
                    text(chosen ? chosen->name : tr("No customer (optional)"))
                        .color(chosen ? theme::white : theme::secondary)
                        .cut()
                        .grow(),
                    end})
            .height(32)
            .padding({0, 0, chosen ? -10 : 0, 0});
    }

    Task<> addCustomer() {
        const auto id = co_await shown(chooseCustomer());
        if (!id) co_return;
        till->setCustomer(*id);
        till->search.focus(true); // else the next Return would remove them again
    }

    // --- Cash ---

    static QString cashMethod() {
        for (const QString& method : moneyMethods())
            if (store->isCashMethod(method)) return method;
        return {};
    }

    Element cash() {
        if (cashMethod().isEmpty()) return {};
        return column({field(tr("Cash received (optional)"), till->cash)
                           .name("counter-cash")
                           .trailing(padded({0, 0, 8, 0}, text(cashKey.toString(QKeySequence::NativeText))
                                                              .font(12)
                                                              .color(theme::secondary)
                                                              .says(Says::nothing)))
                           .onChange([this](const QString&) { refresh(); })
                           .onSubmit([this] { payCash(); }),
                       padded({14, 8, 0, 0}, change())});
    }

    // Its room is kept, so that nothing moves while somebody types.
    Element change() {
        QString words;
        bool isShort = false;
        if (!till->cash.isBlank()) {
            const double back = parseNum(till->cash.text()) - till->toPay(cashMethod());
            isShort = back < -moneyTolerance;
            words = isShort ? tr("{amount} short", {{"amount", fmtMoney(-back)}})
                            : tr("Change: {amount}", {{"amount", fmtMoney(std::max(0.0, back))}});
        }
        return text(words)
            .font(16, theme::semibold)
            .lineHeight(1.35)
            .color(isShort ? theme::amber : theme::paleMint)
            .says(Says::news)
            .minHeight(theme::scaled(22));
    }

    void payCash() {
        const QString typed = till->cash.trimmed();
        if (!isArticleCode(*store, typed)) return pay(cashMethod());
        till->cash.clear();
        till->addByCode(typed);
    }

    // --- Paying ---

    Element ways() {
        const QStringList methods = moneyMethods();
        Elements buttons;
        for (int i = 0; i < methods.size(); ++i) buttons.push_back(way(methods[i], i));
        return column({caption(till->isEmpty() ? tr("Add something, then tap how they pay.")
                                               : tr("Tap how they pay:")),
                       grid(150, std::move(buttons))})
            .gap(10)
            .name("counter-ways");
    }

    Element way(const QString& method, int place) {
        const bool first = place == 0 && !till->isEmpty(); // the next step
        const QRgb ink = first ? theme::black : theme::white;
        Elements words{text(store->settings.methodLabel(method))
                           .weight(theme::semibold)
                           .color(ink)
                           .cut()
                           .align(Qt::AlignHCenter)};
        if (!till->isEmpty())
            words.push_back(text(fmtMoney(till->toPay(method)))
                                .font(13, theme::medium)
                                .color(theme::at(0.72, ink))
                                .cut()
                                .align(Qt::AlignHCenter));
        const QRgb ground = first ? theme::white : theme::chosen;
        return press(column(std::move(words)).along(Along::center))
            .looks({.fill = ground, .radius = 28}, {.fill = first ? 0xFFE9EAEC : 0xFF30343A, .radius = 28})
            .padding(12, 0)
            .height(std::max(56, theme::scaled(48)))
            .enabled(!till->isEmpty())
            .name("pay-" + QString::number(place))
            .onTap([this, method] { pay(method); });
    }

    // The sale stands and the till is empty before anybody could press again.
    void pay(const QString& method) {
        if (till->isEmpty()) return;
        till->method = method;
        std::optional<double> tendered;
        if (store->isCashMethod(method) && !till->cash.isBlank()) tendered = parseNum(till->cash.text());
        if (tendered && *tendered + moneyTolerance < till->toPay(method)) {
            till->cash.focus(true);
            return snack(tr("The cash received is less than the total."));
        }

        const Ref<Customer> customer = till->customer();
        const Ref<Sale> sale = edit(
            [&](AppStore& shop) {
                return shop.createSale(till->items(), method,
                                       {.customerId = customer ? std::optional(customer->id) : std::nullopt,
                                        .tendered = tendered});
            },
            {.needs = Permission::counter});
        empty();
        start(finish(sale->id));
    }
    Task<> finish(QString saleId) {
        const QString scanned = co_await shown(showSaleDoneDialog(saleId));
        if (!scanned.isEmpty()) till->addByCode(scanned);
        till->search.focus(true); // the next customer's first article replaces what was looked for
    }

    const std::shared_ptr<Till> till;
    Scroller page;
};

} // namespace

Element salePanel(std::shared_ptr<Till> till, const Scroller& page) {
    return view<SalePanel>(std::move(till), page);
}
