#pragma once

#include "util/time.h"

#include <QString>

// An earlier invoice of a job that was credited in full.
struct CreditedInvoice {
    QString number;
    Time date = Time::now();
    QString creditNoteId; // the note that completed the credit

    template <class V> void fields(V& v);
};
