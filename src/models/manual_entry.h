#pragma once

#include "models/new_id.h"
#include "util/time.h"

#include <optional>

// A manual in the shop's library: a stored file or a link, for a model, a brand or all devices.
struct ManualEntry {
    QString id = newId();
    QString title;
    QString brand;               // empty: every brand
    QString model;               // empty: every model
    std::optional<QString> file; // a media file
    QString url;
    Time addedAt = Time::now();

    bool isLink() const { return !file && !url.isEmpty(); }
    QString scope() const; // brand and model; empty for all devices
    bool matches(const QString& deviceBrand, const QString& deviceModel) const;

    template <class V> void fields(V& v);
};
