#include "data/assistant/receipts.h"

#include "models/json_value.h"

#include <cmath>

namespace {

QString categoryNames() {
    QStringList names;
    for (const ExpenseCategory category : allOf<ExpenseCategory>())
        names.append(QString::fromUtf8(nameOf(category)));
    return names.join(", ");
}

QString instruction(const AppSettings& settings) {
    const QString country = settings.countryName.isEmpty() ? "an unknown country" : settings.countryName;
    return "Read this receipt or invoice. Reply with one JSON object and nothing else:\n"
           R"({"supplier": "", "reference": "invoice or receipt number", "date": "YYYY-MM-DD", )"
           R"("currency": "ISO 4217 code", "amounts_include_tax": true, "tax_rate": 25, "tax_amount": 0, )"
           R"("total": 0, "category": "one of: )" +
           categoryNames() +
           R"(", "lines": [{"description": "", "qty": 1, "unit_price": 0}]})"
           "\nNumbers use a dot for decimals and no thousands separators. unit_price is the price per unit "
           "as "
           "printed; amounts_include_tax says whether those prices include tax. Use null for anything you "
           "cannot "
           "read and an empty list when the lines are unreadable. Category \"stock\" is parts and products "
           "for "
           "repairs or resale. The shop is in " +
           country + " and uses " + settings.currency + ".";
}

std::optional<double> numberIn(const JsonValue& value) {
    if (value.isNumber()) return value.number();
    if (!value.isText()) return {};
    QString digits;
    for (const QChar c : value.text())
        if ((c >= u'0' && c <= u'9') || c == u',' || c == u'.' || c == u'-') digits += c;
    // The mark that comes last is the decimal one.
    if (digits.lastIndexOf(',') > digits.lastIndexOf('.'))
        digits.remove('.').replace(',', '.');
    else
        digits.remove(',');
    bool valid = false;
    const double number = digits.toDouble(&valid);
    return valid ? std::optional(number) : std::nullopt;
}

QString textIn(const JsonValue& value) { return value.text().trimmed(); }

QString currencyIn(const JsonValue& value) {
    const QString code = textIn(value).toUpper();
    return currencyInfo(code) ? code : QString();
}

QList<LineItem> linesIn(const JsonValue& value) {
    QList<LineItem> lines;
    if (!value.isList()) return lines;
    for (const JsonValue line : value.list()) {
        if (!line.isObject()) continue;
        const QString description = textIn(line["description"]);
        const auto price = numberIn(line["unit_price"]);
        if (description.isEmpty() || !price) continue;
        const double qty = numberIn(line["qty"]).value_or(1);
        lines.append({.description = description, .qty = qty > 0 ? qty : 1, .unitPrice = *price});
    }
    return lines;
}

} // namespace

std::optional<double> ReceiptScan::effectiveTaxRate() const {
    if (taxRate && *taxRate >= 0 && *taxRate < 100) return taxRate;
    if (!total || !taxAmount || *taxAmount <= 0 || *taxAmount >= *total) return {};
    return QString::number(*taxAmount / (*total - *taxAmount) * 100, 'f', 1).toDouble();
}

std::optional<double> ReceiptScan::totalInPlaceOfLines(bool linesIncludeTax, double percentOfTax) const {
    if (!total || *total <= 0) return {};
    const double gross = Totals::of(linesIncludeTax, sumOf(lines), percentOfTax).gross;
    const bool fits = !lines.isEmpty() && std::abs(gross - *total) <= 0.02 * *total + 0.05;
    return fits ? std::nullopt : total;
}

std::optional<ReceiptScan> parseReceiptJson(const QString& answer) {
    const qsizetype from = answer.indexOf('{'), to = answer.lastIndexOf('}');
    if (from < 0 || to < from) return {};
    JsonText read;
    try {
        read.parse(answer.mid(from, to - from + 1).toStdString());
    } catch (const UnreadableData&) {
        return {};
    }
    return ReceiptScan{.supplier = textIn(read["supplier"]),
                       .reference = textIn(read["reference"]),
                       .date = Time::parse(textIn(read["date"])),
                       .currency = currencyIn(read["currency"]),
                       .total = numberIn(read["total"]),
                       .taxAmount = numberIn(read["tax_amount"]),
                       .taxRate = numberIn(read["tax_rate"]),
                       .amountsIncludeTax = read["amounts_include_tax"].boolean(),
                       .category = enumNamed<ExpenseCategory>(textIn(read["category"]).toStdString()),
                       .lines = linesIn(read["lines"])};
}

Task<ReceiptScan> readReceipt(AppSettings settings, AiFile receipt) {
    const QString answer = co_await aiRequest(
        {.maxTokens = 2000,
         .system =
             "You read receipts and supplier invoices for a repair shop's bookkeeping. Reply with JSON only.",
         .messages = {{.text = instruction(settings), .file = std::move(receipt)}},
         .key = settings.aiKey,
         .model = settings.aiModel});
    if (auto scan = parseReceiptJson(answer)) co_return std::move(*scan);
    throw AiException(tr("The AI could not read this receipt. Enter it by hand."));
}

Ref<PriceItem> partNamed(const QString& description, const Records<PriceItem>& priceList) {
    const auto names = [&](const Ref<PriceItem>& item) {
        const QString sku = item->sku.trimmed(), name = item->name.trimmed();
        return item->kind == ItemKind::part &&
               ((sku.size() >= 3 && description.contains(sku, Qt::CaseInsensitive)) ||
                name.compare(description.trimmed(), Qt::CaseInsensitive) == 0);
    };
    const auto found = std::ranges::find_if(priceList, names);
    return found == priceList.end() ? nullptr : *found;
}
