#include "reports/intake_receipt.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/pdf_kit.h"

#include <QtConcurrent>

using namespace paper;

namespace {

constexpr int mostPhotos = 6;
constexpr double photoWidth = 160, photoHeight = 120;

BlockPtr whoAndWhat(const JobRecords& records, const Issuer& issuer) {
    const QString& number = records.job.number;
    const BlockPtr code = column({qrCode(number, 70, Correction::low), space(3),
                                  text(number, {.color = muted, .size = 7}, {.align = Align::center})});
    return row({flexible(customerBox(records.customer, issuer.settings, tr("Customer"))), gap(10),
                flexible(deviceBox(records.device)), gap(10), fixed(70, code)},
               Stand::equal);
}

// Reading photos takes most of the time, so each is read on its own processor. They have threads of their
// own: documents wait for them, and may themselves take up all the threads that the program shares.
Blocks photos(const Job& job, const Issuer& issuer) {
    QStringList files;
    for (const JobPhoto& photo : job.photos.first(std::min<qsizetype>(job.photos.size(), mostPhotos)))
        files.push_back(issuer.mediaFile(photo.file));
    static QThreadPool readers;
    const auto read = [](const QString& file) { return Picture::photo(file, photoWidth, photoHeight); };

    Blocks frames;
    for (const Picture& photo : QtConcurrent::blockingMapped<QList<Picture>>(&readers, files, read))
        if (photo)
            frames.push_back(box(picture(photo, photoWidth, photoHeight),
                                 {.border = rule, .width = photoWidth, .height = photoHeight}));
    if (frames.empty()) return {};
    return {heading(tr("Photos at check-in")), wrap(frames, 6)};
}

// Says how the device can be unlocked, never with what.
QString unlocking(UnlockKind kind) {
    switch (kind) {
    case UnlockKind::code:
        return tr("Passcode given to the workshop. It is kept only until hand-over, then deleted.");
    case UnlockKind::pattern:
        return tr("Unlock pattern given to the workshop. It is kept only until hand-over, then deleted.");
    case UnlockKind::none: return tr("No passcode given. Some tests may not be possible.");
    case UnlockKind::notAsked: break;
    }
    return {};
}

Blocks acceptedTerms(const QStringList& terms) {
    if (terms.isEmpty()) return {};
    Blocks blocks{heading(tr("The customer accepts"))};
    for (const QString& term : terms) blocks.push_back(tick(term));
    return blocks;
}

BlockPtr signatures(const Job& job, const Issuer& issuer) {
    const QString technician =
        job.technician.isEmpty() ? tr("Technician") : tr("Technician: {name}", {{"name", job.technician}});
    return row(
        {flexible(signature({tr("Customer signature"), job.intakeSignature, job.intakeSignedAt}, issuer)),
         gap(30), flexible(signature({technician}, issuer))});
}

} // namespace

QByteArray buildIntakeReceipt(const JobRecords& records, const Issuer& issuer) {
    const Job& job = records.job;
    Blocks body{whoAndWhat(records, issuer), facts({labelled(tr("Received"), fmtDateTime(job.createdAt)),
                                                    labelled(tr("Technician"), job.technician)})};
    add(body, section(tr("Reported problem"), job.problem));
    add(body, section(tr("Left with the device"), job.accessories));
    add(body, section(tr("Condition at check-in"), job.condition));
    add(body, photos(job, issuer));
    add(body, section(tr("Unlocking"), unlocking(job.unlockKind)));
    add(body, acceptedTerms(job.intakeTerms));
    // Nobody signs a page without the terms.
    add(body,
        {keptWithNext({heading(tr("Terms")),
                       text(issuer.settings.reportTermsText(), {.color = muted, .size = 8}), space(6),
                       text(tr("Keep this receipt and show the job number when you collect your device."),
                            {.size = 8, .bold = true}),
                       space(22)}),
         signatures(job, issuer)});
    return PdfKit(issuer).a4Document(tr("Repair receipt {number}", {{"number", job.number}}), job.number,
                                     tr("Repair receipt"), std::move(body));
}
