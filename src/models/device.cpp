#include "models/device.h"

#include "models/fields.h"

DeviceOs usualOs(DeviceType type) {
    switch (type) {
    case DeviceType::phone:
    case DeviceType::tablet: return DeviceOs::android;
    case DeviceType::laptop:
    case DeviceType::desktop: return DeviceOs::windows;
    case DeviceType::audio:
    case DeviceType::turntable:
    case DeviceType::djGear: return DeviceOs::none;
    default: return DeviceOs::other;
    }
}

QString brandAndModel(const QString& brand, const QString& model) {
    const QString maker = brand.trimmed(), name = model.trimmed();
    const bool hasBrand = name.startsWith(maker, Qt::CaseInsensitive) &&
                          (name.size() == maker.size() || !name[maker.size()].isLetterOrNumber());
    return hasBrand ? name : QString(maker + ' ' + name).trimmed();
}

QString Device::title() const {
    const QString name = brandAndModel(brand, model);
    return name.isEmpty() ? labelOf(type) : name;
}

QString Device::system() const {
    if (os == DeviceOs::none) return {};
    // Some versions are typed, or read from the device, with the system's name.
    const QString name = labelOf(os);
    return osVersion.startsWith(name, Qt::CaseInsensitive) ? osVersion
                                                           : QString(name + " " + osVersion).trimmed();
}

template <class V> void Device::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("customerId", customerId);
    v("type", type, otherwise(DeviceType::other));
    v("brand", brand);
    v("model", model);
    v("serial", serial);
    v("assetTag", assetTag);
    v("os", os);
    v("osVersion", osVersion);
    v("notes", notes);
    v("createdAt", createdAt);
}
QUELMO_FIELDS(Device)
