/*
 * Lists, pairs and reads Apple devices by running the libimobiledevice tools and interpreting what
 * they print. Reading has two stages: the coroutines first gather raw answers into Answers, then
 * reportOf builds the report from them without asking the device again. A question that fails
 * leaves its map empty, and the section builders show this as unknown or leave the row out. Only
 * the general device answer is indispensable, together with the device still being on the cable at
 * the end.
 */
#include "probing/ios_reader.h"

#include "models/format.h"
#include "probing/device_tools.h"
#include "probing/property_list.h"

#include <cmath>

using namespace std::chrono_literals;

namespace {
// What the device answered, before anything is made of it.
struct Answers {
    // Each map holds the answer to a separate question. Only an empty device map stops the
    // reading; the others may stay empty.
    QVariantMap device, disk, charge, findMy, gauge;
};

// Picks the advice by words in the tool's own message, compared with case. Anything unrecognised,
// a timeout included, gets the general advice to unlock and trust.
QString pairHint(const QString& said) {
    if (said.contains("passcode")) return tr("Unlock the device with its passcode, then tap Trust.");
    if (said.contains("denied"))
        return tr("Trust was denied on the device. Unplug, reconnect and tap Trust.");
    return tr("Unlock the device and tap \"Trust This Computer\" when asked.");
}

// Without a domain the tool gives the device's general values. A failed run returns an empty map
// instead of an error, so one refused domain doesn't end the whole reading.
Task<QVariantMap> info(QString udid, QString domain, ProbeCancel::Signal cancel) {
    QStringList arguments{"-u", udid};
    if (!domain.isEmpty()) arguments << "-q" << domain;
    const ToolResult result = co_await DeviceTools::run("ideviceinfo", arguments << "-x", cancel);
    co_return result.exitCode == 0 ? parsePlistDict(result.output) : QVariantMap();
}

// The battery's own gauge; older systems tell it elsewhere.
Task<QVariantMap> batteryGauge(QString udid, ProbeCancel::Signal cancel) {
    // Capturing by reference works because udid and cancel live in this coroutine's frame, which
    // outlasts both awaited runs.
    const auto ask = [&](const QStringList& question) {
        return DeviceTools::run("idevicediagnostics", QStringList{"-u", udid} + question, cancel);
    };
    const ToolResult registry = co_await ask({"ioregentry", "AppleSmartBattery"});
    // The exit code isn't looked at: an answer without a filled "IORegistry" entry is enough to
    // move on to the second question.
    const QVariantMap battery = parsePlistDict(registry.output)["IORegistry"].toMap();
    if (!battery.isEmpty()) co_return battery;
    const ToolResult diagnostics = co_await ask({"diagnostics", "GasGauge"});
    co_return parsePlistDict(diagnostics.output)["GasGauge"].toMap();
}

// The devices on a cable, not those that answer over the network.
QStringList udidsIn(const QString& listing) {
    // The first word of a line is the UDID: "X1 (USB)" gives "X1", while "X1 (Network)" is passed
    // over. A device listed both ways therefore stays in through its cable line. Blank lines are
    // skipped and repeats removed.
    QStringList udids;
    for (const QString& line : listing.split('\n'))
        if (const QString udid = line.trimmed().section(' ', 0, 0);
            !udid.isEmpty() && !line.contains("(Network)"))
            udids += udid;
    udids.removeDuplicates();
    return udids;
}

// Accepts integers, fractions and digits in text. A double is rounded, so 12.6 gives 13; its text
// would not parse as a whole number. A missing value turns into empty text and gives nothing,
// which keeps "not told" apart from zero.
std::optional<qint64> whole(const QVariant& value) {
    if (value.typeId() == QMetaType::LongLong) return value.toLongLong();
    if (value.typeId() == QMetaType::Double) return std::llround(value.toDouble());
    bool isNumber = false;
    const qint64 number = value.toString().toLongLong(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

// The order of the keys is the order of preference. A key that is missing or holds no number is
// passed over, but a zero counts as found.
std::optional<qint64> firstWhole(const QVariantMap& from, const QStringList& keys) {
    for (const QString& key : keys)
        if (const auto number = whole(from[key])) return number;
    return {};
}

// A missing value becomes an empty string, which the callers test for.
QString text(const QVariant& value) { return value.toString().trimmed(); }

// The size on the box.
qint64 nominalGb(qint64 bytes) {
    // Counts in decimal gigabytes and takes the first size that fits, with 2 % to spare. 130 GB
    // divided by 1.02 is about 127.5 and so gives 128; without the margin it would give 256.
    // Beyond the largest size the figure is just rounded.
    const double gigabytes = double(bytes) / 1e9;
    for (const int size : {8, 16, 32, 64, 128, 256, 512, 1024, 2048})
        if (gigabytes / 1.02 <= size) return size;
    return std::llround(gigabytes);
}

ReportRow salesTypeRow(const QString& modelNumber) {
    const auto row = [](const QString& type, RowStatus status) {
        return ReportRow{trLater("Sales type"), type, status};
    };
    // Only the first character decides, in either case. An empty model number is mapped to 0
    // first, because it has no first character to read.
    switch (modelNumber.isEmpty() ? 0 : modelNumber[0].toUpper().unicode()) {
    case 0: return row(trLater("Unknown"), RowStatus::unknown);
    case 'M': return row(trLater("Retail (new)"), RowStatus::normal);
    case 'F': return row(trLater("Refurbished by Apple"), RowStatus::attention);
    case 'N': return row(trLater("Replacement unit (Apple service)"), RowStatus::attention);
    case 'P': return row(trLater("Personalised / engraved"), RowStatus::normal);
    case '3': return row(trLater("Demo unit"), RowStatus::attention);
    default: return row(tr("Other ({model})", {{"model", modelNumber}}), RowStatus::unknown);
    }
}

// Adds the row when there is something to tell.
void addKnown(ReportSection& section, const char* label, const QVariant& value) {
    if (const QString known = text(value); !known.isEmpty()) section.rows.append({label, known});
}

// Most of these rows keep the default info status, so they weigh nothing in the scan; the sales
// type is graded. The optional identifiers are left out when the device doesn't give them, while
// the model, name, version and serial rows are always present.
ReportSection deviceSection(const QVariantMap& device, const QString& name, const QString& system,
                            const QString& udid) {
    const QString modelNumber = text(device["ModelNumber"]);
    ReportSection section{
        trLater("Device"),
        {{trLater("Model"), name + " (" + text(device["ProductType"]) + ')'},
         {trLater("Device name"), text(device["DeviceName"])},
         {trLater("iOS version"),
          QString("%1 %2 (%3)").arg(system, text(device["ProductVersion"]), text(device["BuildVersion"]))},
         {trLater("Serial number"), text(device["SerialNumber"])}}};
    addKnown(section, trLater("IMEI"), device["InternationalMobileEquipmentIdentity"]);
    addKnown(section, trLater("IMEI 2"), device["InternationalMobileEquipmentIdentity2"]);
    // Joins the model number and the region into one text; if both are missing, the row stays with
    // an empty value.
    section.rows.append({trLater("Sales model"), (modelNumber + text(device["RegionInfo"])).trimmed()});
    section.rows.append(salesTypeRow(modelNumber));
    addKnown(section, trLater("Baseband"), device["BasebandVersion"]);
    addKnown(section, trLater("Wi-Fi address"), device["WiFiAddress"]);
    addKnown(section, trLater("Bluetooth address"), device["BluetoothAddress"]);
    section.rows.append({trLater("UDID"), udid});
    return section;
}

struct Battery {
    // Members are initialised in the order of their declaration, not of this list. Health is
    // computed from full and design, so it must stay declared after them.
    explicit Battery(const QVariantMap& gauge)
        : design(whole(gauge["DesignCapacity"]))
        , full(firstWhole(gauge, {"NominalChargeCapacity", "AppleRawMaxCapacity", "FullChargeCapacity"}))
        , cycles(whole(gauge["CycleCount"]))
        , health(batteryHealth(full, design)) {}
    std::optional<qint64> design, full, cycles; // capacities in mAh
    std::optional<int> health;
};

// Health and charge cycles always get a row, marked unknown when there is no reading, so that the
// gap shows up in the verdict. The rows after them appear only when there is a value. Health
// weighs 3, more than the default 2.
ReportSection batterySection(const Battery& battery, const QVariantMap& gauge, const QVariantMap& charge) {
    ReportSection section{
        trLater("Battery"),
        {{trLater("Battery health"),
          battery.health ? QString("%1%").arg(*battery.health) : trLater("Not reported by this device"),
          batteryHealthStatus(battery.health), 3},
         {trLater("Charge cycles"),
          battery.cycles ? QString::number(*battery.cycles) : trLater("Not reported"),
          normalUpTo(1000, battery.cycles)}}};
    if (battery.design)
        section.rows.append({trLater("Design capacity"), QString("%1 mAh").arg(*battery.design)});
    if (battery.full)
        section.rows.append({trLater("Actual full capacity"), QString("%1 mAh").arg(*battery.full)});
    // The reading is in hundredths of a degree: 2950 is shown as 29.5 °C. The limit of 4500 is
    // compared with the raw reading and so means 45 °C.
    if (const auto hundredths = whole(gauge["Temperature"]))
        section.rows.append({trLater("Temperature"),
                             QString::number(double(*hundredths) / 100, 'f', 1) + " °C",
                             normalUpTo(4500, hundredths), 1});
    // The battery domain's level comes first; the gauge's own figure is used only when that one is
    // missing.
    auto level = whole(charge["BatteryCurrentCapacity"]);
    if (!level) level = whole(gauge["CurrentCapacity"]);
    if (level)
        section.rows.append({trLater("Charge level"), charge["BatteryIsCharging"] == true
                                                          ? tr("{n}% (charging)", {{"n", *level}})
                                                          : QString("%1%").arg(*level)});
    addKnown(section, trLater("Battery serial"), gauge["Serial"]);
    return section;
}

ReportSection storageSection(std::optional<qint64> total, std::optional<qint64> available) {
    ReportSection section{trLater("Storage"),
                          {{trLater("Capacity"),
                            total ? QString("%1 GB (%2)").arg(nominalGb(*total)).arg(fmtBytes(double(*total)))
                                  : trLater("Unknown")}}};
    // freeSpaceRow divides by the total, so a missing or zero capacity must not reach it.
    if (available && total.value_or(0) > 0)
        section.rows.append(freeSpaceRow(double(*available), double(*total)));
    return section;
}

ReportSection securitySection(const QVariantMap& device, const QVariantMap& findMy) {
    const QString activation = text(device["ActivationState"]);
    // Kept as variants because there are three cases: yes, no and not told. Turned into a bool, a
    // missing answer would read as false, and an unread Activation Lock would be reported as off.
    const QVariant lock = findMy["IsAssociated"], passcode = device["PasswordProtected"];
    // An activation state other than "Activated" is shown in the device's own words and needs
    // attention; an empty one is unknown. The passcode row is for information only and has no
    // grade.
    return {
        trLater("Activation and security"),
        {{trLater("Activation"),
          activation.isEmpty()        ? trLater("Unknown")
          : activation == "Activated" ? trLater("Activated")
                                      : activation,
          activation == "Activated" ? RowStatus::normal
          : activation.isEmpty()    ? RowStatus::unknown
                                    : RowStatus::attention,
          3},
         !lock.isValid() ? ReportRow{trLater("Find My (Activation Lock)"),
                                     trLater("Could not read · check Settings"), RowStatus::unknown}
         : lock == true
             ? ReportRow{trLater("Find My (Activation Lock)"),
                         trLater("On · ask customer to sign out before sale/repair"), RowStatus::attention}
             : ReportRow{trLater("Find My (Activation Lock)"), trLater("Off"), RowStatus::normal},
         {trLater("Passcode set"), passcode == true    ? trLater("Yes")
                                   : passcode == false ? trLater("No")
                                                       : trLater("Unknown")}}};
}

// Makes the report from the answers alone. The time isn't set here, so it takes its default: the
// moment the report is put together, after all questions were answered.
DeviceReport reportOf(const QString& udid, const Answers& said) {
    const QString deviceClass = text(said.device["DeviceClass"]);
    const bool iPad = deviceClass.toLower() == "ipad", watch = deviceClass.toLower() == "watch";
    const QString name = appleModelName(text(said.device["ProductType"]), deviceClass);
    const QString system = iPad ? "iPadOS" : "iOS";
    // Read once for both the storage field and the storage section, so the two agree on the
    // nominal size.
    const auto total = whole(said.disk["TotalDiskCapacity"]);
    // Likewise shared: the report's health and cycle fields and the battery section take their
    // figures from this one object.
    const Battery battery(said.gauge);
    return {.platform = "iOS",
            .id = udid,
            .model = name,
            .brand = "Apple",
            .type = iPad    ? DeviceType::tablet
                    : watch ? DeviceType::wearable
                            : DeviceType::phone,
            .os = iPad ? DeviceOs::ipados : DeviceOs::ios,
            .osVersion = system + ' ' + text(said.device["ProductVersion"]),
            .serial = text(said.device["SerialNumber"]),
            .imei = text(said.device["InternationalMobileEquipmentIdentity"]),
            .storage = total ? QString("%1 GB").arg(nominalGb(*total)) : QString(),
            .batteryHealth = battery.health,
            .cycles = battery.cycles ? std::optional(int(*battery.cycles)) : std::nullopt,
            .sections = {
                deviceSection(said.device, name, system, udid),
                batterySection(battery, said.gauge, said.charge),
                storageSection(total, whole(said.disk["TotalDataAvailable"])),
                securitySection(said.device, said.findMy),
                partsToConfirm(trLater("Face ID / Touch ID"),
                               trLater("Check Settings › General › About › Parts and Service History"))}};
}

// Asks for the name and then whether the pairing is valid. Neither failure drops the device:
// without a name it gets a general one, and without a valid pairing it is listed in state "pair"
// with advice.
Task<UsbDevice> deviceWith(QString udid, ProbeCancel::Signal cancel) {
    const ToolResult named = co_await DeviceTools::run("idevice_id", {udid}, cancel);
    const ToolResult validated = co_await DeviceTools::run("idevicepair", {"-u", udid, "validate"}, cancel);
    const QString name = named.exitCode == 0 ? named.output.trimmed() : QString();
    // Looks through both output and errors, since either may hold the tool's message. The same
    // text then supplies the hint.
    const bool paired = validated.all().contains("SUCCESS");
    co_return UsbDevice{"iOS", udid, name.isEmpty() ? "iPhone / iPad" : name, paired ? "ready" : "pair",
                        paired ? QString() : pairHint(validated.all())};
}
} // namespace

// Devices are asked one after another, so the waiting times add up. When the Apple USB service
// can't be reached, the list holds one entry with an empty id that explains why; other failures
// give an empty list.
Task<QList<UsbDevice>> IosReader::list(ProbeCancel::Signal cancel) {
    const ToolResult listing = co_await DeviceTools::run("idevice_id", {"-l"}, cancel);
    QList<UsbDevice> devices;
    if (listing.exitCode == 0)
        for (const QString& udid : udidsIn(listing.output)) devices += co_await deviceWith(udid, cancel);
    else if (listing.all().contains("Unable to retrieve device list"))
        devices += {"iOS",
                    {},
                    tr("Apple devices unavailable"),
                    "offline",
                    tr("The Apple USB service isn't running. It starts when an iPhone or iPad is plugged in. "
                       "If it doesn't, restart this computer.")};
    co_return devices;
}

Task<PairResult> IosReader::pair(QString udid, ProbeCancel::Signal cancel) {
    // Waits up to 60 seconds instead of the usual 40. A timeout comes back as a result without
    // "SUCCESS" and so ends in the general hint, not in an exception.
    const ToolResult result = co_await DeviceTools::run("idevicepair", {"-u", udid, "pair"}, cancel, 60s);
    if (result.all().contains("SUCCESS")) co_return PairResult{true, tr("Paired")};
    co_return PairResult{false, pairHint(result.all())};
}

Task<DeviceReport> IosReader::read(QString udid, ProbeCancel::Signal cancel) {
    Answers said;
    said.device = co_await info(udid, {}, cancel);
    // Without the general answer the report can't be made, so the remaining questions are spared.
    if (!said.device.isEmpty()) {
        said.disk = co_await info(udid, "com.apple.disk_usage", cancel);
        said.charge = co_await info(udid, "com.apple.mobile.battery", cancel);
        said.findMy = co_await info(udid, "com.apple.fmip", cancel);
        said.gauge = co_await batteryGauge(udid, cancel);
    }
    // A device that has left meanwhile told only half.
    const ToolResult listing = co_await DeviceTools::run("idevice_id", {"-l"}, cancel);
    // The listing has to come after the last question. If the cable is pulled halfway, the later
    // maps are merely empty and would pass for values the device doesn't report; the missing UDID
    // turns that into an error.
    if (said.device.isEmpty() || !udidsIn(listing.output).contains(udid))
        throw ShownError(tr("Could not read the device. Unlock it, tap Trust, and try again."));
    co_return reportOf(udid, said);
}
