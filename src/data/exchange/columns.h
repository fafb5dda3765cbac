#pragma once

#include "models/enum_texts.h"

#include <QStringList>

// What the columns of other programs' lists hold, guessed from their names in eleven languages.

enum class CustomerField { ignore, name, company, contact, regNo, email, phone, address, notes };
constexpr auto textsOf(CustomerField) {
    return std::array{EnumText{"ignore", trLater("Ignore")},
                      EnumText{"name", trLater("Name")},
                      EnumText{"company", trLater("Company")},
                      EnumText{"contact", trLater("Contact person")},
                      EnumText{"regNo", trLater("Registration no.")},
                      EnumText{"email", trLater("Email")},
                      EnumText{"phone", trLater("Phone")},
                      EnumText{"address", trLater("Address")},
                      EnumText{"notes", trLater("Notes")}};
}

enum class StockField { ignore, name, sku, barcode, price, cost, stock, minStock, supplier, location, notes };
constexpr auto textsOf(StockField) {
    return std::array{
        EnumText{"ignore", trLater("Ignore")},      EnumText{"name", trLater("Name")},
        EnumText{"sku", trLater("SKU / part no.")}, EnumText{"barcode", trLater("Barcode")},
        EnumText{"price", trLater("Price")},        EnumText{"cost", trLater("Cost")},
        EnumText{"stock", trLater("In stock")},     EnumText{"minStock", trLater("Warn at or below")},
        EnumText{"supplier", trLater("Supplier")},  EnumText{"location", trLater("Location")},
        EnumText{"notes", trLater("Notes")}};
}

CustomerField guessField(const QString& columnName);
StockField guessStockField(const QString& columnName);
CustomerField guessFromSample(const QString& value); // email, phone or ignore

// Whether the first row holds the columns' names.
bool looksLikeHeader(const QList<QStringList>& rows);
bool looksLikeStockHeader(const QList<QStringList>& rows);

// A field for each column.
QList<CustomerField> initialMapping(const QList<QStringList>& rows, bool hasHeader);
QList<StockField> initialStockMapping(const QList<QStringList>& rows, bool hasHeader);
