#include "models/job.h"
#include "models/settings.h"
#include "util/money.h"

#include <algorithm>
#include <cmath>

using namespace std::chrono_literals;

std::optional<Time> Job::dueDate() const {
    if (!invoiceDate) return {};
    return *invoiceDate + dueDays * 24h;
}

bool Job::isLate(Time now) const { return promisedAt && isOpen(status) && now > *promisedAt; }

bool Job::isLateAtWork(Time now) const { return status < JobStatus::ready && isLate(now); }

std::optional<Time> Job::collectedAt() const {
    if (status != JobStatus::collected) return {};
    return completedAt.value_or(updatedAt); // older files don't always have it
}

std::optional<Time> Job::soldAt() const {
    // After a credit in full the lines wait for a new invoice.
    const bool credited = !invoiceNumber && !creditedInvoices.isEmpty();
    if (status == JobStatus::cancelled || lineItems.isEmpty() || credited) return {};
    return invoiceDate ? invoiceDate : collectedAt();
}

int Job::daysWaiting(Time now) const {
    return status == JobStatus::ready ? int((now - readyAt.value_or(updatedAt)) / 24h) : 0;
}

QStringList Job::mediaFiles() const {
    QStringList files;
    for (const JobPhoto& photo : photos) files << photo.file;
    if (intakeSignature) files << *intakeSignature;
    if (collectionSignature) files << *collectionSignature;
    return files;
}

bool Job::wasInvoiced() const {
    return invoiceNumber || !creditNotes.isEmpty() || !creditedInvoices.isEmpty();
}
bool Job::keepForBooks() const { return wasInvoiced() || !payments.isEmpty(); }

double Job::restockedQty(int line) const {
    double qty = 0;
    for (const CreditNote& note : creditNotes)
        if (invoiceNumber == note.originalNumber) qty += note.restockedQty(line);
    return qty;
}

double Job::paid() const {
    double sum = 0;
    for (const Payment& payment : payments) sum = sum + payment.amount + payment.rounding;
    return sum;
}

double Job::refunded() const {
    double sum = 0;
    for (const CreditNote& note : creditNotes) sum += note.refundAmount + note.refundRounding;
    return sum;
}

double Job::movedToCredit() const {
    double sum = 0;
    for (const CreditNote& note : creditNotes) sum += note.movedToCredit;
    return sum;
}

double Job::creditedOnCurrentInvoice() const {
    double sum = 0;
    for (const CreditNote& note : creditNotes)
        if (invoiceNumber && note.originalNumber == *invoiceNumber) sum += note.totals().gross;
    return sum;
}

std::optional<Time> Job::quoteValidUntil(const AppSettings& settings) const {
    if (!quoteSentAt || settings.quoteValidDays <= 0) return {};
    return *quoteSentAt + settings.quoteValidDays * 24h;
}

bool Job::quoteExpired(const AppSettings& settings, Time now) const {
    const auto until = quoteValidUntil(settings);
    return until && !approved && now > *until;
}

bool Job::isOverdue(const AppSettings& settings, Time now) const {
    const auto due = dueDate();
    return due && now > *due && owed(settings) > moneyTolerance;
}

Totals Job::totals(const AppSettings& settings) const {
    return Totals::of(pricesIncludeTax.value_or(settings.pricesIncludeTax), lineSum(),
                      taxRate.value_or(settings.taxRate));
}

double Job::netPaid() const {
    double left = paid() - refunded();
    addMoney(left, -movedToCredit());
    return left;
}

double Job::balance(const AppSettings& settings) const { return settings.payable(exactBalance(settings)); }

double Job::owed(const AppSettings& settings) const {
    return status == JobStatus::cancelled ? settings.payable(-netPaid()) : balance(settings);
}

PayState Job::payState(const AppSettings& settings) const {
    if (!invoiceNumber && payments.isEmpty()) return PayState::none;
    const double toPay = status == JobStatus::cancelled ? 0 : due(settings);
    const bool anyDue = toPay > moneyTolerance, anyPaid = netPaid() > moneyTolerance;
    const bool isBilled = invoiceNumber && status != JobStatus::cancelled;
    if (!isBilled && !anyPaid && std::abs(toPay) <= moneyTolerance) return PayState::none; // all went back
    if (owed(settings) <= moneyTolerance && (anyDue || anyPaid)) return PayState::paid;
    if (anyPaid) return PayState::partial;
    return anyDue || std::isnan(toPay) ? PayState::unpaid : PayState::paid;
}
