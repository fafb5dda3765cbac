#pragma once

#include "models/device.h"
#include "models/job.h"
#include "models/settings.h"

// What the European repair information form says about a job: a written offer that binds the shop for at
// least 30 days.

struct RepairFormRow {
    QString key;    // stays the same in every language
    QString number; // printed in front
    QString label, value;
    bool missing = false; // the form must say it, and it isn't known yet
};

struct RepairFormData {
    Time issued, validUntil;
    QString customerName;
    QList<RepairFormRow> repairer, service;

    QList<RepairFormRow> rows() const { return repairer + service; }
    QStringList missing() const; // labels
};

RepairFormData repairFormData(const Job& job, const AppSettings& settings, const QString& customerName,
                              const Device* device);
// First fills in what follows from the job; saving it is up to the caller.
RepairFormData prefillRepairForm(Job& job, const AppSettings& settings, const QString& customerName,
                                 const Device* device);
// Days from today to the promised one, at least 1.
std::optional<int> formDaysFromPromise(const Job& job);
QString repairFormNotice(const AppSettings& settings, const RepairFormData& form);
// Whether the shop is in the EU or the EEA, where the form can be given.
bool usesRepairForm(const AppSettings& settings);
