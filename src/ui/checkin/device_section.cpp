#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/checkin/check_in_page.h"
#include "ui/customers/known_models.h"
#include "ui/kit/choices.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/shared/looks.h"

Element CheckInPage::deviceSection() {
    const auto body =
        column({ownedDevices(), form.newDevice ? newDevice() : Element(), warrantyNotice()}).gap(14);
    return panel(stepSection(2, tr("Device"), body)).padding(22, 20).name("checkin-device");
}

Element CheckInPage::ownedDevices() {
    const auto devices = form.customerId.isEmpty() ? Records<Device>() : store->devicesOf(form.customerId);
    if (devices.empty()) return {};
    Elements all;
    for (const Ref<Device>& device : devices) {
        const bool chosen = !form.newDevice && device->id == form.deviceId;
        Press one = chip(
            device->title(), chosen, [this, id = device->id] { pickDevice(id); }, deviceIcon(device->type));
        if (all.empty()) one.focus(firstDevice);
        all.push_back(one.role(Role::radio, chosen).key(device->id));
    }
    const auto another = [this] {
        form.deviceId.clear();
        form.newDevice = true;
        form.model.focus();
        edited();
    };
    all.push_back(
        chip(tr("Another device"), form.newDevice, another, "add").role(Role::radio, form.newDevice));
    return wrap(std::move(all));
}

void CheckInPage::pickDevice(const QString& id) {
    form.pickDevice(id);
    error.clear();
    form.problem.focus();
    edited();
}

// --- A new device ---

static Element typeTiles(DeviceType now, std::function<void(DeviceType)> choose) {
    Choices<DeviceType> types;
    for (const DeviceType type : allOf<DeviceType>())
        types.push_back({type, labelOf(type), deviceIcon(type)});
    return byWidth([=](int width) {
        const double room = width / theme::textScale();
        const int columns = room < 420 ? 3 : room < 640 ? 5 : 9;
        return choiceTiles(types, now, choose, width / columns);
    });
}

Element CheckInPage::newDevice() {
    const auto take = [this](const CatalogDevice& known) {
        form.brand.set(known.brand);
        form.model.set(known.model);
        form.type = known.type;
        form.os = known.os;
        error.clear();
        form.serial.focus();
        edited();
    };
    const auto chooseType = [this](DeviceType type) {
        form.type = type;
        form.os = usualOs(type);
        edited();
    };
    const auto model = needed(tr("Model"), form.model)
                           .hint(tr("Start typing, e.g. iPhone 15"))
                           .name("checkin-model")
                           .onSubmit([this] { (form.brand.isBlank() ? form.brand : form.serial).focus(); });
    const auto brand = needed(tr("Brand"), form.brand).capitals().onSubmit([this] { form.serial.focus(); });
    const auto find = [take](const QString& typed) { return knownModels(typed, take); };
    return column({pairOf(suggestingField(model, find), brand, narrowPair), typeTiles(form.type, chooseType),
                   input(tr("Serial number / IMEI (optional)"), form.serial).onSubmit([this] {
                       form.problem.focus();
                   }),
                   moreAboutDevice()})
        .gap(14);
}

Element CheckInPage::moreAboutDevice() {
    QStringList known{form.os == DeviceOs::none ? QString() : labelOf(form.os),
                      form.assetTag.text().trimmed()};
    known.removeAll(QString());
    return expandable(tr("More details"), known.join(" · "), [this]() -> Element {
        Choices<DeviceOs> systems;
        for (const DeviceOs os : allOf<DeviceOs>()) systems.push_back({os, labelOf(os)});
        const auto choose = [this](DeviceOs os) { form.os = os, edited(); };
        const auto version =
            input(tr("Version / firmware"), form.osVersion).enabled(form.os != DeviceOs::none);
        return column({pairOf(picker(tr("Operating system"), form.os, systems, choose), version, narrowPair),
                       input(tr("Asset tag / ID"), form.assetTag)})
            .gap(14);
    });
}

// --- An earlier repair ---

Element CheckInPage::warrantyNotice() {
    if (form.newDevice || form.deviceId.isEmpty()) return {};
    const Ref<Job> earlier = store->warrantyJobFor(form.deviceId);
    if (!earlier) return {};
    const Params values{{"date", fmtDate(*store->warrantyEnd(earlier))}, {"job", earlier->number}};
    const QString notice =
        tr("Under warranty until {date} from {job}. The new job will be marked as a possible "
           "warranty return.",
           values);
    return box(row({icon("schedule", 20, theme::warning), text(notice).grow()}))
        .look({.fill = theme::at(0.12, theme::warning), .radius = 14})
        .padding(14, 12);
}
