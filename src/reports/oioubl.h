#pragma once

#include "models/combined_invoice.h"
#include "models/customer.h"
#include "models/job.h"
#include "models/settings.h"

#include <QStringList>

// Electronic invoices and credit notes for Danish public and business customers: OIOUBL 2.02.

QString buildOioublInvoice(const Job& job, const Customer* customer, const AppSettings& settings);
QString buildOioublCreditNote(const CreditNote& note, const Customer* customer, const AppSettings& settings);

// What is missing, translated; empty when the document can be exported.
// `combined` is the combined invoice that the job is billed on, if it is: see combinedInvoiceOf.
QStringList oioublProblems(const Job& job, const Customer* customer, const AppSettings& settings,
                           const CombinedInvoice* combined);
QStringList oioublProblems(const CreditNote& note, const Customer* customer, const AppSettings& settings);

QString oioublFileName(const Job& job);
QString oioublFileName(const CreditNote& note);
