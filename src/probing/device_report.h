#pragma once

#include "models/device.h"
#include "models/scan_result.h"

// A phone that can be seen on a cable.
struct UsbDevice {
    QString platform; // Android or iOS
    QString id;       // empty when it only says why Apple's devices can't be seen
    QString name;
    QString state; // ready, unauthorized, offline, or pair
    QString hint;  // what to do about it, translated
};

enum class RowStatus : quint8 { normal, attention, fail, unknown, info };
constexpr auto textsOf(RowStatus) {
    return std::array{EnumText{"normal", trLater("Normal")}, EnumText{"attention", trLater("Attention")},
                      EnumText{"fail", trLater("Problem")}, EnumText{"unknown", trLater("Not checked")},
                      EnumText{"info", ""}};
}

struct ReportRow {
    QString label; // English
    QString value;
    RowStatus status = RowStatus::info;
    int weight = 2;       // in the health score
    bool confirm = false; // a part that somebody looks at on the phone
};

struct ReportSection {
    QString title; // English
    QList<ReportRow> rows;
};

// What a phone told about itself.
struct DeviceReport {
    QString platform;
    QString id;
    QString model;
    QString brand;
    DeviceType type = DeviceType::phone;
    DeviceOs os = DeviceOs::android;
    QString osVersion;
    QString serial;
    QString imei;
    QString storage;
    std::optional<int> batteryHealth; // percent
    std::optional<int> cycles;
    QList<ReportSection> sections;
    Time at = Time::now();

    QList<ReportRow> rows() const;
    int problems() const { return count(RowStatus::fail); }
    int attention() const { return count(RowStatus::attention); }
    QString verdict() const;
    OrderedMap<QString> profile() const;
    QString fileStem() const; // names its files

    QList<CheckResult> toChecks() const;
    ScanResult toScan() const;

private:
    int count(RowStatus status) const;
};

// Of a battery's capacity: 80 % and more is normal, less than 70 % a problem.
RowStatus batteryHealthStatus(std::optional<int> percent);
std::optional<int> batteryHealth(std::optional<qint64> fullCapacity, std::optional<qint64> designCapacity);
// Normal up to the limit; unknown without a value.
RowStatus normalUpTo(qint64 limit, std::optional<qint64> value);
ReportRow freeSpaceRow(double available, double total); // bytes
// The parts to look at on the phone; the one that opens it is named differently.
ReportSection partsToConfirm(const QString& unlocking, const QString& howTo);
