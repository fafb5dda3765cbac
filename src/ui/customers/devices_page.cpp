#include "ui/customers/devices_page.h"
#include "data/search_index.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/shared/looks.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"

PageHeader DevicesPage::header() {
    const QString count = trn(double(store->devices.size()), "1 registered device or asset",
                              "{n} registered devices and assets");
    return pageHeader(tr("Devices"), count,
                      {filledButton(
                          tr("Register device"), [this] { start(registerDevice()); }, "add_to_queue")});
}

QString DevicesPage::searchHint() const { return tr("Search brand, model, serial, asset tag, owner…"); }

Choices<DeviceType> DevicesPage::kinds() const {
    Choices<DeviceType> all;
    for (const DeviceType type : allOf<DeviceType>()) all.push_back({type, labelOf(type), deviceIcon(type)});
    return all;
}

Records<Device> DevicesPage::search(const QString& typed) const { return store->search().devices(typed); }

Panel DevicesPage::tile(const Device& device) const { return deviceTile(device, true); }
void DevicesPage::open(const QString& id) const { startFlow(openDevice(id)); }

Element DevicesPage::nothingFound() {
    if (!store->devices.empty())
        return emptyState("devices", tr("No matches"), tr("Try a different search or filter."),
                          outlinedButton(tr("Clear search"), [this] { clearSearch(); }));
    return emptyState("devices", tr("No devices yet"),
                      tr("Register phones, tablets, laptops, desktops, amplifiers, DJ gear and more."),
                      outlinedButton(
                          tr("Check in a device"), [] { return startNewJob({}); }, "add"));
}

Task<> DevicesPage::registerDevice() {
    const auto id = co_await shown(editDevice({}));
    if (id) startFlow(openDevice(*id));
}
