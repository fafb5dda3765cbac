#pragma once

#include "models/enum_texts.h"
#include "models/new_id.h"
#include "util/time.h"

enum class DeviceType : quint8 {
    phone,
    tablet,
    laptop,
    desktop,
    audio,
    turntable,
    djGear,
    console,
    wearable,
    camera,
    drone,
    scooter,
    other
};
constexpr auto textsOf(DeviceType) {
    return std::array{EnumText{"phone", trLater("Phone\4device")},
                      EnumText{"tablet", trLater("Tablet")},
                      EnumText{"laptop", trLater("Laptop")},
                      EnumText{"desktop", trLater("Desktop / all-in-one")},
                      EnumText{"audio", trLater("Amplifier / hi-fi")},
                      EnumText{"turntable", trLater("Turntable")},
                      EnumText{"djGear", trLater("DJ equipment")},
                      EnumText{"console", trLater("Games console")},
                      EnumText{"wearable", trLater("Wearable")},
                      EnumText{"camera", trLater("Camera / lens")},
                      EnumText{"drone", trLater("Drone")},
                      EnumText{"scooter", trLater("E-scooter / e-bike")},
                      EnumText{"other", trLater("Other")}};
}

enum class DeviceOs : quint8 { windows, macos, android, ios, ipados, linux, chromeos, other, none };
constexpr auto textsOf(DeviceOs) {
    return std::array{
        EnumText{"windows", trLater("Windows")},   EnumText{"macos", trLater("macOS")},
        EnumText{"android", trLater("Android")},   EnumText{"ios", trLater("iOS")},
        EnumText{"ipados", trLater("iPadOS")},     EnumText{"linux", trLater("Linux")},
        EnumText{"chromeos", trLater("ChromeOS")}, EnumText{"other", trLater("Other / firmware")},
        EnumText{"none", trLater("None")}};
}

// What devices of a type mostly run.
DeviceOs usualOs(DeviceType type);

// Brand and model, as people say it: a model may have been typed with its brand.
QString brandAndModel(const QString& brand, const QString& model);

// A device that belongs to a customer.
struct Device {
    QString id = newId();
    QString customerId;
    DeviceType type = DeviceType::laptop;
    QString brand;
    QString model;
    QString serial;
    QString assetTag; // the customer's own
    DeviceOs os = DeviceOs::none;
    QString osVersion;
    QString notes;
    Time createdAt = Time::now();

    QString title() const;
    QString system() const; // iOS 17.4; empty without an operating system

    template <class V> void fields(V& v);
};
