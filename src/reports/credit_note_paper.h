#pragma once

#include "models/credit_note.h"
#include "models/customer.h"
#include "reports/issuer.h"

// A credit note with what it credits: a job's invoice, or a counter sale when no job is named.
struct CreditNotePaper {
    CreditNote note;
    std::optional<Customer> customer;
    std::optional<QString> jobNumber;
};
QByteArray buildCreditNote(const CreditNotePaper& paper, const Issuer& issuer);
QString fileNameOf(const CreditNote& note);

struct CreditNoteHeading {
    QString title, line;
};
CreditNoteHeading headingOf(const CreditNotePaper& paper, const QString& countryCode);
