#include "network/record_problem.h"

#include "data/shop_data.h"
#include "models/fields.h"
#include "network/record_change.h"

namespace {

template <class T> void read(const Records<T>&, const std::string& text) { readRecord<T>(text); }

void build(std::string_view col, const std::string& text) {
    ShopData types;
    ShopData::eachList(types, [&](std::string_view name, const auto& list) {
        if (name == col) read(list, text);
    });
    if (col == "settings") readRecord<AppSettings>(text);
}

bool isMissing(const Json& record, const char* key) { return at(record, key).is_null(); }

} // namespace

std::string recordProblem(std::string_view col, std::string_view id, const Json& record) {
    try {
        build(col, jsonText(record));
    } catch (const UnreadableData&) {
        return "unreadable: wrong type";
    }
    if (col == "settings") return {};
    if (recordId(record) != id) return "id does not match";

    const bool isJob = col == "jobs", isOrder = col == "orders";
    const char* date = isJob || isOrder    ? "createdAt"
                       : col == "sales"    ? "at"
                       : col == "invoices" ? "date"
                                           : nullptr;
    if (date) {
        if (!textAt(record, "number")) return "number missing";
        if (!readMoment(at(record, date))) return "bad date";
    }
    if (isJob) {
        if (!isMissing(record, "invoiceDate") && !readMoment(at(record, "invoiceDate"))) return "bad date";
        if (!isMissing(record, "invoiceNumber") && !textAt(record, "invoiceNumber"))
            return "bad invoice number";
    }
    if (isMissing(record, "creditNotes")) return {};
    if (!at(record, "creditNotes").is_array()) return "bad credit notes";
    for (const Json& note : at(record, "creditNotes"))
        if (!textAt(note, "number") || (!isMissing(note, "date") && !readMoment(at(note, "date"))))
            return "bad credit note";
    return {};
}
