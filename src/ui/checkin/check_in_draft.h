#pragma once

#include "models/customer.h"
#include "models/device.h"

#include <QStringList>
#include <optional>

// What an interrupted check-in is continued from. It lies among the shop's settings and never holds a secret.
struct CheckInDraft {
    std::optional<Time> at;
    QString computer; // where it was typed: only there is it offered again
    std::optional<QString> customerId;
    bool newCustomer = false;
    std::optional<CustomerKind> kind;
    QString name, phone, email;
    std::optional<QString> deviceId;
    std::optional<DeviceType> type;
    std::optional<DeviceOs> os;
    QString brand, model, serial, assetTag, osVersion;
    QString problem, technician;
    QStringList accessories;
    QString moreAccessories;
    QStringList condition;
    QString moreCondition;

    template <class V> void fields(V& v);
};

// This computer's own draft. One older than a day is forgotten.
std::optional<CheckInDraft> keptDraft();
void keepDraft(CheckInDraft draft);
void forgetDraft();
