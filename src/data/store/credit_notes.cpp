#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

// Taking back a counter sale or a job's invoice, whole or in part.

namespace {

constexpr double qtyTolerance = 1e-9;
constexpr const char* howToSettle = trLater("Say whether the money is refunded or kept as credit");

template <class Lines, class CreditableQty>
QList<CreditLine> creditLines(const Lines& lines, const CreditRequest& request, CreditableQty creditableQty,
                              double creditable, bool includesTax, double taxRate) {
    const QString reason = request.reason.trimmed();
    if (reason.isEmpty()) throw Refusal(tr("A credit note needs a reason"));
    QList<CreditLine> credited;
    for (const auto& [place, qty] : request.lines.asKeyValueRange()) {
        if (qty <= 0) continue;
        if (place < 0 || place >= lines.size()) throw Refusal(tr("No line {line}", {{"line", place}}));
        if (qty > creditableQty(place) + qtyTolerance)
            throw Refusal(tr("More than is left on line {line}", {{"line", place}}));
        const LineItem& line = lines[place];
        credited.append({.description = line.description,
                         .qty = qty,
                         .unitPrice = line.unitPrice,
                         .isPart = line.isPart,
                         .itemId = line.itemId,
                         .unitCost = line.unitCost,
                         .source = place,
                         .restock = line.itemId && request.restock.contains(place)});
    }
    if (request.amount > 0) {
        // Not rounded before the tax, and without a rest that is no whole cent: all credits together come to
        // what was paid.
        const bool isAll = roundToCents(request.amount) == roundToCents(creditable);
        const double amount = isAll ? creditable : request.amount;
        credited.append({.description = tr("Goodwill: {reason}", {{"reason", reason}}),
                         .qty = 1,
                         .unitPrice = includesTax ? amount : amount / (1 + taxRate / 100)});
    }
    if (credited.isEmpty()) throw Refusal(tr("Nothing to credit"));
    return credited;
}

// Where money can go back to.
struct Receiver {
    Ref<Customer> customer;
    QString usualMethod;
    Ref<GiftCard> card;
    double hasReceived = 0; // from earlier credit notes, to fractions of a cent
};

// Two halves of an odd cent don't both become a whole one.
double wholeCents(double due, double hasReceived) {
    return roundToCents(roundToCents(hasReceived + due) - roundToCents(hasReceived));
}

void refund(CreditNote& note, double due, const QString& method, const Receiver& to, const AppStore& shop) {
    if (shop.isGiftCardMethod(method) && !to.card) throw Refusal(tr("No gift card to refund to"));
    note.settlement = Settlement::refund;
    note.refundMethod = method;
    note.refundAmount = shop.refundOf(due, method, to.hasReceived);
    note.refundRounding = roundToCents(due - note.refundAmount);
}

void settle(CreditNote& note, double due, const CreditRequest& request, const Receiver& to,
            const AppStore& shop) {
    if (due <= moneyTolerance) return;
    if (request.settlement == Settlement::none) throw Refusal(tr(howToSettle));
    const QString method = request.refundMethod.isEmpty() ? to.usualMethod : request.refundMethod;
    if (request.settlement == Settlement::refund && !shop.isCreditMethod(method))
        return refund(note, due, method, to, shop);
    if (!to.customer) throw Refusal(tr("No customer to keep the credit for"));
    note.settlement = Settlement::credit;
    note.movedToCredit = wholeCents(due, to.hasReceived);
}

// The job can be billed anew, without the parts that are back in stock.
void closeInvoice(Job& job, const CreditNote& lastNote) {
    job.creditedInvoices.append({*job.invoiceNumber, job.invoiceDate.value_or(lastNote.date), lastNote.id});
    for (int i = int(job.lineItems.size()) - 1; i >= 0; --i) {
        const double back = job.restockedQty(i);
        if (back <= 0) continue;
        job.lineItems[i].qty -= back;
        if (job.lineItems[i].qty <= qtyTolerance) job.lineItems.removeAt(i);
    }
    job.invoiceNumber.reset();
    job.invoiceDate.reset();
}

} // namespace

double AppStore::refundOf(double due, const QString& method, double hasReceived) const {
    const double step = isCashMethod(method) ? settings.cashRounding : 0;
    return roundToCents(roundCash(wholeCents(due, hasReceived), step));
}

QString AppStore::nextCreditNoteNumber() { return issueNumber(NumberKind::creditNote); }

void AppStore::bookCreditNote(CreditNote& note, const Ref<Customer>& customer, const Ref<GiftCard>& card) {
    const bool toCard = note.refundAmount > 0 && isGiftCardMethod(note.refundMethod);
    if (toCard) refuseExpired(*card);
    note.number = nextCreditNoteNumber();
    note.storno = settings.creditNotesInInvoiceSeries();
    note.by = actor();
    if (note.movedToCredit > 0) addCredit(customer, note.movedToCredit);
    if (toCard) addBalance(card, note.refundAmount);
    for (const CreditLine& line : std::as_const(note.lines))
        if (line.restock) moveStock(line.itemId, line.qty);
}

// --- Counter sales ---

static CreditNote creditOf(const Sale& sale, const CreditRequest& request) {
    if (sale.voidedAt) throw Refusal(tr("The sale was already refunded"));
    const auto creditable = [&](int line) { return sale.creditableQty(line); };
    const double left = sale.totals().gross - sale.credited();
    const CreditNote note{
        .originalNumber = sale.number,
        .originalDate = sale.at,
        .lines = creditLines(sale.lines, request, creditable, left, sale.pricesIncludeTax, sale.taxRate),
        .taxRate = sale.taxRate,
        .pricesIncludeTax = sale.pricesIncludeTax,
        .reason = request.reason.trimmed()};
    if (note.totals().gross > left + moneyTolerance) throw Refusal(tr("More than is left on the sale"));
    if (request.settlement == Settlement::none) throw Refusal(tr(howToSettle));
    return note;
}

CreditNote AppStore::creditSale(Ref<Sale> sale, const CreditRequest& request) {
    const Edit edit(*this);
    sale = storedOrGiven(sale);
    requireMain();
    CreditNote note = creditOf(*sale, request);
    const Ref<Customer> buyer = customer(sale->customerId.value_or(QString()));
    settle(note, note.totals().gross, request,
           {.customer = buyer, .usualMethod = sale->method, .hasReceived = sale->credited()}, *this);

    bookCreditNote(note, buyer, {});
    Sale& own = change(sale);
    own.creditNotes.append(note);
    if (own.fullyCredited()) takeBackUsedDevice(own);
    log(tr("Credit note {number} issued for {job}", {{"number", note.number}, {"job", own.number}}));
    return note;
}

// --- Jobs ---

double AppStore::creditableQty(Ref<Job> job, int line) const {
    job = storedOrGiven(job);
    if (!job->invoiceNumber || line < 0 || line >= job->lineItems.size()) return 0;
    double qty = job->lineItems[line].qty;
    for (const CreditNote& note : std::as_const(job->creditNotes))
        if (note.originalNumber == *job->invoiceNumber) qty -= note.creditedQty(line);
    return qty;
}

double AppStore::creditableAmount(Ref<Job> job) const {
    job = storedOrGiven(job);
    return job->invoiceNumber ? job->totals(settings).gross - job->creditedOnCurrentInvoice() : 0;
}

// The card that last paid for the job.
static Ref<GiftCard> cardOf(const Job& job, const AppStore& shop) {
    for (auto payment = job.payments.crbegin(); payment != job.payments.crend(); ++payment)
        if (shop.isGiftCardMethod(payment->method)) return shop.giftCardByCode(payment->note);
    return {};
}

static CreditNote creditOf(const Ref<Job>& job, const CreditRequest& request, const AppStore& shop) {
    if (!job->invoiceNumber) throw Refusal(tr("The job has no invoice"));
    if (job->status == JobStatus::cancelled) throw Refusal(tr("The job is cancelled"));
    const double taxRate = job->taxRate.value_or(shop.settings.taxRate);
    const bool includesTax = job->pricesIncludeTax.value_or(shop.settings.pricesIncludeTax);
    const auto creditable = [&](int line) { return shop.creditableQty(job, line); };
    const double left = shop.creditableAmount(job);
    const CreditNote note{.originalNumber = *job->invoiceNumber,
                          .originalDate = job->invoiceDate,
                          .lines =
                              creditLines(job->lineItems, request, creditable, left, includesTax, taxRate),
                          .taxRate = taxRate,
                          .pricesIncludeTax = includesTax,
                          .reason = request.reason.trimmed()};
    if (note.totals().gross > left + moneyTolerance) throw Refusal(tr("More than is left on the invoice"));
    return note;
}

CreditNote AppStore::creditJob(Ref<Job> job, const CreditRequest& request) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    requireMain();
    Job& own = change(job);
    CreditNote note = creditOf(job, request, *this);
    const double credited = note.totals().gross;
    const Receiver receiver{.customer = customer(own.customerId),
                            .usualMethod = own.payments.isEmpty() ? QString() : own.payments.last().method,
                            .card = cardOf(own, *this)};
    // What the customer still owes shrinks first; only the rest is paid back.
    settle(note, credited - own.balance(settings), request, receiver, *this);

    bookCreditNote(note, receiver.customer, receiver.card);
    own.creditNotes.append(note);
    if (creditableAmount(job) <= moneyTolerance) {
        closeInvoice(own, note);
        if (own.status != JobStatus::collected) setStatus(job, JobStatus::ready);
    }
    log(tr("Credit note {number} issued for {job}", {{"number", note.number}, {"job", own.number}}));
    systemNote(own, tr("Credit note {number}: {amount} ({reason})",
                       {{"number", note.number}, {"amount", fmtMoney(credited)}, {"reason", note.reason}}));
    touch(own);
    return note;
}
