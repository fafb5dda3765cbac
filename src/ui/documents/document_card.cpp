#include "ui/documents/document_card.h"
#include "l10n/l10n.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/progress.h"
#include "ui/kit/selectable.h"
#include "ui/kit/view.h"

namespace {

QString iconOf(JobDoc doc) {
    switch (doc) {
    case JobDoc::intake: return "receipt_long";
    case JobDoc::repairForm: return "euro";
    case JobDoc::label: return "qr_code";
    case JobDoc::quote: return "request_quote";
    case JobDoc::invoice: return "description";
    case JobDoc::report: return "fact_check";
    }
    return {};
}

class DocumentCard : public View {
public:
    DocumentCard(QString jobId, JobDoc doc, DocumentCardOptions options)
        : jobId(std::move(jobId))
        , doc(doc)
        , options(std::move(options)) {}
    void update(const QString&, JobDoc, const DocumentCardOptions& now) { options = now; }

private:
    using Deliver = Task<> (DocumentCard::*)(FinishedDocument);

    Element build() override {
        const QString detail = options.subtitle.isEmpty() ? tr(textOf(doc).description) : options.subtitle;
        const QRgb color = options.enabled ? theme::lavender : theme::secondary;
        return panel(column({row({iconBadge(iconOf(doc), color),
                                  column({text(tr(textOf(doc).title)).weight(theme::semibold),
                                          caption(detail).lines(3)})
                                      .grow(),
                                  busy ? Element(spinner()) : Element()}),
                             wrap({button(doc == JobDoc::label ? tr("Print label") : tr("Print / preview"),
                                          "print", &DocumentCard::preview),
                                   button(tr("Share"), "ios_share", &DocumentCard::share),
                                   button(tr("Save"), "save_alt", &DocumentCard::save)}),
                             saved()})
                         .gap(14))
            .padding(22, 18);
    }
    Element button(const QString& label, const QString& icon, Deliver deliver) {
        return outlinedButton(
                   label, [this, deliver] { start(run(deliver)); }, icon)
            .padding(16, 0)
            .enabled(options.enabled && !busy);
    }
    Element saved() {
        if (savedPath.isEmpty()) return {};
        return row({icon("check_circle", 18, theme::good), selectable(savedPath).font(13).grow(),
                    textButton(tr("Show"), [path = savedPath] { return reports().reveal(path); })});
    }

    Task<> run(Deliver deliver) {
        if (std::exchange(busy, true)) co_return;
        refresh();
        QString problem;
        try {
            co_await shown(makeAndDeliver(deliver));
        } catch (const std::exception&) {
            problem = friendlyError(std::current_exception());
        }
        busy = false;
        refresh();
        if (!problem.isEmpty()) snack(tr("Could not create the document: {error}", {{"error", problem}}));
    }
    Task<> makeAndDeliver(Deliver deliver) {
        const Ref<Job> job = store->job(jobId);
        if (!job) co_return;
        FinishedDocument document{.fileName = fileNameOf(doc, *job),
                                  .format = formatOf(doc, store->settings),
                                  .title = tr(textOf(doc).title)};
        document.pdf = co_await shown(reports().build(doc, *job));
        co_await shown((this->*deliver)(document));
    }
    Task<> preview(FinishedDocument document) { co_await previewDocument(document); }
    Task<> share(FinishedDocument document) { co_await shareDocument(document); }
    Task<> save(FinishedDocument document) {
        savedPath = co_await shown(reports().saveBytes(document.pdf, document.fileName));
    }

    const QString jobId;
    const JobDoc doc;
    DocumentCardOptions options;
    QString savedPath;
    bool busy = false;
};

} // namespace

Element documentCard(const QString& jobId, JobDoc doc, DocumentCardOptions options) {
    return view<DocumentCard>(jobId, doc, std::move(options)).key(QString::number(int(doc)));
}
