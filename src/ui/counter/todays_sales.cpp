#include "data/records.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/counter/credit_note.h"
#include "ui/counter/panels.h"
#include "ui/documents/sale_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/kit/panel.h"
#include "ui/kit/view.h"

namespace {

constexpr int daysShown = 60, earlierShown = 150;
constexpr QRgb faint = theme::at(0.6, theme::white);

// A sale that was taken back as a whole, as older versions did it.
Element crossedOut(const Text& words) {
    return stack(
        {Text(words).color(faint), column({box({}).look({.fill = faint}).height(1)}).along(Along::center)});
}

QString whatHappened(const Sale& sale) {
    if (sale.voidedAt) {
        const Params how{{"date", fmtDate(*sale.voidedAt)}, {"reason", sale.voidReason}};
        return sale.voidReason.isEmpty() ? tr("Refunded {date}", how) : tr("Refunded {date}: {reason}", how);
    }
    QStringList parts, sold, notes;
    for (const LineItem& line : sale.lines) sold << line.description;
    for (const CreditNote& note : sale.creditNotes) notes << note.number;
    parts << sold.join(", ");
    if (!sale.method.isEmpty()) parts << store->settings.methodLabel(sale.method);
    if (!notes.isEmpty())
        parts << tr("Refunded {amount} ({numbers})",
                    {{"amount", fmtMoney(sale.credited())}, {"numbers", notes.join(", ")}});
    parts.removeAll(QString());
    return parts.join(" · ");
}

void showSaleMenu(const QString& saleId) {
    const Ref<Sale> sale = store->find<Sale>(saleId);
    if (!sale) return;
    MenuItems items{{tr("Print receipt"), [saleId] { return printSaleReceipt(saleId); }, "print"},
                    {tr("Share receipt"), [saleId] { return shareSaleReceipt(saleId); }, "ios_share"}};
    if (!sale->fullyCredited() && !sale->voidedAt)
        items.push_back({tr("Refund"), [saleId] { return creditASale(saleId); }, "undo"});
    for (const CreditNote& note : sale->creditNotes)
        items.push_back({tr("Print credit note {number}", {{"number", note.number}}),
                         [saleId, noteId = note.id] { return printCreditNote(saleId, noteId); }, "receipt"});
    showMenu(std::move(items));
}

Element saleRow(const Sale& sale, bool withDate) {
    const bool isVoid = sale.voidedAt.has_value();
    const auto bold = [&](const QString& words) -> Element {
        const Text shown = text(words).weight(theme::semibold).cut();
        return isVoid ? crossedOut(shown) : Element(shown);
    };
    const QString when = withDate ? fmtDateTime(sale.at) : fmtTime(sale.at);
    Elements words{row({bold(when + " · " + sale.number)}), caption(whatHappened(sale)).lines(2)};
    if (receiptOnItsWay(sale))
        words.push_back(
            padded({0, 4, 0, 0}, row({pill(tr("Paid · receipt on its way"), theme::warning, theme::amber)})));
    return row({icon(isVoid ? "block" : "shopping_bag", 20, isVoid ? theme::error : theme::mint),
                column(std::move(words)).grow(), bold(fmtMoney(sale.amountPaid())),
                iconButton(
                    "more_vert", tr("More"), [id = sale.id] { showSaleMenu(id); }, faint)
                    .of(sale.number)})
        .gap(14)
        .padding({0, 6, -10, 6})
        .minHeight(56)
        .key(sale.id);
}

class TodaysSales : public View {
public:
    TodaysSales() { follow(*store); }

private:
    Element build() override {
        today = Time::now().startOfDay();
        const Time oldest = today.plusDays(-daysShown);
        Records<Sale> todays, earlier;
        double sum = 0;
        const Records<Sale> shown =
            recordsWhere(store->sales, [&](const Sale& sale) { return sale.at > oldest; });
        for (const Ref<Sale>& sale : newestFirst(shown, &Sale::at)) {
            const bool isTodays = sale->at.sameDay(today);
            (isTodays ? todays : earlier).push_back(sale);
            if (isTodays && !sale->voidedAt) sum += sale->amountPaid();
        }
        if (earlier.size() > earlierShown) earlier.resize(earlierShown);

        Elements all{row({title(tr("Today's sales")).grow(), text(fmtMoney(sum)).font(16, theme::semibold)})};
        for (const Ref<Sale>& sale : todays) all.push_back(saleRow(*sale, false));
        if (todays.empty()) all.push_back(padded({0, 8, 0, 8}, caption(tr("No counter sales today."))));
        if (!earlier.empty()) all.push_back(toggle());
        if (showsEarlier)
            for (const Ref<Sale>& sale : earlier) all.push_back(saleRow(*sale, true));
        return panel(column(std::move(all))).padding(22, 20);
    }

    Element toggle() {
        const QString label = showsEarlier ? tr("Hide earlier sales") : tr("Earlier sales (last 60 days)");
        return press(row({icon(showsEarlier ? "expand_less" : "expand_more"),
                          text(label).weight(theme::semibold).grow()})
                         .gap(14))
            .looks({.radius = 12}, {.fill = 0x08FFFFFF, .radius = 12})
            .reach(10)
            .height(44)
            .role(Role::expander, showsEarlier)
            .onTap([this] {
                showsEarlier = !showsEarlier;
                refresh();
            });
    }

    Time today;
    // A computer that stays on overnight begins the morning with an empty list.
    EachMinute minute{[this] {
        if (!Time::now().sameDay(today)) refresh();
    }};
    bool showsEarlier = false;
};

} // namespace

Element todaysSales() { return view<TodaysSales>(); }
