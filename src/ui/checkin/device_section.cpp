#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/checkin/check_in_page.h"
#include "ui/kit/choices.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/shared/looks.h"
#include "ui/shop/known_models.h"

Element CheckInPage::deviceSection() {
    const auto body =
        column({ownedDevices(), form->newDevice ? newDevice() : Element(), warrantyNotice()}).gap(14);
    return panel(stepSection(2, tr("Device"), body)).padding(22, 20).name("checkin-device");
}

Element CheckInPage::ownedDevices() {
    const auto devices = form->customerId.isEmpty() ? Records<Device>() : store->devicesOf(form->customerId);
    if (devices.empty()) return {};
    Elements all;
    for (const Ref<Device>& device : devices) {
        const bool chosen = !form->newDevice && device->id == form->deviceId;
        Press one = chip(
            device->title(), chosen, [this, id = device->id] { pickDevice(id); }, deviceIcon(device->type));
        if (all.empty()) one.focus(firstDevice);
        all.push_back(one.role(Role::radio, chosen).key(device->id));
    }
    const auto another = [this] {
        form.set(&CheckInDraft::deviceId, {});
        form.set(&CheckInDraft::newDevice, true);
        form.focus(&CheckInDraft::model);
    };
    all.push_back(
        chip(tr("Another device"), form->newDevice, another, "add").role(Role::radio, form->newDevice));
    return wrap(std::move(all));
}

void CheckInPage::pickDevice(const QString& id) {
    error.clear();
    form.change([&](CheckInDraft& now) { now.pickDevice(id); });
    form.focus(&CheckInDraft::problem);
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
        error.clear();
        form.change([&](CheckInDraft& now) {
            now.brand = known.brand, now.model = known.model;
            now.type = known.type, now.os = known.os;
        });
        form.focus(&CheckInDraft::serial);
    };
    const auto chooseType = [this](DeviceType type) {
        typeIsChosen = true;
        form.set(&CheckInDraft::type, type);
        form.set(&CheckInDraft::os, usualOs(type));
    };
    const auto named = [this](const QString&) { takeTypedModel(form, typeIsChosen); };
    const auto model =
        needed(tr("Model"), &CheckInDraft::model)
            .onChange(named)
            .hint(tr("Start typing, e.g. iPhone 15"))
            .name("checkin-model")
            .onSubmit(
                [this] { form.focus(form->brand.isEmpty() ? &CheckInDraft::brand : &CheckInDraft::serial); });
    const auto brand = needed(tr("Brand"), &CheckInDraft::brand).capitals().onChange(named).onSubmit([this] {
        form.focus(&CheckInDraft::serial);
    });
    const auto find = [take](const QString& typed) { return knownModels(typed, take); };
    return column({pairOf(suggestingField(model, find), brand, narrowPair), typeTiles(form->type, chooseType),
                   form.input(tr("Serial number / IMEI (optional)"), &CheckInDraft::serial).onSubmit([this] {
                       form.focus(&CheckInDraft::problem);
                   }),
                   moreAboutDevice()})
        .gap(14);
}

Element CheckInPage::moreAboutDevice() {
    QStringList known{form->os == DeviceOs::none ? QString() : labelOf(form->os), form->assetTag};
    known.removeAll(QString());
    return expandable(tr("More details"), known.join(" · "), [this]() -> Element {
        Choices<DeviceOs> systems;
        for (const DeviceOs os : allOf<DeviceOs>()) systems.push_back({os, labelOf(os)});
        const auto version = form.input(tr("Version / firmware"), &CheckInDraft::osVersion)
                                 .enabled(form->os != DeviceOs::none);
        return column({pairOf(form.picker(tr("Operating system"), &CheckInDraft::os, systems), version,
                              narrowPair),
                       form.input(tr("Asset tag / ID"), &CheckInDraft::assetTag)})
            .gap(14);
    });
}

// --- An earlier repair ---

Element CheckInPage::warrantyNotice() {
    if (form->newDevice || form->deviceId.isEmpty()) return {};
    const Ref<Job> earlier = store->warrantyJobFor(form->deviceId);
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
