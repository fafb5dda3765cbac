#include "ui/shop/tiles.h"
#include "data/store.h"
#include "models/format.h"
#include "models/health_score.h"
#include "ui/kit/in_place.h"
#include "ui/shared/looks.h"
#include "ui/shop/open.h"
#include "util/money.h"

namespace {

struct TileParts {
    Element mark;
    QString title;
    QStringList about; // empty ones are left out
    Elements atEnd;
};

Panel tile(TileParts parts) {
    parts.about.removeAll({});
    Elements words{text(parts.title).weight(theme::semibold).cut()};
    if (!parts.about.isEmpty()) words.push_back(caption(parts.about.join(" · ")).cut());
    Elements all{std::move(parts.mark), column(std::move(words)).grow()};
    all.insert(all.end(), parts.atEnd.begin(), parts.atEnd.end());
    return panel(row(std::move(all)).gap(14)).padding(18, 14).minHeight(70);
}

// What is still owed on the invoice.
QString moneyDue(const Job& job) {
    if (!job.invoiceNumber || job.status == JobStatus::cancelled) return {};
    const double due = job.balance(store->settings);
    if (due <= moneyTolerance) return {};
    const Params amount{{"amount", fmtMoney(due)}};
    return job.isOverdue(store->settings) ? tr("{amount} due (overdue)", amount) : tr("{amount} due", amount);
}

int openJobs(const Records<Job>& jobs, JobStatus before) {
    return int(std::ranges::count_if(jobs, [=](const auto& job) { return job->status < before; }));
}

} // namespace

DeviceLook deviceOf(const Job& job) {
    const Ref<Device> device = store->device(job.deviceId);
    return device ? DeviceLook{device->title(), deviceIcon(device->type)}
                  : DeviceLook{tr("Unknown device"), deviceIcon(DeviceType::other)};
}

QString customerOf(const Job& job) {
    const Ref<Customer> customer = store->customer(job.customerId);
    return customer ? customer->name : QString();
}

Panel jobTile(const Job& job, JobTileOptions options) {
    const DeviceLook device = deviceOf(job);
    QStringList about;
    if (options.customer)
        about << (store->customer(job.customerId) ? customerOf(job) : tr("Unknown customer"));
    about << moneyDue(job) << job.problem.trimmed().section('\n', 0, 0);

    const auto atEnd = [changed = job.updatedAt, status = job.status,
                        score = HealthScore::evaluate(job.checks).score](const Place& place) -> Element {
        if (!place.isWide()) return stagePill(status);
        return row({text(relativeTime(changed)).font(12).color(theme::secondary), stagePill(status),
                    scoreRing(score, 34)})
            .gap(14);
    };
    const Action open = [id = job.id] { openJob(id); };
    return tile({iconBadge(device.icon, stageColor(job.status)),
                 job.number + "  ·  " + device.title,
                 about,
                 {inPlace(atEnd)}})
        .selected(options.selected)
        .onTap(options.tap ? options.tap : open);
}

Panel deviceTile(const Device& device, bool withOwner) {
    QStringList about{labelOf(device.type)};
    if (const QString system = device.system(); !system.isEmpty()) about << system;
    if (!device.serial.isEmpty()) about << tr("S/N {serial}", {{"serial", device.serial}});
    const Ref<Customer> owner = store->customer(device.customerId);
    if (withOwner && owner) about << owner->name;

    Elements atEnd;
    if (const int open = openJobs(store->jobsOfDevice(device.id), JobStatus::collected))
        atEnd.push_back(pill(trn(open, "1 open", "{n} open"), theme::warning));
    atEnd.push_back(scoreRing(store->latestScore(device.id), 34));
    return tile({iconBadge(deviceIcon(device.type), theme::lavender), device.title(), about, atEnd})
        .onTap([id = device.id] { return openDevice(id); });
}

static Element customerMark(const Customer& customer) {
    const bool business = customer.kind == CustomerKind::business;
    const QRgb color = business ? theme::gold : theme::lavender;
    const Element inside = business ? Element(icon("business", 20, color))
                                    : text(customer.initials()).font(14, theme::bold).color(color);
    return discBadge(inside, theme::at(0.15, color));
}

Panel customerTile(const Customer& customer) {
    QStringList about;
    if (customer.kind == CustomerKind::business) {
        about << customer.contactPerson;
        if (!customer.registrationNo.isEmpty())
            about << store->settings.registrationTitle() + " " + customer.registrationNo;
    }
    about << customer.phone << customer.email;
    about.removeAll({});
    if (about.isEmpty()) about << labelOf(customer.kind);

    Elements atEnd;
    if (const int active = openJobs(store->jobsOfCustomer(customer.id), JobStatus::ready))
        atEnd.push_back(pill(trn(active, "1 active", "{n} active"), theme::warning));
    const int devices = int(store->devicesOf(customer.id).size());
    atEnd.push_back(pill(trn(devices, "{n} device", "{n} devices"), theme::secondary));
    return tile({customerMark(customer), customer.name, about, atEnd}).onTap([id = customer.id] {
        return openCustomer(id);
    });
}
