#include "ui/job/device_facts.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/kit/selectable.h"

namespace {

using Facts = QList<std::pair<QString, QString>>;

Facts factsOf(const Job& job) {
    Facts facts;
    const auto add = [&](const QString& label, const QString& value) {
        if (!value.trimmed().isEmpty()) facts.append({label, value.trimmed()});
    };
    const auto scanned = [&](const char16_t* key) {
        return job.scanProfile.value(QStringView(key)).trimmed();
    };
    const Ref<Device> device = store->device(job.deviceId);
    if (device) {
        add(tr("Device"), device->title());
        add(tr("Type"), labelOf(device->type));
        Device known = *device;
        if (known.osVersion.isEmpty()) known.osVersion = scanned(u"osVersion");
        add(tr("Operating system"), known.system());
        add(tr("Serial number / IMEI"), known.serial.isEmpty() ? scanned(u"serial") : known.serial);
        add(tr("Asset tag / ID"), known.assetTag);
    }
    add(tr("Processor"), scanned(u"cpu"));
    add(tr("Memory"), scanned(u"ram"));
    add(tr("Received"), fmtDateTime(job.createdAt));
    if (job.scannedAt) add(tr("Last scan"), fmtDateTime(*job.scannedAt));
    if (job.warrantyOfJobId) add(tr("Warranty"), tr("Possible warranty return"));
    for (const CheckResult& check : job.checks)
        if (check.status == CheckStatus::info)
            add(trLabel(check.label), check.detail.isEmpty() ? QStringLiteral("–") : check.detail);
    return facts;
}

Element factRow(const std::pair<QString, QString>& fact) {
    return column({row({text(fact.first).font(13).color(theme::secondary).width(theme::scaled(150)),
                        selectable(fact.second).font(13).grow()})
                       .gap(0)
                       .padding(0, 5)
                       .minHeight(31),
                   hairline()});
}

} // namespace

Element deviceFacts(const Job& job) {
    const Elements rows = each(factsOf(job), factRow);
    const auto table = byWidth([rows](int width) -> Element {
        if (width < 560) return column(rows);
        const auto half = rows.begin() + ptrdiff_t((rows.size() + 1) / 2);
        return row({column({rows.begin(), half}).grow(), column({half, rows.end()}).grow()})
            .gap(28)
            .across(Across::start);
    });
    return panel(column({title(tr("Device information")), table}).gap(6)).padding(22, 18);
}
