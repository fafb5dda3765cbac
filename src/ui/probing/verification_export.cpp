#include "ui/probing/verification_export.h"
#include "data/store.h"
#include "reports/verification_report.h"
#include "ui/documents/preview.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/kit/messages.h"

static Task<FinishedDocument> documentOf(DeviceReport report) {
    const QString readBy = store->settings.defaultTechnician;
    const QByteArray pdf = co_await reports().build(
        std::nullopt, [=](const Issuer& issuer) { return buildVerificationReport(report, readBy, issuer); });
    co_return FinishedDocument{.pdf = pdf,
                               .fileName = fileNameOf(report),
                               .format = paper::a4({}),
                               .title = tr("Verification report")};
}

Task<> saveVerification(DeviceReport report) {
    QString picture, problem;
    try {
        const FinishedDocument document = co_await documentOf(report);
        co_await reports().saveBytes(document.pdf, document.fileName);
        picture = co_await reports().savePicture(document.pdf, document.fileName);
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    if (!problem.isEmpty()) co_return snack(tr("Save failed: {error}", {{"error", problem}}));
    snack(trn(2, "Saved 1 file to the Reports folder", "Saved {n} files to the Reports folder"));
    co_await handOver({picture});
}

Task<> previewVerification(DeviceReport report) { co_await previewDocument(co_await documentOf(report)); }

Task<> shareVerification(DeviceReport report) { co_await shareDocument(co_await documentOf(report)); }
