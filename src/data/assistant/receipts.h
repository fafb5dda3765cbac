#pragma once

#include "data/assistant/requests.h"
#include "models/price_item.h"
#include "models/purchase.h"
#include "models/records.h"

// What the assistant read on a supplier's receipt.
struct ReceiptScan {
    QString supplier, reference; // empty when not read, like the currency
    std::optional<Time> date;
    QString currency;
    std::optional<double> total, taxAmount, taxRate;
    std::optional<bool> amountsIncludeTax;
    std::optional<ExpenseCategory> category;
    QList<LineItem> lines;

    // As read, else as the tax amount gives it.
    std::optional<double> effectiveTaxRate() const;
    // The total, tax included, when the lines don't come to it: it holds in their place. Roundings don't
    // count.
    std::optional<double> totalInPlaceOfLines(bool linesIncludeTax, double percentOfTax) const;
};

// Throws AiException when nothing could be read.
Task<ReceiptScan> readReceipt(AppSettings settings, AiFile receipt);
std::optional<ReceiptScan> parseReceiptJson(const QString& answer);

// The part of the price list that a line of a receipt names; none for an unknown one.
Ref<PriceItem> partNamed(const QString& description, const Records<PriceItem>& priceList);
