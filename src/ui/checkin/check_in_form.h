#pragma once

#include "models/customer.h"
#include "models/device.h"
#include "models/job.h"
#include "ui/kit/field.h"
#include "ui/shared/picking.h"

struct CheckInDraft;

// What has been entered on the check-in page.
struct CheckInForm {
    // Starts with a customer or device that is known already, if there is one.
    CheckInForm(const QString& customerId, const QString& deviceId);

    QString customerId; // of the chosen one
    bool newCustomer = false;
    CustomerKind kind = CustomerKind::private_;
    FieldText search, name, phone, email;

    QString deviceId; // of the chosen one
    bool newDevice = true;
    DeviceType type = DeviceType::phone;
    DeviceOs os = DeviceOs::ios;
    FieldText brand, model, serial, assetTag, osVersion;

    FieldText problem;
    QString technician;
    QStringList accessories, condition; // the chips, in the order chosen
    FieldText moreAccessories, moreCondition;

    UnlockKind unlockKind = UnlockKind::notAsked;
    FieldText passcode;
    QString pattern;
    bool byPost = false;
    FieldText tracking, returnAddress;
    QList<Photo> photos;
    bool print = true;

    void pickCustomer(const QString& id);
    void startNewCustomer(); // from what was searched for
    void dropCustomer();
    void pickDevice(const QString& id);
    void addProblem(const QString& words);
    void dropRemoved(); // a customer or device that another computer has removed

    // What would be missed if the page closed. Someone who opened the page for a customer or device has only
    // entered what came after.
    bool isDirty(bool withChoices) const;

    // Passcode, pattern and photos are never part of a draft.
    bool isDraftable() const;
    CheckInDraft draft() const;
    void restore(const CheckInDraft& draft);
    void startFresh();

private:
    bool hasWords() const;
};
