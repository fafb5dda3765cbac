#include "ui/customers/device_page.h"
#include "data/device_catalog.h"
#include "data/edit.h"
#include "models/format.h"
#include "models/health_score.h"
#include "ui/customers/record_page.h"
#include "ui/kit/choices.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/view.h"
#include "ui/shared/looks.h"
#include "ui/shop/allowed.h"
#include "ui/shop/manuals_panel.h"
#include "ui/shop/open.h"

namespace {

Task<> editDetails(QString deviceId) { co_await editDevice({.deviceId = deviceId}); }

class DevicePage : public View {
public:
    DevicePage(const QString& id, Action leave)
        : id(id)
        , leave(std::move(leave)) {
        follow(*store);
    }

private:
    Element build() override;
    Task<> remove();

    const QString id;
    const Action leave;
    EachMinute minute{[this] { refresh(); }};
};

// --- What it is ---

Element ownerChip(const QString& customerId) {
    const Ref<Customer> owner = store->customer(customerId);
    if (!owner) return {};
    return padded({0, 16, 0, 0}, row({chip(
                                     owner->name, [id = owner->id] { return openCustomer(id); },
                                     customerIcon(owner->kind))}));
}

Element identity(const Device& device) {
    const auto known = DeviceCatalog::forDevice(device);
    const Element head = row({iconBadge(deviceIcon(device.type), theme::lavender, 48),
                              column({heading(device.title()).font(22, theme::bold, -0.4).lineHeight(1.27),
                                      caption(labelOf(device.type))})
                                  .grow(),
                              scoreRing(store->latestScore(device.id), 52)})
                             .gap(14);
    return panel(column({head, ownerChip(device.customerId), space(22),
                         infoRow(tr("Serial / IMEI"), device.serial),
                         infoRow(tr("Specs"), known ? known->specs() : QString()),
                         infoRow(tr("Asset tag"), device.assetTag), infoRow(tr("OS"), device.system()),
                         infoRow(tr("Notes"), device.notes),
                         infoRow(tr("Registered"), fmtDate(device.createdAt))}),
                 0)
        .padding({22, 22, 22, 16});
}

// --- How healthy it was ---

Element scoreColumn(const Job& job, int score) {
    const QRgb color = scoreColor(score);
    const auto bar = box({}).look({.fill = color, .radius = 5}).height(int(0.9 * score + 4));
    const QString about = QStringList{job.number, fmtDate(job.createdAt), QString::number(score)}.join(" · ");
    return press(column({fill(),
                         text(QString::number(score))
                             .font(11, theme::semibold)
                             .color(color)
                             .align(Qt::AlignHCenter),
                         space(2), bar}))
        .look({.radius = 5})
        .height(130)
        .label(about)
        .tip(about)
        .onTap([id = job.id] { openJob(id); })
        .grow();
}

Element healthHistory(const Records<Job>& newestFirst) {
    constexpr size_t most = 12;
    Elements columns;
    for (const Ref<Job>& job : newestFirst) {
        const auto score = HealthScore::evaluate(job->checks).score;
        if (score && columns.size() < most) columns.push_back(scoreColumn(*job, *score));
    }
    std::ranges::reverse(columns);               // the oldest on the left
    const int widest = 64 * int(columns.size()); // one score alone would be a slab
    return section(
        tr("Health history"), {},
        columns.empty()
            ? greyLine(tr("No scored diagnostics yet."))
            : padded({8, 0, 8, 6},
                     row({row(std::move(columns)).gap(6).across(Across::end).upTo(widest), fill()})));
}

Element serviceHistory(const Records<Job>& jobs) {
    return section(tr("Service history ({count})", {{"count", jobs.size()}}), {},
                   jobsInSection(jobs, tr("Check in the device to diagnose and repair it.")));
}

Element DevicePage::build() {
    const Ref<Device> device = store->device(id);
    if (!device) return deletedRecord(tr("This device was deleted."), leave);
    const Records<Job> jobs = store->jobsOfDevice(id);
    const CheckInFor known{device->customerId, id};
    return recordPage({.title = device->title(),
                       .leave = leave,
                       .edit = action([id = id] { return editDetails(id); }),
                       .remove = [this] { start(remove()); },
                       .about = {identity(*device), manualsPanel({.deviceId = id}), healthHistory(jobs)},
                       .history = {serviceHistory(jobs)},
                       .checkIn = action([known] { return startNewJob(known); }),
                       .isWide = isWide(),
                       .padding = pagePadding()});
}

// --- Removing ---

Task<> DevicePage::remove() {
    const Ref<Device> device = store->device(id);
    if (!device || !allowed(Permission::remove)) co_return;
    const Records<Job> jobs = store->jobsOfDevice(id);
    const QString stays = std::ranges::any_of(jobs, [](const auto& job) { return job->wasInvoiced(); })
                              ? tr("This device has invoiced jobs and stays for the books.")
                              : tr("This device stays for the books.");
    if (std::ranges::any_of(jobs, [](const auto& job) { return job->keepForBooks(); }))
        co_return snack(stays);
    const QString message =
        jobs.empty()
            ? tr("This cannot be undone.")
            : trn(double(jobs.size()), "This also deletes 1 job for this device. This cannot be undone.",
                  "This also deletes {n} jobs for this device. This cannot be undone.");
    const bool sure = co_await shown(confirm({.title = tr("Delete {name}?", {{"name", device->title()}}),
                                              .message = message,
                                              .confirmLabel = tr("Delete"),
                                              .destructive = true}));
    if (!sure || !allowed(Permission::remove)) co_return;
    if (edit([&](AppStore& shop) { return shop.deleteDevice(shop.device(id)); }))
        leave();
    else if (store->device(id))
        snack(stays);
}

} // namespace

Task<> showDevicePage(QString deviceId) {
    const auto page = [deviceId](LeaveWith<bool> leave) {
        return view<DevicePage>(deviceId, Action([leave] { leave(); }));
    };
    co_await ask<bool>(page, {.kind = LayerKind::page});
}
