#pragma once

#include "models/job.h"
#include "models/settings.h"
#include "reports/document_blocks.h"

// Lines, sums and payments look the same on every document, and add up as they are printed.
namespace paper {

// With its serial number, or with whether it is a part or labour.
enum class LineDetail { serial, type };
// The foot stays with the last line.
BlockPtr lineTable(const QList<LineItem>& lines, Blocks foot = {}, LineDetail detail = LineDetail::serial);

struct TaxSum {
    double rate = 0, tax = 0;
};
struct Sums {
    QString netLabel;
    double net = 0;
    QList<TaxSum> taxes;
    double gross = 0;
    // The printed amounts of the lines together, and what they should come to; a difference is shown.
    double lines = 0, linesShould = 0;
};
// Rows at the right, ending under the amounts of a table above.
BlockPtr underAmounts(const Blocks& rows, double width = 230);
// At the right, ending under the amounts of the lines.
BlockPtr sums(const Sums& sums, double width = 230, const QString& note = {});
// The sums of a job's lines, or of any others that it may be billed for.
BlockPtr sums(const Totals& totals, const QList<LineItem>& lines, const AppSettings& settings,
              double width = 230);
// The line table of a job and its sums.
BlockPtr linesWithSums(const Job& job, const AppSettings& settings);
// What is missing for printed amounts to add up to the whole; none when they do.
BlockPtr roundingRow(double parts, double whole);
BlockPtr sumRow(const QString& label, const QString& amount, const TextStyle& style = {});

// What was paid, credited and given back, so that the amount due follows from the total. With its heading;
// empty when there is nothing of it.
Blocks paymentsReceived(const QList<Payment>& payments, const QList<CreditNote>& credits,
                        const QString& invoiceNumber);
// What a document comes down to, in large letters.
BlockPtr amountBox(const QString& label, double amount, bool settled = false);
BlockPtr dueBox(double balance, bool paid, Time due);
// The ways to pay an amount, with codes to scan; empty when the shop has named none.
Blocks howToPay(const AppSettings& settings, const QString& reference, double amount);

// An amount as it is printed, to the smallest unit of the currency.
double printed(double amount);
double printedSum(const QList<LineItem>& lines);
// What is missing for the printed amounts to add up; 0 when nothing is.
double roundingBetween(double parts, double whole);

} // namespace paper
