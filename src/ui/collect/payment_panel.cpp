#include "data/job_invoice.h"
#include "models/format.h"
#include "ui/collect/collect_page.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/shop/give_back.h"
#include "ui/shop/money_methods.h"
#include "ui/shop/open.h"
#include "util/money.h"

Element CollectPage::paymentPanel(const Job& job) {
    return panel(column({amountDue(job), vouchers(job), when(paysNow(), [&] { return methods(); }), fill(),
                         when(amounts.due > 0, [&] { return otherWays(); })}),
                 0)
        .padding({isWide() ? 32 : 20, 32, isWide() ? 32 : 20, 20});
}

// As large as there is room for.
static double sizeWithin(int width, const QString& words, double largest, double smallest) {
    double size = largest;
    while (size > smallest && widthOf(words, size, theme::semibold) > width) size -= 2;
    return size;
}

static Element largeAmount(double amount) {
    return byWidth([shown = fmtMoney(amount)](int width) {
        const double size = sizeWithin(width, shown, width < 500 ? 48 : 72, 24);
        return text(shown).font(size, theme::semibold, -0.03 * size).lineHeight(1.11).cut();
    });
}

Element CollectPage::amountDue(const Job& job) {
    const double paid = job.netPaid();
    const QString already =
        tr("{paid} already paid of {total}",
           {{"paid", fmtMoney(paid)}, {"total", fmtMoney(job.totals(store->settings).gross)}});
    return column(
        {text(amounts.due > 0 ? tr("To pay") : tr("Nothing to pay")).font(15).color(theme::secondary),
         space(4), largeAmount(amounts.due),
         when(paid > moneyTolerance,
              [&] {
                  return padded({0, 8, 0, 0}, text(already).color(theme::secondary));
              }),
         when(amountToGiveBack(*store, job) > 0, [&] {
             return padded({0, 8, 0, 0}, overpaid(job));
         })});
}

// What pays before the customer does.
Element CollectPage::vouchers(const Job& job) {
    if (withoutPayment || job.balance(store->settings) <= moneyTolerance) return {};
    Elements chips;
    const Ref<Customer> customer = store->customer(job.customerId);
    if (customer && customer->credit > moneyTolerance)
        chips.push_back(
            chip(tr("Use credit ({amount})", {{"amount", fmtMoney(customer->credit)}}), useCredit, [this] {
                useCredit = !useCredit;
                say({});
            }));
    if (!store->giftCards.empty())
        chips.push_back(chip(
            tr("Pay with a gift card"), [id = id] { return payWithGiftCard(id); }, "card_giftcard"));
    if (chips.empty()) return {};
    return padded({0, 20, 0, 0}, wrap(std::move(chips)));
}

static QString iconOf(const QString& method) {
    const AppSettings& settings = store->settings;
    const auto is = [&](const char* known) {
        return settings.methodName(method) == settings.methodName(known);
    };
    return store->isCashMethod(method) ? "payments"
           : is("Card")                ? "credit_card"
           : is("Bank transfer")       ? "account_balance"
           : is("Mobile payment")      ? "smartphone"
                                       : "account_balance_wallet";
}

Element CollectPage::methods() {
    Elements tiles;
    for (const QString& one : moneyMethods()) {
        const bool chosen = one == method;
        const Look look{.fill = chosen ? theme::indigo : theme::field, .border = theme::line, .radius = 16};
        Look hovered = look;
        if (!chosen) hovered.fill = 0xFF191B1E;
        const auto label = text(store->settings.methodLabel(one))
                               .weight(theme::semibold)
                               .lineHeight(1.2)
                               .lines(2)
                               .align(Qt::AlignHCenter);
        tiles.push_back(
            press(column({icon(iconOf(one), 26, chosen ? theme::white : theme::secondary), space(8), label})
                      .across(Across::center)
                      .along(Along::center))
                .looks(look, hovered)
                .padding(6, 0)
                .height(theme::scaled(88))
                .role(Role::radio, chosen)
                .key(one)
                .onTap([this, one] { choose(one); }));
    }
    // Kept before cash is chosen too, so that what stands below doesn't move away from the mouse.
    const int cashRoom = isWide() ? 24 + theme::scaled(62) : 0;
    const auto clear = [this](const QString&) { say({}); };
    const auto pay = [this] { start(finish()); };
    const Element now = when(partPayment, [&] {
        return field(tr("Paying now ({currency})", {{"currency", store->settings.currency}}), part)
            .onChange(clear)
            .onSubmit(pay);
    });
    return column({space(32), title(tr("How does the customer pay?")), space(14),
                   grid(120, std::move(tiles)).gap(10),
                   column({when(paysInCash(),
                                [&] {
                                    return padded({0, 24, 0, 0}, cashAndChange());
                                })})
                       .minHeight(cashRoom),
                   when(partPayment, [&] {
                       return padded({0, 20, 0, 0}, row({Line(column({now})).upTo(320)}));
                   })});
}

Element CollectPage::cashAndChange() {
    const double received = parseNum(cash.text()), back = received - amounts.paid;
    QString words;
    if (received > 0)
        words = back >= -moneyTolerance ? tr("Change: {amount}", {{"amount", fmtMoney(std::max(0.0, back))}})
                                        : tr("{amount} short", {{"amount", fmtMoney(-back)}});
    const bool rounded = !partPayment && std::abs(amounts.paid - amounts.due) > moneyTolerance;
    const QString rounding =
        rounded ? tr("Rounded to {amount} for cash", {{"amount", fmtMoney(amounts.paid)}}) : QString();
    const auto input = field(tr("Cash received"), cash)
                           .large()
                           .onChange([this](const QString&) { say({}); })
                           .onSubmit([this] { start(finish()); });
    // Their room is kept, so that nothing moves while one types.
    const auto change = byWidth([words](int width) {
        const double size = sizeWithin(width, words, 28, 18);
        return text(words)
            .font(size, theme::semibold, -0.025 * size)
            .lineHeight(1.21)
            .says(Says::news)
            .minHeight(34);
    });
    const auto result = column({change, text(rounding).font(13).color(theme::secondary).minHeight(19)});
    return byWidth([input, result](int width) -> Element {
        if (width < 480) return column({column({input}), column({result})}).gap(12);
        return row({column({input}).grow(), column({result}).grow()}).gap(24);
    });
}

Element CollectPage::otherWays() {
    Elements ways;
    if (!withoutPayment)
        ways.push_back(flush(textButton(partPayment ? tr("Pay the full amount") : tr("Part payment"),
                                        [this] { turnPartPayment(); })));
    ways.push_back(
        flush(textButton(withoutPayment ? tr("Take payment") : tr("Hand over without payment"), [this] {
            withoutPayment = !withoutPayment;
            say({});
        })));
    return column({space(24), hairline(), space(8), wrap(std::move(ways)).gap(28, 4)});
}

void CollectPage::choose(const QString& wanted) {
    if (method == wanted) return;
    method = wanted;
    if (paysInCash()) cash.focus();
    say({});
}

void CollectPage::turnPartPayment() {
    partPayment = !partPayment;
    if (partPayment && part.text().isEmpty())
        part.set(fmtNumber(amounts.due, store->settings.currencyDecimals));
    if (partPayment) part.focus(true);
    say({});
}
