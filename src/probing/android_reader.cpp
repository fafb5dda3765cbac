#include "probing/android_reader.h"

#include "models/format.h"
#include "probing/device_tools.h"

#include <QRegularExpression>
#include <cmath>

using namespace std::chrono_literals;

namespace {
using Properties = QHash<QString, QString>;

// What the phone answered, before anything is made of it.
struct Answers {
    Properties properties;
    QString battery, storage, memory, su, cycles, fullCapacity, designCapacity;
};

[[noreturn]] void unreadable() {
    throw ShownError(tr("Could not read the phone. Check that USB debugging is allowed."));
}

Task<QString> shell(QString id, QString command, ProbeCancel::Signal cancel) {
    const ToolResult result = co_await DeviceTools::run("adb", {"-s", id, "shell", command}, cancel);
    // adb's own complaint: the phone has gone, and what it said so far is only half.
    if (result.exitCode != 0 && (result.errors.startsWith("error:") || result.errors.startsWith("adb:")))
        unreadable();
    co_return result.exitCode == 0 ? result.output : QString();
}

Properties propertiesIn(const QString& text) {
    static const QRegularExpression line(R"(^\[(.+?)\]: \[(.*)\]\s*$)", QRegularExpression::MultilineOption);
    Properties found;
    for (auto matches = line.globalMatch(text); matches.hasNext();) {
        const auto match = matches.next();
        found[match.captured(1)] = match.captured(2).trimmed();
    }
    return found;
}

std::optional<qint64> number(const QString& text) {
    bool isNumber = false;
    const qint64 value = text.trimmed().toLongLong(&isNumber);
    return isNumber ? std::optional(value) : std::nullopt;
}

std::optional<qint64> numberAfter(const QString& key, const QString& text) {
    const QRegularExpression line("^\\s*" + QRegularExpression::escape(key) + R"(:\s*(-?\d+))",
                                  QRegularExpression::MultilineOption);
    return number(line.match(text).captured(1));
}

QStringList words(const QString& line) { return line.simplified().split(' ', Qt::SkipEmptyParts); }

QString firstOf(const Properties& properties, const QStringList& names) {
    for (const QString& name : names)
        if (const QString value = properties.value(name); !value.isEmpty()) return value;
    return {};
}

QString capitalised(const QString& text) { return text.left(1).toUpper() + text.mid(1); }

ReportSection deviceSection(const Properties& phone, const QString& brand, const QString& name,
                            const QString& serial) {
    const QString code = phone["ro.product.model"];
    const QString model = name == code ? name : name + " (" + code + ')';
    ReportSection section{trLater("Device"),
                          {{trLater("Model"), brandAndModel(brand, model)},
                           {trLater("Android version"),
                            QString("Android %1 (API %2)")
                                .arg(phone["ro.build.version.release"], phone["ro.build.version.sdk"])},
                           {trLater("Build"), phone["ro.build.display.id"]},
                           {trLater("Serial number"), serial},
                           {trLater("IMEI"), trLater("Dial *#06# on the phone"), RowStatus::unknown, 0}}};
    if (const QString hardware = phone["ro.boot.hardware"]; !hardware.isEmpty())
        section.rows.append({trLater("Hardware"), hardware});
    return section;
}

ReportRow conditionRow(std::optional<qint64> code) {
    static const std::array texts{trLater("Good"),         trLater("Overheat"), trLater("Dead"),
                                  trLater("Over voltage"), trLater("Failure"),  trLater("Cold")};
    const bool known = code && *code >= 2 && *code <= 7;
    return {trLater("Battery condition"), known ? texts[size_t(*code - 2)] : trLater("Unknown"),
            code == 2               ? RowStatus::normal
            : code.value_or(1) == 1 ? RowStatus::unknown
                                    : RowStatus::fail,
            3};
}

ReportSection batterySection(const QString& battery, std::optional<int> health, std::optional<qint64> cycles,
                             std::optional<qint64> full, std::optional<qint64> design) {
    ReportSection section{
        trLater("Battery"),
        {conditionRow(numberAfter("health", battery)),
         {trLater("Battery health"),
          health ? QString("%1%").arg(*health)
                 : trLater("Not exposed by this phone · check Settings › Battery"),
          batteryHealthStatus(health), 3},
         {trLater("Charge cycles"), cycles ? QString::number(*cycles) : trLater("Not exposed"),
          normalUpTo(800, cycles)}}};
    const auto addCapacity = [&](const char* label, std::optional<qint64> microAmpereHours) {
        if (microAmpereHours.value_or(0) > 0)
            section.rows.append(
                {label, QString("%1 mAh").arg(std::llround(double(*microAmpereHours) / 1000))});
    };
    addCapacity(trLater("Design capacity"), design);
    addCapacity(trLater("Actual full capacity"), full);
    if (const auto tenths = numberAfter("temperature", battery))
        section.rows.append({trLater("Temperature"), QString::number(double(*tenths) / 10, 'f', 1) + " °C",
                             normalUpTo(450, tenths), 1});
    if (const auto level = numberAfter("level", battery))
        section.rows.append({trLater("Charge level"), QString("%1%").arg(*level)});
    return section;
}

struct Partition {
    std::optional<qint64> total, available; // KiB
};

Partition dataPartition(const QString& df) {
    Partition data;
    for (const QString& line : df.split('\n')) {
        if (!line.contains("/data")) continue;
        const QStringList fields = words(line);
        data = fields.size() < 4 ? Partition() : Partition{number(fields[1]), number(fields[3])};
    }
    return data;
}

ReportSection storageSection(const Partition& data, const QString& memory) {
    static const QRegularExpression memTotal(R"(MemTotal:\s+(\d+))");
    ReportSection section{trLater("Storage and memory"), {}};
    if (data.total) section.rows.append({trLater("Data partition"), fmtBytes(double(*data.total) * 1024)});
    if (data.available && data.total.value_or(0) > 0)
        section.rows.append(freeSpaceRow(double(*data.available) * 1024, double(*data.total) * 1024));
    if (const auto ram = number(memTotal.match(memory).captured(1)))
        section.rows.append({trLater("RAM"), fmtBytes(double(*ram) * 1024)});
    return section;
}

ReportRow patchRow(const QString& patch) {
    ReportRow row{trLater("Security patch"), patch.isEmpty() ? trLater("Unknown") : patch,
                  RowStatus::unknown};
    const auto date = Time::parse(patch);
    if (!date) return row;
    const auto days = std::chrono::duration_cast<std::chrono::hours>(Time::now() - *date).count() / 24;
    row.value = trn(double(days), "{date} ({n} day old)", "{date} ({n} days old)", {{"date", patch}});
    row.status = days <= 180 ? RowStatus::normal : days <= 365 ? RowStatus::attention : RowStatus::fail;
    return row;
}

ReportRow bootloaderRow(const QString& state) {
    if (state.isEmpty()) return {trLater("Bootloader"), trLater("Unknown"), RowStatus::unknown};
    if (state == "green")
        return {trLater("Bootloader"), trLater("Locked (verified boot green)"), RowStatus::normal};
    return {trLater("Bootloader"), tr("Unlocked or modified ({state})", {{"state", state}}),
            RowStatus::attention};
}

// Older phones answer "which: not found" where newer ones say nothing: only a path to su counts.
bool isRooted(const Answers& phone) {
    return phone.su.trimmed().endsWith("/su") || phone.properties["ro.build.tags"].contains("test-keys");
}

ReportSection securitySection(const Answers& phone) {
    const bool rooted = isRooted(phone);
    return {trLater("Security"),
            {patchRow(phone.properties["ro.build.version.security_patch"]),
             bootloaderRow(phone.properties["ro.boot.verifiedbootstate"]),
             {trLater("Root"), rooted ? trLater("Root indicators found") : trLater("Not detected"),
              rooted ? RowStatus::fail : RowStatus::normal, 3},
             {trLater("Google account lock (FRP)"),
              trLater("Ask customer to remove Google account before sale/repair"), RowStatus::unknown, 0}}};
}

DeviceReport reportOf(const QString& id, const Answers& phone) {
    const Properties& properties = phone.properties;
    const QString brand = capitalised(firstOf(properties, {"ro.product.brand", "ro.product.manufacturer"}));
    const QString name =
        firstOf(properties, {"ro.product.marketname", "ro.product.vendor.marketname",
                             "ro.config.marketing_name", "ro.product.odm.marketname", "ro.product.model"});
    const QString serial = properties.value("ro.serialno").isEmpty() ? id : properties["ro.serialno"];
    const auto full = number(phone.fullCapacity), design = number(phone.designCapacity);
    auto cycles = number(phone.cycles);
    for (const char* key : {"Charge cycles", "cycle count"})
        if (!cycles) cycles = numberAfter(key, phone.battery);
    const auto health = batteryHealth(full, design);
    const Partition data = dataPartition(phone.storage);

    return {.platform = "Android",
            .id = id,
            .model = name,
            .brand = brand,
            .type = properties["ro.build.characteristics"].contains("tablet") ? DeviceType::tablet
                                                                              : DeviceType::phone,
            .os = DeviceOs::android,
            .osVersion = "Android " + properties["ro.build.version.release"],
            .serial = serial,
            .storage = data.total ? fmtBytes(double(*data.total) * 1024) : QString(),
            .batteryHealth = health,
            .cycles = cycles ? std::optional(int(*cycles)) : std::nullopt,
            .sections = {
                deviceSection(properties, brand, name, serial),
                batterySection(phone.battery, health, cycles, full, design),
                storageSection(data, phone.memory), securitySection(phone),
                partsToConfirm(trLater("Fingerprint / face unlock"),
                               trLater("Check the manufacturer's parts/service info or visually inspect"))}};
}

UsbDevice deviceIn(const QString& line) {
    static const QRegularExpression model(R"(model:(\S+))");
    const QStringList fields = words(line);
    const QString said = fields[1];
    UsbDevice device{"Android", fields[0], model.match(line).captured(1).replace('_', ' '), "offline", {}};
    if (device.name.isEmpty()) device.name = tr("Android device");
    if (said == "device")
        device.state = "ready";
    else if (said == "unauthorized") {
        device.state = said;
        device.hint = tr("Unlock the phone and tap \"Allow USB debugging\".");
    } else if (line.contains("no permissions"))
        device.hint = tr("This computer isn't allowed to use the phone. Install the USB rules for Android "
                         "phones, then reconnect the cable.");
    else
        device.hint = tr("Device is {state}. Reconnect the cable.", {{"state", said}});
    return device;
}
} // namespace

Task<QList<UsbDevice>> AndroidReader::list(ProbeCancel::Signal cancel) {
    const ToolResult result = co_await DeviceTools::run("adb", {"devices", "-l"}, cancel, 20s);
    QList<UsbDevice> devices;
    if (result.exitCode != 0) co_return devices;
    // Before its heading, adb may tell that it starts its server.
    const QStringList lines = result.output.split('\n');
    const auto isHeading = [](const QString& line) { return line.startsWith("List of devices attached"); };
    auto line = std::find_if(lines.begin(), lines.end(), isHeading);
    while (line != lines.end() && ++line != lines.end())
        if (words(*line).size() >= 2) devices += deviceIn(*line);
    co_return devices;
}

Task<DeviceReport> AndroidReader::read(QString id, ProbeCancel::Signal cancel) {
    Answers phone;
    phone.properties = propertiesIn(co_await shell(id, "getprop", cancel));
    if (phone.properties.isEmpty()) unreadable();
    const QString batteryFile = "cat /sys/class/power_supply/battery/%1 2>/dev/null";
    phone.battery = co_await shell(id, "dumpsys battery", cancel);
    phone.storage = co_await shell(id, "df -k /data", cancel);
    phone.memory = co_await shell(id, "cat /proc/meminfo", cancel);
    phone.su = co_await shell(id, "which su", cancel);
    phone.cycles = co_await shell(id, batteryFile.arg("cycle_count"), cancel);
    phone.fullCapacity = co_await shell(id, batteryFile.arg("charge_full"), cancel);
    phone.designCapacity = co_await shell(id, batteryFile.arg("charge_full_design"), cancel);

    const ToolResult state = co_await DeviceTools::run("adb", {"-s", id, "get-state"}, cancel);
    if (state.output.trimmed() != "device") unreadable();
    co_return reportOf(id, phone);
}
