#include "ui/counter/credit_note.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/documents/sale_papers.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/stepper.h"
#include "ui/kit/switches.h"
#include "ui/kit/view.h"
#include "ui/shop/allowed.h"
#include "util/money.h"

namespace {

// What is credited: a job's invoice or a counter sale, as it stands now.
class Credited {
public:
    explicit Credited(const QString& id)
        : job(store->job(id))
        , sale(store->find<Sale>(id)) {}
    bool isThere() const { return sale || (job && job->invoiceNumber); }

    QString number() const { return sale ? sale->number : *job->invoiceNumber; }
    const QList<LineItem>& lines() const { return sale ? sale->lines : job->lineItems; }
    double left(int line) const { return sale ? sale->creditableQty(line) : store->creditableQty(job, line); }
    double left() const {
        return sale ? sale->totals().gross - sale->credited() : store->creditableAmount(job);
    }
    double owed() const { return sale ? 0 : job->balance(store->settings); }
    double hasReceived() const { return sale ? sale->credited() : 0; }
    Ref<Customer> customer() const {
        return store->customer(sale ? sale->customerId.value_or(QString()) : job->customerId);
    }
    double gross(double sum) const {
        const AppSettings& usual = store->settings;
        const bool withTax =
            sale ? sale->pricesIncludeTax : job->pricesIncludeTax.value_or(usual.pricesIncludeTax);
        return Totals::of(withTax, sum, sale ? sale->taxRate : job->taxRate.value_or(usual.taxRate)).gross;
    }
    QString usualRefund() const {
        if (sale) return sale->method;
        for (auto payment = job->payments.crbegin(); payment != job->payments.crend(); ++payment)
            if (!store->isVoucherMethod(payment->method)) return payment->method;
        return {};
    }
    // Money goes back to a gift card only where one has paid.
    bool canRefundBy(const QString& method) const {
        if (!store->isVoucherMethod(method)) return true;
        return job && store->isGiftCardMethod(method) &&
               std::ranges::any_of(job->payments, [](const Payment& payment) {
                   return store->isGiftCardMethod(payment.method);
               });
    }

    const Ref<Job> job;
    const Ref<Sale> sale;
};

struct Issued {
    QString noteId, message;
    bool givesBack = false;
};

class CreditSheet : public View {
public:
    CreditSheet(LeaveWith<Issued> leave, QString recordId)
        : leave(std::move(leave))
        , id(std::move(recordId)) {
        const Credited credited(id);
        for (int i = 0; i < credited.lines().size(); ++i) {
            const LineItem& line = credited.lines()[i];
            if (credited.left(i) <= 0) continue;
            chosen[i] = credited.left(i);
            if (goesToShelf(line)) restock << i;
        }
        settlement = credited.sale ? Settlement::refund : Settlement::none;
        refundMethod = credited.usualRefund();
        follow(*store);
    }

private:
    enum class Mode { whole, lines, goodwill };

    Element build() override {
        const Credited credited(id);
        if (!credited.isThere()) return leave(), Element();
        dropWhatIsGone(credited);
        const Sums sums = sumsOf(credited);
        Elements body{
            caption(tr("Corrects {number}. The original stays as it is.", {{"number", credited.number()}})),
            modes(credited),
            coverage(sums),
            what(credited, sums),
            why(),
            money(credited, sums)};
        const QString hint = missing(sums);
        if (!error.isEmpty()) body.push_back(problem(error));
        body.push_back(caption(hint).minHeight(theme::scaled(19)));
        return dialogPanel({.title = tr("Credit note"),
                            .body = column(std::move(body)).gap(16),
                            .actions = {text(tr("Credit {amount}", {{"amount", fmtMoney(sums.gross)}}))
                                            .font(24, theme::semibold, -0.5)
                                            .grow(),
                                        textButton(tr("Cancel"), [this] { leave(); }),
                                        filledButton(tr("Issue credit note"), [this] { issue(); })
                                            .name("credit-issue")
                                            .enabled(isValid(sums))},
                            .width = 572});
    }

    // Another computer may have credited some of it meanwhile.
    void dropWhatIsGone(const Credited& credited) {
        for (const int place : chosen.keys()) {
            const double left = place < credited.lines().size() ? credited.left(place) : 0;
            if (left <= 0)
                chosen.remove(place);
            else
                chosen[place] = std::min(chosen[place], left);
        }
    }

    // --- The amounts ---

    struct Sums {
        double left = 0;       // what can still be credited
        double gross = 0;      // what is to be
        double excess = 0;     // of that, more than the customer owes
        bool asAmount = false; // earlier credits were amounts: all lines are there still, but not their money
        bool tooMuch() const { return gross > left + moneyTolerance; }
    };
    Sums sumsOf(const Credited& credited) const {
        Sums sums{.left = credited.left()};
        double lines = 0;
        for (const auto& [place, qty] : chosen.asKeyValueRange())
            lines += qty * credited.lines()[place].unitPrice;
        const double ofLines = credited.gross(lines);
        sums.asAmount = mode == Mode::whole && ofLines > sums.left + moneyTolerance;
        sums.gross = mode == Mode::goodwill ? parseNum(goodwill.text()) : sums.asAmount ? sums.left : ofLines;
        sums.excess = sums.gross - credited.owed();
        return sums;
    }
    bool isValid(const Sums& sums) const {
        return sums.gross > moneyTolerance && !sums.tooMuch() && missing(sums).isEmpty();
    }
    QString missing(const Sums& sums) const {
        if (sums.gross <= moneyTolerance || sums.tooMuch()) return {};
        if (reason.isBlank()) return tr("Choose or write a reason.");
        if (sums.excess > moneyTolerance && settlement == Settlement::none)
            return tr("Choose how the money goes back.");
        return {};
    }

    // --- What is credited ---

    Element modes(const Credited& credited) {
        return segments(
            Choices<Mode>{{Mode::whole, credited.sale ? tr("Whole sale") : tr("Whole invoice")},
                          {Mode::lines, tr("Choose lines")},
                          {Mode::goodwill, tr("Goodwill amount")}},
            mode, [this](Mode wanted) { show(wanted); }, SegmentStyle::texts);
    }
    void show(Mode wanted) {
        mode = wanted;
        const Credited credited(id);
        if (mode == Mode::whole && credited.isThere())
            for (int i = 0; i < credited.lines().size(); ++i)
                if (const double left = credited.left(i); left > 0) chosen[i] = left;
        refresh();
    }

    static Element coverage(const Sums& sums) {
        const Params left{{"amount", fmtMoney(sums.left)}};
        if (sums.tooMuch()) return problem(tr("Up to {amount} is left to credit.", left));
        if (!sums.asAmount) return {};
        return caption(
            tr("Earlier credit notes already cover part of this. Credits the {amount} that is left.", left));
    }

    Element what(const Credited& credited, const Sums& sums) {
        if (mode == Mode::goodwill)
            return field(tr("Amount incl. {tax}", {{"tax", tr(store->settings.taxName)}}), goodwill)
                .name("credit-goodwill")
                .autofocus()
                .onChange([this](const QString&) { refresh(); });
        Elements rows;
        for (int i = 0; i < credited.lines().size(); ++i)
            if (credited.left(i) > 0)
                rows.push_back(line(i, credited.lines()[i], credited.left(i), sums.asAmount));
        return column(std::move(rows)).gap(4);
    }

    static bool goesToShelf(const LineItem& line) { return line.isPart && line.itemId; }

    // An amount puts nothing back.
    Element line(int place, const LineItem& item, double left, bool asAmount) {
        const bool isChosen = chosen.contains(place), choosing = mode == Mode::lines;
        const double qty = chosen.value(place, left);
        const auto turn = [this, place, left](bool on) {
            on ? void(chosen[place] = left) : void(chosen.remove(place));
            refresh();
        };
        const QString amount = fmtNum(qty) + " × " + fmtMoney(item.unitPrice);
        Elements all;
        if (choosing)
            all.push_back(checkBox(item.description, amount, isChosen, turn)
                              .name("credit-line-" + QString::number(place))
                              .grow());
        else
            all.push_back(column({text(item.description).lines(2), caption(amount)}).grow());
        if (isChosen && goesToShelf(item) && !asAmount)
            all.push_back(chip(tr("Back on the shelf"), restock.contains(place), [this, place] {
                if (!restock.remove(place)) restock << place;
                refresh();
            }));
        if (choosing && isChosen && left > 1) {
            const auto step = [&](int by, bool works) {
                return works ? Action([this, place, by] {
                    chosen[place] += by;
                    refresh();
                })
                             : Action();
            };
            all.push_back(
                stepper({tr("Fewer"), tr("More\4one more"), step(-1, qty > 1), step(1, qty + 1 <= left)}));
        }
        return row(std::move(all)).gap(14).minHeight(52).key(QString::number(place));
    }

    // --- Why, and what becomes of the money ---

    Element why() {
        Elements usual;
        for (const QString& one :
             {tr("Wrong price"), tr("Part returned"), tr("Goodwill"), tr("Repair not done")})
            usual.push_back(chip(one, reason.text() == one, [this, one] {
                reason.set(one);
                refresh();
            }));
        return column({title(tr("Reason")), wrap(std::move(usual)),
                       field("", reason)
                           .hint(tr("Or write the reason"))
                           .name("credit-reason")
                           .onChange([this](const QString&) { refresh(); })})
            .gap(10);
    }

    Element money(const Credited& credited, const Sums& sums) {
        const Ref<Customer> customer = credited.customer();
        const auto deducted = [&](double sum) {
            const QString amount = fmtMoney(sum);
            return text(customer ? tr("{amount} comes off what {name} owes.",
                                      {{"amount", amount}, {"name", customer->name}})
                                 : tr("{amount} comes off what the customer owes.", {{"amount", amount}}));
        };
        if (sums.excess <= moneyTolerance)
            return sums.gross > moneyTolerance ? deducted(sums.gross) : Element();
        const auto way = [this](const QString& label, Settlement one) {
            return chip(label, settlement == one, [this, one] {
                settlement = one;
                refresh();
            });
        };
        Elements ways{way(tr("Refund now"), Settlement::refund)};
        if (customer)
            ways.push_back(
                way(tr("Keep as credit for {name}", {{"name", customer->name}}), Settlement::credit));
        const double back = settlement == Settlement::refund
                                ? store->refundOf(sums.excess, refundMethod, credited.hasReceived())
                                : sums.excess;
        Elements all;
        if (const double rest = sums.gross - sums.excess; rest > moneyTolerance)
            all.push_back(deducted(rest));
        all.push_back(title(tr("{amount} to give back", {{"amount", fmtMoney(back)}})));
        all.push_back(wrap(std::move(ways)));
        if (settlement == Settlement::refund) all.push_back(refundMethods(credited));
        return column(std::move(all)).gap(10);
    }
    Element refundMethods(const Credited& credited) {
        const AppSettings& settings = store->settings;
        Elements all;
        for (const QString& method : settings.paymentMethods)
            if (credited.canRefundBy(method))
                all.push_back(chip(settings.methodLabel(method),
                                   settings.methodName(method) == settings.methodName(refundMethod),
                                   [this, method] {
                                       refundMethod = method;
                                       refresh();
                                   }));
        return wrap(std::move(all));
    }

    // --- Issuing ---

    CreditRequest request(const Sums& sums) const {
        CreditRequest wanted{.reason = reason.text(), .settlement = settlement, .refundMethod = refundMethod};
        if (mode == Mode::goodwill || sums.asAmount) {
            wanted.amount = mode == Mode::goodwill ? sums.gross : roundToCents(sums.gross);
            return wanted;
        }
        wanted.lines = chosen;
        for (const int place : restock)
            if (chosen.contains(place)) wanted.restock << place;
        return wanted;
    }

    void issue() {
        const Credited credited(id);
        if (!credited.isThere()) return leave();
        if (!mainReachable()) return;
        try {
            const CreditRequest wanted = request(sumsOf(credited));
            const CreditNote note = edit(
                [&](AppStore& shop) {
                    return credited.sale ? shop.creditSale(credited.sale, wanted)
                                         : shop.creditJob(credited.job, wanted);
                },
                {.needs = Permission::refunds});
            leave(issued(note));
        } catch (const Refusal&) {
            error = tr("This credit note can't be issued. Check the amount and how the money goes back.");
            refresh();
        }
    }
    static Issued issued(const CreditNote& note) {
        const Params what{{"number", note.number},
                          {"amount", fmtMoney(note.refundAmount)},
                          {"method", store->settings.methodLabel(note.refundMethod)}};
        const bool givesBack = note.refundAmount > moneyTolerance;
        return {note.id,
                givesBack ? tr("Credit note {number} issued. Give back {amount} ({method}).", what)
                          : tr("Credit note {number} issued", what),
                givesBack};
    }

    const LeaveWith<Issued> leave;
    const QString id; // of the sale or the job
    Mode mode = Mode::whole;
    QMap<int, double> chosen; // lines by their places, with what is credited of each
    QSet<int> restock;
    FieldText reason, goodwill;
    Settlement settlement;
    QString refundMethod, error;
};

Task<> credit(QString recordId) {
    if (!allowed(Permission::refunds) || !mainReachable() || !Credited(recordId).isThere()) co_return;
    const auto issued = co_await ask<Issued>(
        [recordId](const LeaveWith<Issued>& leave) { return view<CreditSheet>(leave, recordId); });
    if (!issued) co_return;
    const auto print = [recordId, noteId = issued->noteId] { startFlow(printCreditNote(recordId, noteId)); };
    snack(issued->message, tr("Print"), print, issued->givesBack ? 12 : 4);
}

} // namespace

Task<> creditASale(QString saleId) { return credit(std::move(saleId)); }
Task<> creditAJob(QString jobId) { return credit(std::move(jobId)); }
