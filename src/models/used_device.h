#pragma once

#include "models/new_id.h"
#include "util/time.h"

#include <QStringList>
#include <optional>

struct AppSettings;

// A second-hand device that the shop bought from a customer, and may have sold on.
struct UsedDevice {
    QString id = newId();
    QString sellerId; // a customer
    QString deviceId;
    double price = 0;
    QString method;
    QString idDocument;               // the seller's, as noted
    std::optional<QString> signature; // a media file
    std::optional<QString> purchaseId;
    double askingPrice = 0; // 0: not set
    std::optional<QString> saleId;
    double soldPrice = 0;
    std::optional<Time> soldAt;
    QStringList returnedSales; // earlier ones that were credited in full
    QString by;
    Time boughtAt = Time::now();

    bool isSold() const { return saleId.has_value(); }
    double marginVat(double received, double taxRate) const; // in the margin of its sale

    template <class V> void fields(V& v);
};
