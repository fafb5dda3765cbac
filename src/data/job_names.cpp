#include "data/job_names.h"
#include "data/store.h"

QString customerName(const AppStore& shop, const Job& job) {
    const Ref<Customer> customer = shop.customer(job.customerId);
    return customer ? customer->name : tr("Unknown customer");
}

QString deviceName(const AppStore& shop, const Job& job) {
    const Ref<Device> device = shop.device(job.deviceId);
    const QString title = device ? device->title().trimmed() : QString();
    return title.isEmpty() ? tr("Device") : title;
}

QString technicianName(const Job& job) {
    const QString name = job.technician.trimmed();
    return name.isEmpty() ? tr("Unassigned") : name;
}

QString repairName(const Job& job) {
    QString name = job.repairTitle.trimmed();
    if (name.isEmpty() && !job.lineItems.isEmpty()) {
        const auto labour = std::ranges::find(job.lineItems, false, &LineItem::isPart);
        name = (labour == job.lineItems.end() ? job.lineItems.first() : *labour).description.trimmed();
    }
    return name.isEmpty() ? tr("Other") : name;
}

QString firstName(const Customer& customer) {
    const bool byContact =
        customer.kind == CustomerKind::business && !customer.contactPerson.trimmed().isEmpty();
    return (byContact ? customer.contactPerson : customer.name).simplified().section(' ', 0, 0);
}
