#include "data/job_invoice.h"
#include "data/records.h"
#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

#include <cmath>

// Money that customers pay for repairs.

// --- Ways to pay ---

static bool sameMethod(const AppSettings& settings, const QString& a, const QString& b) {
    return settings.methodName(a).toLower() == settings.methodName(b).toLower();
}

bool AppStore::isCashMethod(const QString& method) const {
    return sameMethod(settings, method, settings.cashMethod);
}

double AppStore::inHand(const QString& method, double amount) const {
    return roundToCents(isCashMethod(method) ? roundCash(amount, settings.cashRounding) : amount);
}

bool AppStore::isCreditMethod(const QString& method) const {
    return sameMethod(settings, method, settings.creditMethod);
}

bool AppStore::isGiftCardMethod(const QString& method) const {
    return sameMethod(settings, method, "Gift card");
}

bool AppStore::isVoucherMethod(const QString& method) const {
    return isCreditMethod(method) || isGiftCardMethod(method);
}

void AppStore::refuseVoucher(const QString& method) const {
    if (isVoucherMethod(method)) throw Refusal(tr("{method} can't pay for this", {{"method", method}}));
}

double AppStore::cashRoundingFor(Ref<Job> job, const QString& method, double amount) const {
    if (settings.cashRounding <= 0 || !isCashMethod(method)) return 0;
    const double balance = storedOrGiven(job)->balance(settings);
    const bool paysAll = std::abs(roundCash(balance, settings.cashRounding) - amount) <= moneyTolerance;
    return paysAll ? roundToCents(balance - amount) : 0;
}

// --- Payments ---

static QString receivedText(const Payment& payment) {
    const Params what{{"amount", fmtMoney(std::abs(payment.amount))}, {"method", payment.method}};
    if (payment.isBack()) return tr("Given back: {amount} ({method})", what);
    return payment.method.isEmpty() ? tr("Payment received: {amount}", what)
                                    : tr("Payment received: {amount} ({method})", what);
}

void AppStore::addPayment(Ref<Job> job, const Payment& payment) {
    const Edit edit(*this);
    Job& own = change(job);
    Payment added = payment;
    if (!isVoucherMethod(added.method)) {
        // What goes back takes no more than the job has brought.
        const double points = added.isBack() ? -std::clamp(pointsGivenFor(own), 0.0, pointsFor(-added.amount))
                                             : pointsFor(added.amount);
        added.points = addPoints(own.customerId, points);
    }
    own.payments.append(added);
    const Params what{{"amount", fmtMoney(std::abs(added.amount))}, {"job", own.number}};
    log(added.isBack() ? tr("{amount} given back on {job}", what)
                       : tr("Payment of {amount} recorded on {job}", what));
    systemNote(own, receivedText(added));
    touch(own);
    if (const Ref<CombinedInvoice> invoice = combinedInvoiceOf(*this, own)) shareOverpaid(*invoice);
}

void AppStore::removePayment(Ref<Job> job, const Payment& payment) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    const auto found = std::ranges::find(std::as_const(job->payments), payment.id, &Payment::id);
    if (found == job->payments.cend()) return;
    const Payment removed = *found;
    if (isVoucherMethod(removed.method)) requireMain(); // two computers would put the money back twice
    if (const Ref<Customer> payer = customer(job->customerId);
        removed.isBack() && isCreditMethod(removed.method) && payer &&
        payer->credit + removed.amount < -moneyTolerance)
        throw ShopError(tr("The customer has used this credit already."));
    Job& own = change(job);
    own.payments.removeAt(found - job->payments.cbegin());

    if (isCreditMethod(removed.method)) {
        if (const Ref<Customer> payer = customer(own.customerId)) addCredit(payer, removed.amount);
    } else if (isGiftCardMethod(removed.method)) {
        const Ref<GiftCard> card = giftCardByCode(removed.note);
        const Ref<Customer> payer = customer(own.customerId);
        if (card && card->expiredAt(Time::now()) && !card->isOverdrawn() && payer)
            addCredit(payer, removed.amount); // nobody could pay with the card any more
        else if (card)
            addBalance(card, removed.amount);
    } else {
        double points = -pointsGivenFor(removed), given = pointsGivenFor(own);
        for (Payment& back : own.payments) { // what went back has taken its points already
            if (given >= 0 || !back.isBack()) continue;
            const double taken = std::min(-given, -pointsGivenFor(back));
            back.points = pointsGivenFor(back) + taken;
            given += taken;
            points += taken;
        }
        addPoints(own.customerId, points);
    }
    const Params what{{"amount", fmtMoney(removed.amount)}, {"job", own.number}};
    log(tr("Payment of {amount} removed from {job}", what));
    systemNote(own, tr("Payment of {amount} removed", what));
    touch(own);
    if (const Ref<CombinedInvoice> invoice = combinedInvoiceOf(*this, own)) shareOverpaid(*invoice);
}

void AppStore::giveBack(Ref<Job> job, const QString& method) {
    const Edit edit(*this);
    requireMain(); // so that two computers never give the same money back
    job = storedOrGiven(job);
    const Payment payment = paymentBack(*this, *job, method);
    if (!payment.isBack()) return;
    if (isCreditMethod(method)) {
        const Ref<Customer> payer = customer(job->customerId);
        if (!payer) throw Refusal(tr("No customer to keep the credit for"));
        addCredit(payer, -payment.amount);
    } else {
        refuseVoucher(method);
    }
    addPayment(job, payment);
}

void AppStore::addCredit(const Ref<Customer>& customer, double amount) {
    Customer& own = change(customer);
    own.credit = roundToCents(own.credit + amount);
}

std::optional<Payment> AppStore::payWithCredit(Ref<Job> job, double amount) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    const Ref<Customer> payer = customer(job->customerId);
    if (!payer) return {};
    const double used = roundToCents(std::min({amount, payer->credit, job->balance(settings)}));
    if (used <= moneyTolerance) return {};
    const Payment payment{.amount = used, .method = settings.creditMethod};
    addCredit(payer, -used);
    addPayment(job, payment);
    return payment;
}

// What was paid too much for one job of an invoice pays for the others. The money stays what it was, of its
// day and by its way to pay: the payment is only divided among the jobs.
void AppStore::shareOverpaid(const CombinedInvoice& invoice) {
    const Records<Job> billed = liveJobsOfInvoice(invoice);
    for (const Ref<Job>& from : billed)
        for (const Ref<Job>& to : billed) movePaid(from, to);
}

void AppStore::movePaid(const Ref<Job>& from, const Ref<Job>& to) {
    const double moved =
        roundToCents(std::min(-stored(from)->balance(settings), stored(to)->balance(settings)));
    if (moved <= moneyTolerance) return;
    Job &giver = change(from), &taker = change(to);
    double left = moved;
    for (qsizetype i = giver.payments.size() - 1; i >= 0 && left > moneyTolerance; --i) {
        Payment& payment = giver.payments[i];
        if (payment.amount <= moneyTolerance) continue;
        Payment part = payment;
        if (part.note.isEmpty()) part.note = tr("Invoice {number}", {{"number", *giver.invoiceNumber}});
        if (payment.amount > left + moneyTolerance) {
            // Two computers that divide it before they hear of each other make one part of it.
            const QString id = idFrom({payment.id, taker.id});
            part.id = std::ranges::any_of(taker.payments, [&](const Payment& one) { return one.id == id; })
                          ? newId()
                          : id;
            part.amount = left;
            if (payment.points) {
                part.points = *payment.points * left / payment.amount;
                *payment.points -= *part.points;
            }
            part.rounding = 0;
            payment.amount = roundToCents(payment.amount - left);
        } else {
            giver.payments.removeAt(i);
        }
        left -= part.amount;
        taker.payments.append(part);
    }
    const Params what{{"amount", fmtMoney(moved)}, {"from", giver.number}, {"to", taker.number}};
    for (Job* job : {&giver, &taker}) {
        systemNote(*job, tr("Payment of {amount} moved from {from} to {to}", what));
        touch(*job);
    }
}

void AppStore::payCombined(Ref<CombinedInvoice> invoice, Time at, const QString& method, const QString& note,
                           double amount) {
    const Edit edit(*this);
    invoice = storedOrGiven(invoice);
    amount = roundToCents(amount);
    if (amount <= 0) return;
    shareOverpaid(*invoice); // it may have come from several computers
    Records<Job> billed = liveJobsOfInvoice(*invoice);
    if (billed.empty()) return;
    const Params what{{"amount", fmtMoney(amount)}, {"number", invoice->number}};
    const QString remark = note.trimmed().isEmpty() ? tr("Invoice {number}", what) : note.trimmed();

    // Who pays the whole invoice settles every job on it, though none comes to whole cents. Of half a cent
    // either side may be paid, and cash to the smallest coin.
    const double due = invoiceBalance(*invoice);
    const bool all =
        std::abs(due - amount) < 0.0051 || std::abs(inHand(method, due) - amount) <= moneyTolerance;
    // The last job takes the rest, even when that is more than it costs. When all is paid it is the one that
    // owes most, since a small one may owe less than the rounding.
    if (all) std::ranges::stable_sort(billed, {}, [&](const auto& job) { return job->balance(settings); });
    const Ref<Job> last = billed.back();
    double left = amount;
    for (const Ref<Job>& job : billed) {
        const double open = job->balance(settings);
        const double share = roundToCents(job == last ? left : std::min(open, left));
        if (share <= moneyTolerance) continue;
        left -= share;
        Job& own = change(job);
        own.payments.append({.at = at,
                             .amount = share,
                             .method = method,
                             .note = remark,
                             .rounding = all ? open - share : 0,
                             .points = 0});
        systemNote(own, receivedText(own.payments.last()));
        touch(own);
    }
    log(tr("Payment of {amount} recorded on invoice {number}", what));
}

// --- What is owed ---

Records<Job> AppStore::unpaidJobs() const {
    Records<Job> unpaid = recordsWhere(jobs, [&](const Job& job) {
        return job.invoiceNumber && job.status != JobStatus::cancelled &&
               job.balance(settings) > moneyTolerance;
    });
    std::ranges::stable_sort(unpaid, {},
                             [](const Ref<Job>& job) { return job->invoiceDate.value_or(job->createdAt); });
    return unpaid;
}

double AppStore::outstanding() const {
    double sum = 0;
    for (const Ref<Job>& job : unpaidJobs()) sum += job->balance(settings);
    return sum;
}

double AppStore::owedToCustomers() const {
    double sum = 0;
    const bool pointsCount = settings.loyaltyEvery > 0 && settings.pointValue > 0;
    for (const Ref<Customer>& customer : customers) {
        sum += customer->credit;
        if (pointsCount) sum += std::floor(customer->points) * settings.pointValue;
    }
    const Time now = Time::now();
    for (const Ref<GiftCard>& card : giftCards)
        if (!card->expiredAt(now)) sum += std::max(0.0, card->balance);
    return sum;
}
