#include "data/store.h"

// Numbers are never reused, even after a delete: printed documents carry them.

namespace {
struct NumberSeries {
    int AppSettings::*counter;
    QString prefix;
    int digits = 4;
};

NumberSeries seriesOf(NumberKind kind, const AppSettings& settings) {
    switch (kind) {
    case NumberKind::job: return {&AppSettings::nextJobNumber, settings.jobPrefix};
    case NumberKind::receipt: return {&AppSettings::nextReceiptNumber, settings.receiptPrefix, 5};
    case NumberKind::order: return {&AppSettings::nextOrderNumber, "PO"};
    case NumberKind::creditNote:
        if (!settings.creditNotesInInvoiceSeries())
            return {&AppSettings::nextCreditNoteNumber, settings.creditNotePrefix};
        break;
    case NumberKind::invoice: break;
    }
    return {&AppSettings::nextInvoiceNumber, settings.invoicePrefix};
}
} // namespace

QString AppStore::issueNumber(NumberKind kind, Time at) {
    const Edit edit(*this);
    if (memberClient) return memberClient->nextTempNumber();
    return formatNumber(kind, takeCounter(kind), at);
}

int AppStore::takeCounter(NumberKind kind) {
    const Edit edit(*this);
    return (settings.*seriesOf(kind, settings).counter)++;
}

QString AppStore::formatNumber(NumberKind kind, int number, Time at) const {
    const NumberSeries series = seriesOf(kind, settings);
    const QString prefix = series.prefix.trimmed();
    const QString text = QStringLiteral("%1-%2").arg(at.year()).arg(number, series.digits, 10, QChar('0'));
    // T-2026-1000 could be a provisional number.
    return prefix.isEmpty() || prefix == "T" ? prefix + text : prefix + '-' + text;
}

bool AppStore::isTempNumber(const QString& number) {
    if (!number.startsWith("T-")) return false;
    const QStringList parts = number.split('-');
    if (parts.size() != 3 || parts[1].size() != 4) return false;
    // A shop whose prefix was a T has T-2026-0001 and T-2026-1000.
    return !parts[2].startsWith('0') && (parts[1].toInt() / 100 != 20 || parts[2].size() < 4);
}

bool AppStore::setNextNumber(const QString& kind, int number) {
    const Edit edit(*this);
    struct Choice {
        const char* kind;
        int AppSettings::*counter;
        const char* label;
    };
    static constexpr Choice choices[] = {
        {"job", &AppSettings::nextJobNumber, trLater("Next job number")},
        {"invoice", &AppSettings::nextInvoiceNumber, trLater("Next invoice number")},
        {"creditNote", &AppSettings::nextCreditNoteNumber, trLater("Next credit note number")},
        {"receipt", &AppSettings::nextReceiptNumber, trLater("Next receipt number")},
    };
    const auto choice = std::find_if(std::begin(choices), std::end(choices),
                                     [&](const Choice& c) { return kind == QLatin1String(c.kind); });
    if (choice == std::end(choices) || number < 1) return false;
    int& counter = settings.*choice->counter;
    if (number < counter && hasRealDocuments()) return false;
    if (number == counter) return true;
    counter = number;
    log(tr("{what} set to {n}", {{"what", tr(choice->label)}, {"n", number}}));
    return true;
}

bool AppStore::canUseMain() const { return !memberClient || memberClient->mainReachable(); }

void AppStore::requireMain() const {
    if (!canUseMain()) throw MainUnavailable();
}
