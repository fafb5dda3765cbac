#include "data/exchange/import_rows.h"

#include "data/exchange/csv.h"
#include "data/exchange/spreadsheets.h"
#include "models/format.h"

#include <algorithm>
#include <cmath>

namespace {

// The program's own lists say more than other programs' do, so they come back as they were.
bool isOwnList(const Table& table, QStringList (*titles)(), qsizetype namedByShop = -1) {
    const auto matches = [&](const QStringList& own) {
        const QStringList first = table.rows.value(0);
        if (first.size() != own.size()) return false;
        for (qsizetype i = 0; i < own.size(); ++i)
            if (first[i] != own[i] && i != namedByShop) return false;
        return true;
    };
    return matches(titles()) || matches(L10n::inLanguage("en", titles));
}

void removeFormulaGuards(Table& table) {
    for (QStringList& row : table.rows)
        for (QString& cell : row)
            if (cell.startsWith('\'') && looksLikeFormula(cell.sliced(1))) cell.remove(0, 1);
}

template <class Kind> bool says(const QString& cell, Kind kind) {
    return cell == labelOf(kind) || cell == englishLabel(kind);
}

// The cells of one row that are mapped to a field.
template <class Field> QStringList cellsOf(const QStringList& row, const QList<Field>& mapping, Field field) {
    QStringList cells;
    for (qsizetype column = 0; column < std::min(row.size(), mapping.size()); ++column)
        if (mapping[column] == field && !row[column].isEmpty()) cells << row[column];
    return cells;
}

// --- Customers ---

QString plain(const QString& text) {
    QString key = text.toLower();
    return key.removeIf([](QChar c) { return c.isSpace() || c == '-' || c == '+' || c == '(' || c == ')'; });
}

struct KnownCustomers {
    QSet<QString> emails, people;

    bool has(const Customer& customer) const {
        return emails.contains(plain(customer.email)) || people.contains(person(customer));
    }
    void add(const Customer& customer) {
        if (const QString email = plain(customer.email); !email.isEmpty()) emails.insert(email);
        people.insert(person(customer));
    }
    static QString person(const Customer& customer) {
        return plain(customer.name) + "|" + plain(customer.phone);
    }
};

Customer customerIn(const QStringList& row, const QList<CustomerField>& mapping) {
    const auto get = [&](CustomerField field) {
        return cellsOf(row, mapping, field).join(field == CustomerField::address ? ", " : " ");
    };
    Customer customer;
    const QString company = get(CustomerField::company), name = get(CustomerField::name);
    customer.name = company.isEmpty() ? name : company;
    customer.contactPerson = company.isEmpty() || name.isEmpty() ? get(CustomerField::contact) : name;
    customer.registrationNo = get(CustomerField::regNo);
    customer.email = get(CustomerField::email);
    customer.phone = get(CustomerField::phone);
    customer.address = get(CustomerField::address);
    customer.notes = get(CustomerField::notes);
    const bool isCompany = !company.isEmpty() || !customer.registrationNo.isEmpty();
    customer.kind = isCompany ? CustomerKind::business : CustomerKind::private_;
    return customer;
}

// --- Stock ---

QString spaced(const QString& text) { return text.toLower().simplified(); }

struct KnownItems {
    QSet<QString> skus, barcodes, names, bareNames; // bare: of items with neither number nor code

    bool has(const PriceItem& item) const {
        const QString name = spaced(item.name);
        return skus.contains(spaced(item.sku)) || barcodes.contains(spaced(item.barcode)) ||
               bareNames.contains(name) || (isBare(item) && names.contains(name));
    }
    void add(const PriceItem& item) {
        const auto note = [](QSet<QString>& known, const QString& key) {
            if (!key.isEmpty()) known.insert(key);
        };
        note(skus, spaced(item.sku));
        note(barcodes, spaced(item.barcode));
        note(names, spaced(item.name));
        if (isBare(item)) note(bareNames, spaced(item.name));
    }
    static bool isBare(const PriceItem& item) {
        return spaced(item.sku).isEmpty() && spaced(item.barcode).isEmpty();
    }
};

int wholeNumber(std::optional<double> amount, int otherwise) {
    return amount ? PriceItem::asStock(*amount) : otherwise;
}

PriceItem itemIn(const Table& table, qsizetype row, const QList<StockField>& mapping) {
    const QStringList& cells = table.rows[row];
    // The last column that holds something.
    const auto columnOf = [&](StockField field) {
        for (qsizetype column = std::min(cells.size(), mapping.size()) - 1; column >= 0; --column)
            if (mapping[column] == field && !cells[column].isEmpty()) return column;
        return qsizetype(-1);
    };
    const auto get = [&](StockField field) { return cells.value(columnOf(field)); };
    const auto amount = [&](StockField field) { return parseAmount(table.amount(row, columnOf(field))); };
    PriceItem item;
    item.name = get(StockField::name);
    item.sku = get(StockField::sku);
    item.barcode = get(StockField::barcode);
    item.price = amount(StockField::price).value_or(0);
    item.cost = amount(StockField::cost).value_or(0);
    item.trackStock = mapping.contains(StockField::stock);
    item.stock = wholeNumber(amount(StockField::stock), 0);
    item.minStock = wholeNumber(amount(StockField::minStock), 1);
    item.supplier = get(StockField::supplier);
    item.location = get(StockField::location);
    item.notes = get(StockField::notes);
    return item;
}

bool sameRow(const QStringList& a, const QStringList& b) {
    return std::ranges::equal(a, b, {}, spaced, spaced);
}

} // namespace

ImportResult buildCustomers(Table table, const QList<CustomerField>& mapping,
                            const Records<Customer>& existing, bool hasHeader) {
    KnownCustomers known;
    for (const Ref<Customer>& customer : existing) known.add(*customer);
    const bool own = hasHeader && isOwnList(table, customerTitles, customerRegistration);
    if (own) removeFormulaGuards(table);

    ImportResult result;
    for (qsizetype row = hasHeader; row < table.rows.size(); ++row) {
        Customer customer = customerIn(table.rows[row], mapping);
        if (own) {
            const bool isCompany = says(table.rows[row].value(1), CustomerKind::business);
            customer.kind = isCompany ? CustomerKind::business : CustomerKind::private_;
        }
        if (customer.name.isEmpty())
            ++result.skipped;
        else if (known.has(customer))
            ++result.duplicates;
        else {
            if (!own) known.add(customer);
            result.customers.push_back(std::make_shared<Customer>(std::move(customer)));
        }
    }
    return result;
}

StockImport stockFromRows(Table table, const QList<StockField>& mapping, const Records<PriceItem>& existing,
                          bool hasHeader) {
    KnownItems known;
    for (const Ref<PriceItem>& item : existing) known.add(*item);
    const bool own = hasHeader && isOwnList(table, priceListTitles);
    if (own) removeFormulaGuards(table);

    StockImport result;
    for (qsizetype row = hasHeader; row < table.rows.size(); ++row) {
        // Lists that were printed page by page repeat their header.
        if (hasHeader && sameRow(table.rows[row], table.rows[0])) continue;
        PriceItem item = itemIn(table, row, mapping);
        if (own) {
            item.kind =
                says(table.rows[row].value(0), ItemKind::service) ? ItemKind::service : ItemKind::part;
            item.trackStock = !table.rows[row].value(priceListStock).isEmpty();
        }
        if (item.name.isEmpty())
            ++result.skipped;
        else if (known.has(item))
            ++result.duplicates;
        else {
            if (!own) known.add(item);
            result.items.push_back(std::make_shared<PriceItem>(std::move(item)));
        }
    }
    return result;
}

std::optional<double> parseAmount(const QString& cell) {
    const auto isDigit = [](QChar c) { return c >= '0' && c <= '9'; };
    const auto belongs = [&](QChar c) {
        return isDigit(c) || c.isSpace() || QStringView(u".,'’").contains(c);
    };
    const auto begin = std::ranges::find_if(cell, isDigit);
    if (begin == cell.end()) return {};
    const auto end = std::find_if_not(begin, cell.end(), belongs);
    const QStringView before(cell.begin(), begin), after = QStringView(end, cell.end()).trimmed();
    QStringView number = QStringView(begin, end).trimmed();
    const bool endsWithMark = number.endsWith('.') || number.endsWith(',');
    while (!isDigit(number.back())) number.chop(1);

    const auto isMinus = [](QChar c) { return c == '-' || c == u'−'; };
    const bool bracketed = before.contains('(') && cell.contains(')');
    const bool minusBefore = std::ranges::any_of(before, isMinus);
    const bool minusAfter =
        !endsWithMark && !after.isEmpty() && isMinus(after.front()); // 100,- is a whole amount
    const double amount = parseNum(number.toString());
    return minusBefore || bracketed || minusAfter ? -amount : amount;
}
