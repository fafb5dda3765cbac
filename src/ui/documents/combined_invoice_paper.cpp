#include "ui/documents/combined_invoice_paper.h"
#include "l10n/l10n.h"
#include "reports/combined_invoice.h"
#include "reports/job_doc.h"
#include "ui/documents/preview.h"
#include "ui/documents/real_number.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/documents/shop_papers.h"
#include "ui/kit/messages.h"

static Task<> make(QString invoiceId, Task<> (*use)(FinishedDocument)) {
    const auto invoice = [invoiceId] { return store->combinedInvoice(invoiceId); };
    const auto number = [invoice] { return invoice() ? invoice()->number : QString(); };
    const bool numbered = co_await realNumberCame(number);
    if (!numbered) co_return snack(tr("The invoice gets its number when the main computer is back."));
    if (!invoice()) co_return;
    try {
        FinishedDocument document{.fileName = fileNameOf(*invoice()),
                                  .format = formatOf(JobDoc::invoice, store->settings),
                                  .title = tr("Invoice")};
        document.pdf = co_await reports().build(*invoice());
        co_await use(document);
    } catch (const std::exception&) {
        tellDocumentFailed(std::current_exception());
    }
}

Task<> previewCombinedInvoice(QString invoiceId) { return make(std::move(invoiceId), previewDocument); }
Task<> shareCombinedInvoice(QString invoiceId) { return make(std::move(invoiceId), shareDocument); }
