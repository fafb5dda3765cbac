#include "reports/job_label.h"

#include "l10n/l10n.h"
#include "models/format.h"

#include <algorithm>

using namespace paper;

PageFormat labelFormat(LabelSize size) {
    const QSizeF points = millimetresOf(size) * perMillimetre;
    return {points.width(), points.height(), Sides::all(2 * perMillimetre)};
}

double labelScale(LabelSize size) { return std::clamp(millimetresOf(size).height() / 29, 0.8, 1.8); }

QByteArray buildLabel(const JobRecords& records, const Issuer& issuer) {
    const Job& job = records.job;
    const PageFormat format = labelFormat(issuer.settings.labelSize);
    const double scale = labelScale(issuer.settings.labelSize);
    const auto line = [&](const QString& content, TextStyle style) {
        style.size *= scale;
        style.color = black;
        return text(content, style, {.maxLines = 1});
    };

    const BlockPtr lines =
        column({text(job.number, {.color = black, .size = 11 * scale, .bold = true}, {.fits = true}),
                space(1.5 * scale), line(records.customer ? records.customer->name : QString(), {.size = 7}),
                line(records.device ? records.device->title() : QString(), {.size = 7}),
                line(fmtDate(job.createdAt), {.size = 6})});
    const double side = format.height - format.margins.down();

    Pdf pdf(tr("Label {number}", {{"number", job.number}}), {});
    pdf.addPage(format,
                row({qrCode(job.number, side, Correction::low, Printed::onRoll), gap(6), flexible(lines)},
                    Stand::center));
    return pdf.finish();
}
