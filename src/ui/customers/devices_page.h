#pragma once

#include "ui/customers/records_page.h"

// All devices of the shop's customers, the newest first.
class DevicesPage : public RecordsPage<Device, DeviceType> {
    PageHeader header() override;
    QString searchHint() const override;
    Choices<DeviceType> kinds() const override;
    DeviceType kindOf(const Device& device) const override { return device.type; }
    Records<Device> search(const QString& typed) const override;
    Panel tile(const Device& device) const override;
    void open(const QString& id) const override;
    Element nothingFound() override;
    Task<> registerDevice();
};
