#pragma once

#include <QString>
#include <optional>

// A line of a job, a counter sale or a purchase.
struct LineItem {
    QString description;
    QString serial; // of a part
    double qty = 0;
    double unitPrice = 0; // with or without tax, as the record that holds the line says
    bool isPart = true;   // else labour or a service
    std::optional<QString> itemId;
    double unitCost = 0;

    template <class V> void fields(V& v);
};

// What the lines of any record come to.
template <class Lines> double sumOf(const Lines& lines) {
    double sum = 0;
    for (const auto& line : lines) sum += line.qty * line.unitPrice;
    return sum;
}
