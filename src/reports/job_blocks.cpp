#include "reports/job_blocks.h"

#include "l10n/l10n.h"

namespace paper {

BlockPtr customerBox(const std::optional<Customer>& customer, const AppSettings& settings,
                     const QString& title, ContactOrder order) {
    const QString name = customer ? customer->name : tr("Unknown customer");
    Blocks rows;
    if (customer) {
        rows = {labelled(tr("Contact"), customer->contactPerson),
                labelled(settings.registrationTitle(), customer->registrationNo),
                labelled(tr("Address"), customer->address), labelled(tr("Phone"), customer->phone),
                labelled(tr("Email"), customer->email)};
        if (order == ContactOrder::phoneFirst) std::rotate(rows.begin() + 2, rows.begin() + 3, rows.end());
    }
    return titledBox(title, named(name, rows));
}

BlockPtr deviceBox(const std::optional<Device>& device) {
    const QString title = device ? device->title() : tr("Unknown device");
    Blocks rows;
    if (device) {
        rows = {labelled(tr("Type"), labelOf(device->type)), labelled(tr("Serial/IMEI"), device->serial),
                labelled(tr("Asset tag"), device->assetTag), labelled(tr("OS"), device->system())};
    }
    return titledBox(tr("Device"), named(title, rows));
}

} // namespace paper
