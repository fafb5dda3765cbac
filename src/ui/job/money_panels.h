#pragma once

#include "models/job.h"
#include "ui/kit/element.h"

// What the money tab is made of, in the order of the work. Each shows the job as it is now.
Element balancePanel(const Job& job);
Element quotePanel(const Job& job);
Element invoicePanel(const Job& job);
Element paymentsPanel(const Job& job);
Element creditNotesPanel(const Job& job); // none while there is nothing to credit
Element handOverPanel(const Job& job);
Element moreDocumentsPanel(const Job& job); // none where nobody asks for them

// The frame that they share: a heading, a mark beside it, and what can be done at its end.
struct MoneyPanel {
    QString title;
    Element mark = {};
    Elements end = {};
    Element about = {}; // close below the title
    Elements body = {};
};
Element moneyPanel(MoneyPanel parts);
Element greyPill(const QString& label);
