#pragma once

#include "models/customer.h"
#include "models/device.h"
#include "models/job.h"

#include <QStringList>
#include <optional>

// What has been entered on the check-in page.
struct CheckInDraft {
    // Starts with a customer or device that is known already, or goes on from what was kept.
    static CheckInDraft startedFor(const QString& customerId, const QString& deviceId,
                                   const std::optional<CheckInDraft>& kept);

    QString customerId; // of the chosen one
    bool newCustomer = false;
    CustomerKind kind = CustomerKind::private_;
    QString name, phone, email;

    QString deviceId; // of the chosen one
    DeviceType type = DeviceType::phone;
    DeviceOs os = DeviceOs::ios;
    QString brand, model, serial, assetTag, osVersion;

    QString problem, technician;
    QStringList accessories, condition; // the chips, in the order chosen
    QString moreAccessories, moreCondition;

    // Not kept when the check-in is interrupted; the passcode and the photos aren't even here.
    bool newDevice = true, byPost = false, print = true;
    UnlockKind unlockKind = UnlockKind::notAsked;
    QString pattern, tracking, returnAddress;

    // When and where it was kept: only on that computer is it offered again.
    std::optional<Time> at;
    QString computer;

    void pickCustomer(const QString& id);
    void startNewCustomer(const QString& searched);
    void dropCustomer();
    void pickDevice(const QString& id);
    void addProblem(const QString& words);
    void startFresh();

    bool hasWords() const;
    bool isWorthKeeping() const { return !customerId.isEmpty() || !deviceId.isEmpty() || hasWords(); }

    template <class V> void fields(V& v);
};

// What an interrupted check-in is continued from. It lies among the shop's settings and never holds a secret.
// One older than a day is forgotten.
std::optional<CheckInDraft> keptDraft();
void keepDraft(CheckInDraft draft);
void forgetDraft();
