#include "ui/documents/job_papers.h"
#include "l10n/l10n.h"
#include "ui/documents/preview.h"
#include "ui/documents/reports.h"
#include "ui/kit/messages.h"

Task<FinishedDocument> jobPaper(Job job, JobDoc doc) {
    FinishedDocument document{.fileName = fileNameOf(doc, job),
                              .format = formatOf(doc, store->settings),
                              .title = tr(textOf(doc).title)};
    document.pdf = co_await reports().build(doc, job);
    co_return document;
}

Task<QString> tryToPreview(QString jobId, JobDoc doc) {
    try {
        const Ref<Job> job = store->job(jobId);
        if (!job) co_return QString();
        const FinishedDocument document = co_await jobPaper(*job, doc);
        co_await previewDocument(document);
        co_return QString();
    } catch (const std::exception&) {
        co_return friendlyError(std::current_exception());
    }
}

Task<> previewJobDoc(QString jobId, JobDoc doc) {
    const QString problem = co_await tryToPreview(jobId, doc);
    if (!problem.isEmpty()) snack(tr("Could not create the document: {error}", {{"error", problem}}));
}

Task<> printCheckIn(QString jobId) {
    for (const JobDoc doc : {JobDoc::intake, JobDoc::label}) {
        const QString problem = co_await tryToPreview(jobId, doc);
        if (!problem.isEmpty())
            snack(tr("{document} could not be printed.", {{"document", tr(textOf(doc).title)}}) + ' ' +
                  problem);
    }
}
