#include "models/job.h"
#include "util/money.h"

using namespace std::chrono_literals;

std::optional<Time> Job::dueDate() const {
    if (!invoiceDate) return {};
    return *invoiceDate + dueDays * 24h;
}

bool Job::isLate() const { return promisedAt && isOpen(status) && Time::now() > *promisedAt; }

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

bool Job::keepForBooks() const {
    return invoiceNumber || !payments.isEmpty() || !creditNotes.isEmpty() || !creditedInvoices.isEmpty();
}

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
