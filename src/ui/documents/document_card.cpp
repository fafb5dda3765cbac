#include "ui/documents/document_card.h"
#include "data/store.h"
#include "ui/documents/job_papers.h"
#include "ui/documents/real_number.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/documents/shop_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/progress.h"
#include "ui/kit/selectable.h"
#include "ui/kit/view.h"

namespace {

const char* iconOf(JobDoc doc) {
    switch (doc) {
    case JobDoc::intake: return "receipt";
    case JobDoc::repairForm: return "euro_symbol";
    case JobDoc::label: return "qr_code_2";
    case JobDoc::quote: return "request_quote";
    case JobDoc::invoice: return "description";
    case JobDoc::report: break;
    }
    return "fact_check";
}

class DocumentCard : public View {
public:
    DocumentCard(QString jobId, JobDoc doc, DocumentCardOptions options)
        : jobId(std::move(jobId))
        , doc(doc)
        , options(std::move(options)) {}
    void update(const QString&, JobDoc, const DocumentCardOptions& now) { options = now; }

private:
    Element build() override {
        Elements parts{byWidth([this](int width) {
            const auto about = row({badge(), words()});
            if (width >= widthInOneRow()) return row({column({about}).grow(), buttons()}).gap(12);
            return column({column({about}), padded({52, 0, 0, 0}, wrap({buttons()}))}).gap(2);
        })};
        if (!savedPath.isEmpty()) parts.push_back(savedRow());
        return panel(column(std::move(parts))).padding({12, 10, 16, 10});
    }

    Element badge() const {
        const QRgb color = options.enabled ? theme::lavender : theme::hint;
        if (!isBusy) return iconBadge(iconOf(doc), color);
        return box(centered(spinner(18, color)))
            .look({.fill = theme::at(0.14, color), .radius = 12})
            .size(40, 40);
    }
    Element words() const {
        const QString about = options.subtitle.isEmpty() ? tr(textOf(doc).description) : options.subtitle;
        return column({text(tr(textOf(doc).title)).weight(theme::semibold).lines(2), caption(about).lines(2)})
            .grow();
    }

    QString printLabel() const { return doc == JobDoc::label ? tr("Print label") : tr("Print / preview"); }
    int widthInOneRow() const {
        int width = 52 + 12 + 2 * 20 + 170; // the badge, the gaps, and room for a few words
        for (const QString& label : {printLabel(), tr("Share"), tr("Save")})
            width += widthOf(label, 14, theme::semibold);
        return width;
    }
    Element buttons() {
        const auto button = [this](const QString& label, Task<> (DocumentCard::*act)(FinishedDocument)) {
            const QString what = tr(textOf(doc).title) + ": " + label;
            return flush(textButton(label, [this, act] { start(run(act)); }))
                .label(what)
                .enabled(options.enabled && !isBusy);
        };
        return row({button(printLabel(), &DocumentCard::print), button(tr("Share"), &DocumentCard::share),
                    button(tr("Save"), &DocumentCard::save)})
            .gap(20);
    }
    Element savedRow() {
        return row({icon("check_circle", 18, theme::good), column({selectable(savedPath).font(12.5)}).grow(),
                    flush(textButton(tr("Show"), [path = savedPath] { return reports().reveal(path); }))})
            .gap(10);
    }

    // --- Actions: one at a time ---

    Task<> run(Task<> (DocumentCard::*act)(FinishedDocument)) {
        if (std::exchange(isBusy, true)) co_return;
        refresh();
        try {
            const bool isNumbered = co_await shown(invoiceIsNumbered());
            const Ref<Job> job = store->job(jobId);
            if (isNumbered && job) {
                FinishedDocument document = co_await shown(jobPaper(*job, doc));
                co_await shown((this->*act)(std::move(document)));
            }
        } catch (const std::exception&) {
            tellDocumentFailed(std::current_exception());
        }
        isBusy = false;
        refresh();
    }
    Task<> print(FinishedDocument document) { return previewDocument(std::move(document)); }
    Task<> share(FinishedDocument document) { return shareDocument(std::move(document)); }
    Task<> save(FinishedDocument document) {
        savedPath = co_await shown(reports().saveBytes(document.pdf, document.fileName));
    }

    // No invoice leaves the shop under a number that will change.
    Task<bool> invoiceIsNumbered() {
        if (doc != JobDoc::invoice) co_return true;
        const auto number = [jobId = jobId] {
            const Ref<Job> job = store->job(jobId);
            return job ? job->invoiceNumber.value_or(QString()) : QString();
        };
        const bool came = co_await realNumberCame(number);
        const Ref<Job> job = store->job(jobId);
        if (!came)
            snack(job && !job->payments.isEmpty()
                      ? tr("Paid · receipt on its way")
                      : tr("The invoice gets its number when the main computer is back."));
        co_return came;
    }

    const QString jobId;
    const JobDoc doc;
    DocumentCardOptions options;
    bool isBusy = false;
    QString savedPath;
};

} // namespace

Element documentCard(const QString& jobId, JobDoc doc, DocumentCardOptions options) {
    return view<DocumentCard>(jobId, doc, std::move(options)).key(jobId + textOf(doc).title);
}
