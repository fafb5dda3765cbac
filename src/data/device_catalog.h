#pragma once

#include "models/device.h"

#include <QByteArray>
#include <QJsonObject>
#include <QList>
#include <optional>

// A model that the catalog knows.
struct CatalogDevice {
    QString brand;
    QString model;
    DeviceType type = DeviceType::other;
    DeviceOs os = DeviceOs::other;
    int year = 0;
    double screen = 0;          // inches; 0 for a device without a screen, or one of unknown size
    std::optional<int> battery; // mAh

    // Throws when the year, the screen or the battery is no number.
    static CatalogDevice fromJson(const QJsonObject& json);

    // "2023 · 6.1″ · 3349 mAh"
    QString specs() const;
};

// The known device models, suggested while staff type a device. Read from assets/catalog/devices.json, one
// model a line: to add one, copy a line.
class DeviceCatalog {
public:
    // Reads the catalog ahead, on any thread; otherwise its first use does. A catalog that can't be read
    // stays empty: nothing is suggested then.
    static void load();
    static const QList<CatalogDevice>& all();

    // At most 12 models that hold every word of the query, the best first.
    static QList<CatalogDevice> search(const QString& query);
    static std::optional<CatalogDevice> forDevice(const Device& device);
    // The one that somebody typed exactly, with or without its maker; none when several makers have such a
    // model.
    static std::optional<CatalogDevice> named(const QString& brand, const QString& model);
    static void nameAsKnown(Device& device); // when it is typed like one of them
    static QString brandsSummary();

    // Every model of a catalog's text, or none when any of them can't be read.
    static QList<CatalogDevice> read(const QByteArray& json);
};
