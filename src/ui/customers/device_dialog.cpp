#include "ui/customers/device_dialog.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "ui/checkin/match_customers.h"
#include "ui/customers/customer_dialog.h"
#include "ui/customers/edited.h"
#include "ui/customers/known_models.h"
#include "ui/frame/data_lock.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/picker.h"
#include "ui/shared/looks.h"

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

QString customerName(const QString& id) {
    const Ref<Customer> customer = store->customer(id);
    return customer ? customer->name : QString();
}

class DeviceDialog : public RecordDialog {
public:
    DeviceDialog(LeaveWith<QString> leave, const Ref<Device>& existing, const QString& customerId)
        : RecordDialog(std::move(leave))
        , isNew(!existing)
        , ownerGiven(isNew && !customerId.isEmpty())
        , opened(existing ? *existing : newDevice(customerId)) {}

private:
    Element build() override {
        Elements fields;
        if (!ownerGiven) fields.push_back(ownerRow());
        fields.push_back(typeChips());
        fields.push_back(pairOf(brandField(), modelField(), {.from = 520, .secondShare = 2}));
        fields.push_back(pairOf(input(tr("Serial number / IMEI"), serial),
                                input(tr("Asset tag / ID"), assetTag), {.from = 520}));
        fields.push_back(pairOf(systemPicker(),
                                input(tr("Version / firmware"), version).enabled(os.now != DeviceOs::none),
                                {.from = 520}));
        fields.push_back(input(tr("Notes (accessories, condition, passcode given…)"), notes).lines(3));
        return dialogPanel({.title = isNew ? tr("Register device") : tr("Edit device"),
                            .body = column(std::move(fields)).gap(14),
                            .actions = buttons(),
                            .width = 540});
    }

    // --- Whose it is ---

    Element ownerRow() {
        const auto typedName = [this](const QString& name) {
            if (name != customerName(owner.now)) owner.now.clear();
        };
        const auto search = field(tr("Customer"), ownerText)
                                .hint(tr("Name, phone or email"))
                                .icon("search")
                                .autofocus(isNew)
                                .error(ownerMissing ? tr("Choose a customer") : QString())
                                .onChange(typedName)
                                .onSubmit([this] { start(save()); });
        const auto find = [this](const QString& name) { return customersFor(name); };
        return row({column({suggestingField(search, find)}).grow(),
                    iconButton("person_add", tr("New customer"), [this] { start(addCustomer()); })})
            .across(Across::start);
    }
    std::vector<Suggestion> customersFor(const QString& name) {
        Records<Customer> found =
            name.trimmed().isEmpty() ? store->customersSorted() : matchCustomers(name, 8);
        if (found.size() > 8) found.resize(8);
        std::vector<Suggestion> all;
        for (const Ref<Customer>& one : found)
            all.push_back({customerIcon(one->kind), one->name, contactLine(*one),
                           [this, id = one->id] { chooseOwner(id); }});
        return all;
    }
    void chooseOwner(const QString& id) {
        owner.now = id;
        ownerText.set(customerName(id));
        ownerMissing = false;
        typed = true;
        refresh();
    }
    Task<> addCustomer() {
        const auto id = co_await shown(showCustomerDialog());
        if (id) chooseOwner(*id);
    }

    // --- What it is ---

    Element typeChips() {
        Elements chips;
        for (const DeviceType one : allOf<DeviceType>()) {
            const auto choose = [this, one] {
                type.now = one;
                if (isNew) os.now = usualOs(one);
                refresh();
            };
            chips.push_back(chip(labelOf(one), one == type.now, choose, deviceIcon(one))
                                .role(Role::radio, one == type.now));
        }
        return column({caption(tr("Device type")), wrap(std::move(chips))}).gap(8);
    }
    Field modelInput(const QString& label, const EditedText& text) {
        return input(label, text).onChange([this, &text](const QString&) {
            typed = typed || text.isEdited();
            modelMissing = false;
            refresh();
        });
    }
    Element brandField() { return modelInput(tr("Brand"), brand).capitals(); }
    Element modelField() {
        const auto take = [this](const CatalogDevice& known) {
            brand.now.set(known.brand);
            model.now.set(known.model);
            type.now = known.type;
            os.now = known.os;
            modelMissing = false;
            typed = true;
            refresh();
        };
        const QString help = DeviceCatalog::all().isEmpty()
                                 ? QString()
                                 : tr("Start typing: {brands}", {{"brands", DeviceCatalog::brandsSummary()}});
        return suggestingField(modelInput(tr("Model"), model)
                                   .help(help)
                                   .autofocus(ownerGiven)
                                   .error(modelMissing ? tr("Type the device brand or model") : QString()),
                               [take](const QString& text) { return knownModels(text, take); });
    }
    Element systemPicker() {
        Choices<DeviceOs> systems;
        for (const DeviceOs one : allOf<DeviceOs>()) systems.push_back({one, labelOf(one)});
        return picker(tr("Operating system"), os.now, systems, [this](DeviceOs chosen) {
            os.now = chosen;
            refresh();
        });
    }

    // --- Saving ---

    Task<> save() override {
        ownerMissing = owner.now.isEmpty();
        modelMissing = !ownerMissing && isNew && brand.now.isBlank() && model.now.isBlank();
        refresh();
        if (ownerMissing) co_return ownerText.focus();
        if (modelMissing) co_return model.now.focus();
        edit([this](AppStore& shop) { saveRecord(shop); });
        leave(opened.id);
    }
    void saveRecord(AppStore& shop) const {
        const Ref<Device> stored = shop.device(opened.id);
        Device device = stored ? *stored : opened;
        owner.saveTo(device.customerId);
        type.saveTo(device.type);
        os.saveTo(device.os);
        brand.saveTo(device.brand);
        model.saveTo(device.model);
        serial.saveTo(device.serial);
        assetTag.saveTo(device.assetTag);
        version.saveTo(device.osVersion);
        notes.saveTo(device.notes);
        if (device.os == DeviceOs::none) device.osVersion.clear();
        shop.upsertDevice(device);
    }

    const bool isNew, ownerGiven;
    const Device opened; // as it was then
    Edited<QString> owner{opened.customerId};
    FieldText ownerText{customerName(opened.customerId)};
    Edited<DeviceType> type{opened.type};
    Edited<DeviceOs> os{opened.os};
    EditedText brand{opened.brand}, model{opened.model}, serial{opened.serial}, assetTag{opened.assetTag},
        version{opened.osVersion}, notes{opened.notes};
    bool ownerMissing = false, modelMissing = false;
};

} // namespace

Task<std::optional<QString>> showDeviceDialog(DeviceRequest request) {
    const Ref<Device> existing = store->device(request.deviceId);
    const auto saved = co_await ask<QString>([=](const LeaveWith<QString>& leave) {
        return view<DeviceDialog>(leave, existing, request.customerId);
    });
    co_return saved;
}
