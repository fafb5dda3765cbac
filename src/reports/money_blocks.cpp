#include "reports/money_blocks.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "models/payment_details.h"
#include "util/money.h"

#include <cmath>

namespace paper {
namespace {

constexpr double cellPadding = 4; // what ends under a table's last column keeps the padding of its cells

BlockPtr codeToScan(const QString& data, const QString& caption) {
    const BlockPtr code = qrCode(data, 86, Correction::medium);
    if (!code) return nullptr;
    return column({code, space(3), text(caption, {.color = muted, .size = 7}, {.align = Align::center})});
}

QStringList waysToPay(const AppSettings& settings) {
    QStringList ways;
    if (!settings.iban.trimmed().isEmpty()) {
        const QString bic = settings.bic.trimmed().toUpper();
        ways.push_back("IBAN " + formatIban(settings.iban) + (bic.isEmpty() ? QString() : "   BIC " + bic));
    }
    if (const QString number = settings.mobilePayNumber.trimmed(); !number.isEmpty()) {
        const QString name = settings.mobilePayName.trimmed();
        ways.push_back((name.isEmpty() ? tr("Mobile payment") : name) + ": " + number);
    }
    if (const QString info = settings.paymentInfo.trimmed(); !info.isEmpty()) ways.push_back(info);
    return ways;
}

std::optional<QString> bankingAppCode(const AppSettings& settings, const QString& reference, double amount) {
    if (settings.currency != "EUR" || !(amount > moneyTolerance)) return {};
    const bool isNamed = !settings.businessName.trimmed().isEmpty();
    return epcQrPayload({.bic = settings.bic,
                         .iban = settings.iban,
                         .name = isNamed ? settings.businessName : QStringLiteral("Payee"),
                         .remittance = reference,
                         .euros = printed(amount)});
}

} // namespace

double printed(double amount) {
    const double units = std::pow(10, std::max(Fmt::settings().currencyDecimals, 0));
    return std::copysign(std::round(std::fabs(amount) * units) / units, amount);
}

double printedSum(const QList<LineItem>& lines) {
    double sum = 0;
    for (const LineItem& line : lines) sum += printed(line.qty * line.unitPrice);
    return sum;
}

double roundingBetween(double parts, double whole) {
    const double difference = printed(printed(whole) - parts);
    return difference == 0 ? 0 : difference;
}

BlockPtr sumRow(const QString& label, const QString& amount, const TextStyle& style) {
    return box(row({flexible(text(label, style)), gap(6), text(amount, style)}, Stand::baseline),
               {.padding = Sides::even(0, 1.5)});
}

BlockPtr roundingRow(double parts, double whole) {
    const double missing = roundingBetween(parts, whole);
    return missing == 0 ? nullptr : sumRow(tr("Rounding"), fmtMoney(missing), {.color = muted, .size = 8});
}

BlockPtr lineTable(const QList<LineItem>& lines, Blocks foot, LineDetail detail) {
    constexpr Align right = Align::right;
    const bool withType = detail == LineDetail::type;
    const auto typeCell = [&](const QString& text, const TextStyle& style) {
        return withType ? tableCell(text, style) : nullptr;
    };
    std::vector<Blocks> rows{{tableCell(tr("Description"), cellTitle), typeCell(tr("Type"), cellTitle),
                              tableCell(tr("Qty"), cellTitle, right),
                              tableCell(tr("Unit price"), cellTitle, right),
                              tableCell(tr("Amount"), cellTitle, right)}};
    for (const LineItem& line : lines) {
        QString description = line.description;
        if (!withType && !line.serial.isEmpty())
            description += "\n" + tr("S/N {serial}", {{"serial", line.serial}});
        rows.push_back({tableCell(description),
                        typeCell(line.isPart ? tr("Part") : tr("Labour"), {.color = muted, .size = 8.5}),
                        tableCell(fmtNum(line.qty), cellText, right),
                        tableCell(fmtMoney(line.unitPrice), cellText, right),
                        tableCell(fmtMoney(line.qty * line.unitPrice), cellText, right)});
    }
    const std::vector<double> shares =
        withType ? std::vector{5.0, 1.6, 1.1, 2.0, 2.0} : std::vector{6.0, 0.0, 1.0, 2.0, 2.0};
    return table({.shares = shares, .headerFill = panel}, std::move(rows), std::move(foot));
}

BlockPtr underAmounts(const Blocks& rows, double width) {
    return row({flexible(space(0)), fixed(width, box(column(rows), {.padding = {0, 0, cellPadding, 0}}))});
}

BlockPtr sums(const Sums& sums, double width, const QString& note) {
    Blocks rows{roundingRow(sums.lines, sums.linesShould), sumRow(sums.netLabel, fmtMoney(sums.net))};
    double parts = printed(sums.net);
    for (const TaxSum& tax : sums.taxes) {
        rows.push_back(sumRow(fmtTax(tax.rate), fmtMoney(tax.tax)));
        parts += printed(tax.tax);
    }
    add(rows, {roundingRow(parts, sums.gross), space(2), line(rule), space(2),
               sumRow(tr("Total"), fmtMoney(sums.gross), {.size = 11, .bold = true})});
    if (!note.isEmpty()) rows.push_back(text(note, {.color = muted, .size = 7}));
    return underAmounts(rows, width);
}

BlockPtr sums(const Totals& totals, const QList<LineItem>& lines, const AppSettings& settings, double width) {
    const bool included = totals.includesTax;
    Sums sums{.netLabel = included ? tr("Net") : tr("Subtotal"),
              .net = totals.net,
              .taxes = {{totals.rate, totals.tax}},
              .gross = totals.gross,
              .lines = printedSum(lines),
              .linesShould = included ? totals.gross : totals.net};
    return paper::sums(sums, width,
                       included ? tr("Prices include {tax}.", {{"tax", settings.taxLabel()}}) : QString());
}

BlockPtr linesWithSums(const Job& job, const AppSettings& settings) {
    return lineTable(job.lineItems, {space(6), sums(job.totals(settings), job.lineItems, settings)});
}

Blocks paymentsReceived(const QList<Payment>& payments, const QList<CreditNote>& credits,
                        const QString& invoiceNumber) {
    Blocks blocks;
    const auto addRow = [&](const QString& label, double amount) {
        blocks.push_back(box(row({flexible(text(label)), gap(6), text(fmtMoney(amount))}),
                             {.padding = {0, 0, cellPadding, 2}}));
    };
    for (const Payment& payment : payments) {
        const AppSettings& settings = Fmt::settings();
        const QString method = payment.method.isEmpty() ? QString() : settings.methodName(payment.method);
        const bool isCredit = method.toLower() == settings.methodName(settings.creditMethod).toLower();
        const QString how = !payment.isBack() ? method
                            : isCredit        ? tr("Kept as credit")
                                              : tr("Refunded by {method}", {{"method", method}});
        QStringList parts{fmtDate(payment.at), how, payment.note};
        parts.removeAll(QString());
        addRow(parts.join("  ·  "), payment.amount);
        if (std::fabs(payment.rounding) > moneyTolerance) addRow("  " + tr("Rounding"), payment.rounding);
    }
    for (const CreditNote& note : credits) {
        const QString date = fmtDate(note.date) + "  ·  ";
        if (note.originalNumber == invoiceNumber)
            addRow(date + tr("Credit note {number}", {{"number", note.number}}), note.totals().gross);
        if (note.refundAmount != 0)
            addRow(date + tr("Refunded by {method}",
                             {{"method", Fmt::settings().methodName(note.refundMethod)}}),
                   -note.refundAmount);
        if (std::fabs(note.refundRounding) > moneyTolerance)
            addRow("  " + tr("Rounding"), -note.refundRounding);
        if (note.movedToCredit != 0) addRow(date + tr("Kept as credit"), -note.movedToCredit);
    }
    if (!blocks.empty())
        blocks.insert(blocks.begin(),
                      heading(payments.isEmpty() ? tr("Credit notes") : tr("Payments received")));
    return blocks;
}

BlockPtr amountBox(const QString& label, double amount, bool settled) {
    const Color color = settled ? green : ink;
    return box(row({flexible(text(label, {.color = color, .size = 11, .bold = true})), gap(12),
                    text(fmtMoney(amount), {.color = color, .size = 14, .bold = true})},
                   Stand::baseline),
               {.padding = Sides::all(12), .fill = settled ? paidGreen : panel, .radius = 6});
}

BlockPtr dueBox(double balance, bool paid, Time due) {
    const QString label =
        paid ? tr("Paid in full. Thank you!") : tr("Amount due by {date}", {{"date", fmtDate(due)}});
    return amountBox(label, std::max(balance, 0.0), paid);
}

Blocks howToPay(const AppSettings& settings, const QString& reference, double amount) {
    const QStringList ways = waysToPay(settings);
    const std::optional<QString> page = paymentLinkFor(settings, reference, amount);
    const std::optional<QString> transfer = bankingAppCode(settings, reference, amount);
    if (ways.isEmpty() && !page && !transfer) return {};

    Blocks lines;
    for (const QString& way : ways) add(lines, {text(way), space(2)});
    if (page) lines.push_back(link(text(tr("Pay online") + ": " + *page, {.color = accent}), *page));
    add(lines, {space(2), text(tr("Please mark your payment \"{reference}\".", {{"reference", reference}}),
                               {.color = muted, .size = 8})});

    Cells cells{flexible(column(lines))};
    const auto addCode = [&](const std::optional<QString>& data, const QString& caption) {
        const BlockPtr code = data ? codeToScan(*data, caption) : nullptr;
        if (code) cells.insert(cells.end(), {gap(14), fixed(86, code)});
    };
    addCode(page, tr("Scan to pay online"));
    addCode(transfer, tr("Scan in your banking app"));
    return {heading(tr("How to pay")), row(cells)};
}

} // namespace paper
