#include "ui/documents/sale_papers.h"
#include "l10n/l10n.h"
#include "reports/credit_note_paper.h"
#include "reports/day_report.h"
#include "reports/gift_card_paper.h"
#include "reports/sale_receipt.h"
#include "reports/slip.h"
#include "ui/documents/preview.h"
#include "ui/documents/real_number.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/documents/shop_papers.h"
#include "ui/kit/messages.h"
#include "util/money.h"

namespace {

Task<> tellingProblems(Task<> work) {
    try {
        co_await work;
    } catch (const std::exception&) {
        tellDocumentFailed(std::current_exception());
    }
}

// No paper goes out under a number that will change.
Task<bool> isNumbered(std::function<QString()> current, QString otherwise) {
    const bool came = co_await realNumberCame(std::move(current));
    if (!came) snack(otherwise);
    co_return came;
}

std::optional<Customer> copyOf(const Ref<Customer>& customer) {
    return customer ? std::optional(*customer) : std::nullopt;
}

paper::PageFormat slipPaper() { return receiptPrintFormat(store->settings.receiptFormat); }

// --- Receipts ---

using Hand = Task<> (*)(FinishedDocument);

Task<> makeReceipt(QString saleId, Hand handOn) {
    const Ref<Sale> sale = store->find<Sale>(saleId);
    if (!sale) co_return;
    const std::optional<Customer> customer = copyOf(store->customer(sale->customerId.value_or(QString())));
    FinishedDocument receipt{.fileName = fileNameOf(*sale),
                             .format = slipPaper(),
                             .title = tr("Receipt {number}", {{"number", sale->number}})};
    const ReportService::Make make = [sale, customer](const Issuer& issuer) {
        return buildSaleReceipt(*sale, customer, issuer);
    };
    receipt.pdf = co_await reports().build(customer, make);
    co_await handOn(receipt);
}

Task<> receipt(QString saleId, Hand handOn) {
    const auto number = [saleId] {
        const Ref<Sale> sale = store->find<Sale>(saleId);
        return sale ? sale->number : QString();
    };
    const bool numbered = co_await isNumbered(number, tr("Paid · receipt on its way"));
    if (numbered) co_await tellingProblems(makeReceipt(saleId, handOn));
}

// --- Credit notes ---

std::optional<CreditNotePaper> creditNotePaper(const QString& recordId, const QString& noteId) {
    const Ref<Job> job = store->job(recordId);
    const Ref<Sale> sale = store->find<Sale>(recordId);
    if (!job && !sale) return {};
    const QList<CreditNote>& notes = job ? job->creditNotes : sale->creditNotes;
    const auto note = std::ranges::find(notes, noteId, &CreditNote::id);
    if (note == notes.end()) return {};
    const QString customerId = job ? job->customerId : sale->customerId.value_or(QString());
    return CreditNotePaper{.note = *note,
                           .customer = copyOf(store->customer(customerId)),
                           .jobNumber = job ? std::optional(job->number) : std::nullopt};
}

Task<> previewCreditNote(QString recordId, QString noteId) {
    const auto paper = creditNotePaper(recordId, noteId);
    if (!paper) co_return;
    FinishedDocument document{.fileName = fileNameOf(paper->note),
                              .format = formatOf(JobDoc::invoice, store->settings),
                              .title = tr("Credit note {number}", {{"number", paper->note.number}})};
    const CreditNotePaper credited = *paper;
    const ReportService::Make make = [credited](const Issuer& issuer) {
        return buildCreditNote(credited, issuer);
    };
    document.pdf = co_await reports().build(credited.customer, make);
    co_await previewDocument(document);
}

} // namespace

Task<> printSaleReceipt(QString saleId) { return receipt(std::move(saleId), previewDocument); }
Task<> shareSaleReceipt(QString saleId) { return receipt(std::move(saleId), shareDocument); }

Task<> printCreditNote(QString recordId, QString noteId) {
    const auto number = [recordId, noteId] {
        const auto paper = creditNotePaper(recordId, noteId);
        return paper ? paper->note.number : QString();
    };
    const bool numbered =
        co_await isNumbered(number, tr("The number follows when the main computer is back."));
    if (numbered) co_await tellingProblems(previewCreditNote(recordId, noteId));
}

Task<> printDayReport(QString cashUpId) {
    const Ref<CashUp> day = store->find<CashUp>(cashUpId);
    if (!day) co_return;
    const ReportService::Make make = [day](const Issuer& issuer) { return buildDayReport(*day, issuer); };
    co_await previewPaper({.fileName = fileNameOf(*day), .format = slipPaper(), .title = tr("Day report")},
                          make);
}

Task<> printGiftCard(QString cardId) {
    const Ref<GiftCard> card = store->find<GiftCard>(cardId);
    if (!card) co_return;
    const ReportService::Make make = [card](const Issuer& issuer) { return buildGiftCardPdf(*card, issuer); };
    co_await previewPaper(
        {.fileName = "Gift-card_" + card->code + ".pdf", .format = slipPaper(), .title = tr("Gift card")},
        make);
}

bool receiptOnItsWay(const Sale& sale) {
    return store->memberClient && AppStore::isTempNumber(sale.number) && sale.amountPaid() > moneyTolerance;
}
