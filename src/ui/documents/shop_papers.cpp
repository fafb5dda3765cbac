#include "ui/documents/shop_papers.h"
#include "l10n/l10n.h"
#include "ui/documents/reports.h"
#include "ui/kit/messages.h"

void tellDocumentFailed(std::exception_ptr error) {
    snack(tr("Could not create the document: {error}", {{"error", friendlyError(error)}}));
}

Task<> previewPaper(FinishedDocument document, ReportService::Make make) {
    try {
        document.pdf = co_await reports().buildForScreen(std::move(make));
        co_await previewDocument(std::move(document));
    } catch (const std::exception&) {
        tellDocumentFailed(std::current_exception());
    }
}
