#pragma once

#include "models/board_note.h"
#include "models/board_reading.h"
#include "models/check_result.h"
#include "models/credit_note.h"
#include "models/credited_invoice.h"
#include "models/job_photo.h"
#include "models/job_status.h"
#include "models/line_item.h"
#include "models/note_entry.h"
#include "models/ordered_map.h"
#include "models/payment.h"
#include "models/repair_step.h"
#include "models/totals.h"

#include <QStringList>

struct AppSettings;

enum class UnlockKind : quint8 { notAsked, none, code, pattern };
constexpr auto textsOf(UnlockKind) {
    return std::array{EnumText{"notAsked", trLater("Not recorded")},
                      EnumText{"none", trLater("No lock, or the customer prefers not to say")},
                      EnumText{"code", trLater("Passcode or password")},
                      EnumText{"pattern", trLater("Unlock pattern")}};
}

// One repair, from check-in to collection.
struct Job {
    QString id = newId();
    QString number;       // begins with "T-" until the main computer gives the real one
    QString formerNumber; // searches look here too
    QString customerId;
    QString deviceId;
    QString technician;
    JobStatus status = JobStatus::intake;
    QString problem; // as told at check-in
    QString findings;
    QString repairTitle;
    bool approved = false;      // the customer accepted the quote
    bool stockReturned = false; // the parts of the lines are back in stock
    std::optional<Time> readyAt;

    bool byPost = false;
    QString inboundTracking;
    QString returnAddress;
    QString returnTracking;
    std::optional<Time> shippedAt;

    QString customerRef; // the customer's own order number
    int warrantyDays = 90;
    // Frozen when the job is made; none in older files: the settings' own apply.
    std::optional<double> taxRate;
    std::optional<bool> pricesIncludeTax;

    QString accessories;
    QString condition;
    QList<JobPhoto> photos;
    QList<BoardReading> readings;
    QList<BoardNote> boardNotes;
    std::optional<QString> intakeSignature; // a media file, like the other signature
    std::optional<Time> intakeSignedAt;
    std::optional<QString> collectionSignature;
    std::optional<Time> collectionSignedAt;

    std::optional<Time> quoteSentAt;
    std::optional<QString> invoiceNumber;
    std::optional<Time> invoiceDate;
    int dueDays = 14;
    QList<Payment> payments;

    // The European repair information form.
    std::optional<int> formDays; // the repair is done within
    bool formReplacement = false;
    double formReplacementCost = 0;
    QString formAncillary;
    int formValidityDays = 30; // never below 30
    std::optional<Time> formIssuedAt;
    QString formPriceMethod; // like the highest price, for a job without lines
    std::optional<double> formMaxPrice;
    QString formAdditional;

    UnlockKind unlockKind = UnlockKind::notAsked;
    QString unlockCode;
    QString unlockPattern;   // dots 1 to 9 in the order drawn: 1-5-9
    QStringList intakeTerms; // as signed
    std::optional<QString> warrantyOfJobId;
    std::optional<QString> combinedInvoiceId;
    std::optional<Time> promisedAt;
    std::optional<Time> pickupAt;
    Time createdAt = Time::now();
    Time updatedAt = Time::now();
    std::optional<Time> completedAt; // collected; the warranty runs from here
    std::optional<Time> scannedAt;
    OrderedMap<QString> scanProfile;

    QList<CheckResult> checks;
    QList<RepairStep> steps;
    QList<LineItem> lineItems;
    QList<LineItem> declinedLines; // not charged
    QList<CreditNote> creditNotes;
    QList<CreditedInvoice> creditedInvoices;
    QList<NoteEntry> notes; // oldest first

    std::optional<Time> dueDate() const;
    bool isLate(Time now = Time::now()) const;       // promised for earlier, and not handed over yet
    bool isLateAtWork(Time now = Time::now()) const; // late, and not ready yet
    bool isOverdue(const AppSettings& settings, Time now = Time::now()) const;
    std::optional<Time> collectedAt() const;
    // When its lines count as a sale, for every figure of the shop; none while they don't.
    std::optional<Time> soldAt() const;
    std::optional<Time> quoteValidUntil(const AppSettings& settings) const;
    bool quoteExpired(const AppSettings& settings, Time now = Time::now()) const;
    int daysWaiting(Time now = Time::now()) const; // to be collected
    QStringList mediaFiles() const;
    bool keepForBooks() const;
    bool wasInvoiced() const; // also when all of it was credited since
    bool hasUnlockSecret() const { return !unlockCode.isEmpty() || !unlockPattern.isEmpty(); }
    bool linesFrozen() const { return invoiceNumber || status == JobStatus::cancelled; }

    double lineSum() const { return sumOf(lineItems); }
    Totals totals(const AppSettings& settings) const;
    double paid() const;
    double refunded() const;
    double movedToCredit() const;
    double netPaid() const; // what the shop still has
    double creditedOnCurrentInvoice() const;
    double restockedQty(int line) const;               // by credits of the current invoice
    double balance(const AppSettings& settings) const; // what the customer still owes
    // The same, but nothing for a cancelled job: all that was paid for it is the customer's.
    double owed(const AppSettings& settings) const;
    double exactBalance(const AppSettings& settings) const { return due(settings) - netPaid(); }
    PayState payState(const AppSettings& settings) const;

    template <class V> void fields(V& v);

private:
    double due(const AppSettings& settings) const {
        return totals(settings).gross - creditedOnCurrentInvoice();
    }
};
