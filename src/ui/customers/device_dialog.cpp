#include "ui/customers/device_dialog.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/picker.h"
#include "ui/shared/looks.h"
#include "ui/shop/customer_field.h"
#include "ui/shop/known_models.h"
#include "ui/shop/record_dialog.h"

namespace {

// A new device is mostly like the one before.
Device newDevice(const QString& customerId) {
    Device device;
    device.customerId = customerId;
    const Ref<Device> last = store->devices.empty() ? Ref<Device>() : store->devices.back();
    device.type = last ? last->type : DeviceType::phone;
    device.os = last ? last->os : DeviceOs::ios;
    return device;
}

class DeviceDialog : public RecordDialog<Device> {
public:
    DeviceDialog(LeaveWith<QString> leave, const Device& opened)
        : RecordDialog(std::move(leave), opened)
        , ownerGiven(!stored() && !opened.customerId.isEmpty())
        , ownerText(customerName(opened.customerId)) {}

private:
    Element build() override {
        Elements fields;
        if (!ownerGiven || ownerMissing) fields.push_back(ownerRow());
        fields.push_back(typeChips());
        fields.push_back(pairOf(form.input(tr("Brand"), &Device::brand).capitals().onChange(named),
                                modelField(), {.from = 520, .secondShare = 2}));
        fields.push_back(pairOf(form.input(tr("Serial number / IMEI"), &Device::serial),
                                form.input(tr("Asset tag / ID"), &Device::assetTag), {.from = 520}));
        fields.push_back(pairOf(
            form.picker(tr("Operating system"), &Device::os, systems()),
            form.input(tr("Version / firmware"), &Device::osVersion).enabled(form->os != DeviceOs::none),
            {.from = 520}));
        fields.push_back(
            form.input(tr("Notes (accessories, condition, passcode given…)"), &Device::notes).lines(3));
        return dialogPanel({.title = stored() ? tr("Edit device") : tr("Register device"),
                            .body = column(std::move(fields)).gap(14),
                            .actions = buttons(),
                            .width = 540});
    }

    // --- Whose it is ---

    Element ownerRow() {
        const auto choose = [this](const QString& owner) {
            form.set(&Device::customerId, owner);
            ownerMissing = false;
            ownerChosen = true;
        };
        return customerField({.typed = ownerText,
                              .chosen = form->customerId,
                              .choose = choose,
                              .error = ownerMissing ? tr("Choose a customer") : QString(),
                              .autofocus = !stored(),
                              .submit = form.submit});
    }

    // --- What it is ---

    Element typeChips() {
        Elements chips;
        for (const DeviceType one : allOf<DeviceType>()) {
            const auto choose = [this, one] {
                typeIsChosen = true;
                if (!stored()) form.set(&Device::os, usualOs(one));
                form.set(&Device::type, one);
            };
            chips.push_back(chip(labelOf(one), one == form->type, choose, deviceIcon(one))
                                .role(Role::radio, one == form->type)
                                .of(tr("Device type")));
        }
        return column({caption(tr("Device type")), wrap(std::move(chips))}).gap(8);
    }
    Element modelField() {
        const auto take = [this](const CatalogDevice& known) {
            form.set(&Device::brand, known.brand);
            form.set(&Device::model, known.model);
            form.set(&Device::type, known.type);
            form.set(&Device::os, known.os);
            modelMissing = false;
        };
        const QString help = DeviceCatalog::all().isEmpty()
                                 ? QString()
                                 : tr("Start typing: {brands}", {{"brands", DeviceCatalog::brandsSummary()}});
        return suggestingField(form.input(tr("Model"), &Device::model)
                                   .help(help)
                                   .autofocus(ownerGiven)
                                   .error(modelMissing ? tr("Type the device brand or model") : QString())
                                   .onChange(named),
                               [take](const QString& text) { return knownModels(text, take); });
    }
    static Choices<DeviceOs> systems() {
        Choices<DeviceOs> all;
        for (const DeviceOs one : allOf<DeviceOs>()) all.push_back({one, labelOf(one)});
        return all;
    }

    // --- Saving ---

    std::shared_ptr<const Device> stored() const override { return store->device(id); }
    bool hasTyped() const override { return form.hasTyped() || ownerChosen; }

    Task<> save() override {
        // Another computer may have deleted a customer who was just chosen.
        const auto before = stored();
        const bool chosen = !before || form->customerId != before->customerId;
        ownerMissing = form->customerId.isEmpty() || (chosen && !store->customer(form->customerId));
        modelMissing = !ownerMissing && !before && form->brand.isEmpty() && form->model.isEmpty();
        refresh();
        if (ownerMissing) co_return ownerText.focus();
        if (modelMissing) co_return form.focus(&Device::model);
        if (!form.check()) co_return;
        Device device = edited();
        if (device.os == DeviceOs::none) device.osVersion.clear();
        if (!before || device.title() != before->title()) DeviceCatalog::nameAsKnown(device);
        edit([&](AppStore& shop) { shop.upsertDevice(device); });
        leave(id);
    }

    const bool ownerGiven;
    FieldText ownerText;
    bool ownerChosen = false, ownerMissing = false, modelMissing = false, typeIsChosen = false;
    const std::function<void(const QString&)> named = [this](const QString&) {
        modelMissing = false;
        takeTypedModel(form, typeIsChosen);
    };
};

} // namespace

Task<std::optional<QString>> showDeviceDialog(DeviceRequest request) {
    const auto existing = store->device(request.deviceId);
    if (!existing && !request.deviceId.isEmpty())
        co_return snack(tr("This device was deleted.")), std::nullopt;
    const Device opened = existing ? *existing : newDevice(request.customerId);
    const auto saved = co_await ask<QString>(
        [opened](const LeaveWith<QString>& leave) { return view<DeviceDialog>(leave, opened); });
    co_return saved;
}
