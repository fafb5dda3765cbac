#pragma once

#include "models/device.h"

#include <optional>

enum class ItemKind : quint8 { service, part };
constexpr auto textsOf(ItemKind) {
    return std::array{EnumText{"service", trLater("Service")}, EnumText{"part", trLater("Part")}};
}

// An entry of the price list, with its stock.
struct PriceItem {
    QString id = newId();
    ItemKind kind = ItemKind::part;
    QString name;
    QString sku;
    QString barcode;
    QString location;                     // shelf or drawer
    std::optional<DeviceType> deviceType; // none: any device
    double price = 0;
    double cost = 0;
    bool trackStock = true;
    int stock = 0;
    int minStock = 1;
    QString supplier;
    QString notes;

    // Whole pieces; a barcode that was scanned into a quantity goes far beyond what can be counted.
    static int asStock(double pieces);
    bool stocked() const { return kind == ItemKind::part && trackStock; }
    bool lowStock() const { return stocked() && stock <= minStock; }

    template <class V> void fields(V& v);
};
