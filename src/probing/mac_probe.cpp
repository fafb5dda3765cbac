#include "probing/mac_probe.h"

#include "models/format.h"
#include "models/json_value.h"
#include "probing/outside_program.h"

#include <QElapsedTimer>
#include <QHostInfo>
#include <QRegularExpression>
#include <QTimer>
#include <cmath>

using namespace std::chrono_literals;

namespace {

// What the system tools printed.
struct Answers {
    QString profiler, version, build, bootTime, fileVault, firewall, gatekeeper, integrity, memory, thermal;
};

enum class Heard : quint8 { output, errorsToo };

// Empty when there is no answer, whatever the reason.
Task<QString> said(QString program, QStringList arguments, Heard heard = Heard::output,
                   std::chrono::seconds patience = 30s) {
    try {
        const ProgramEnd end = co_await runOutside({program, arguments, patience, {}});
        if (end.timedOut) co_return QString();
        co_return (heard == Heard::output ? end.output : end.output + '\n' + end.errors).trimmed();
    } catch (const NotStarted&) {
        co_return QString();
    }
}

Task<Answers> askAll() {
    // All at once: the first alone takes many seconds.
    auto profiler =
        said("/usr/sbin/system_profiler",
             {"SPHardwareDataType", "SPPowerDataType", "SPStorageDataType", "-json"}, Heard::output, 120s);
    auto version = said("/usr/bin/sw_vers", {"-productVersion"});
    auto build = said("/usr/bin/sw_vers", {"-buildVersion"});
    auto bootTime = said("/usr/sbin/sysctl", {"-n", "kern.boottime"});
    auto fileVault = said("/usr/bin/fdesetup", {"status"}, Heard::errorsToo);
    auto firewall =
        said("/usr/libexec/ApplicationFirewall/socketfilterfw", {"--getglobalstate"}, Heard::errorsToo);
    auto gatekeeper = said("/usr/sbin/spctl", {"--status"}, Heard::errorsToo);
    auto integrity = said("/usr/bin/csrutil", {"status"}, Heard::errorsToo);
    auto memory = said("/usr/bin/memory_pressure", {}, Heard::errorsToo);
    auto thermal = said("/usr/bin/pmset", {"-g", "therm"}, Heard::errorsToo);
    Answers answers;
    answers.profiler = co_await profiler;
    answers.version = co_await version;
    answers.build = co_await build;
    answers.bootTime = co_await bootTime;
    answers.fileVault = co_await fileVault;
    answers.firewall = co_await firewall;
    answers.gatekeeper = co_await gatekeeper;
    answers.integrity = co_await integrity;
    answers.memory = co_await memory;
    answers.thermal = co_await thermal;
    co_return answers;
}

CheckResult check(const QString& id, const char* category, const QString& label, CheckStatus status,
                  const QString& detail, int weight = 2) {
    return {"a." + id, category, label, status, detail, status == CheckStatus::info ? 0 : weight, true};
}

CheckStatus passIf(bool good) { return good ? CheckStatus::pass : CheckStatus::warn; }

std::optional<double> numberIn(JsonValue value) {
    bool isNumber = false;
    const double number =
        value.isNumber() ? value.number() : value.text().remove('%').trimmed().toDouble(&isNumber);
    return value.isNumber() || isNumber ? std::optional(number) : std::nullopt;
}

std::optional<int> numberAfter(const char* pattern, const QString& text) {
    const auto match = QRegularExpression(pattern).match(text);
    return match.hasMatch() ? std::optional(match.captured(1).toInt()) : std::nullopt;
}

QString percent(double number) { return QString::number(number, 'f', 0) + '%'; }

// The profiler gives one thing alone or a list of them.
QList<JsonValue> objectsIn(JsonValue value) {
    if (value.isObject()) return {value};
    QList<JsonValue> objects;
    if (value.isList())
        for (const JsonValue element : value.list())
            if (element.isObject()) objects += element;
    return objects;
}

// Wherever it stands.
JsonValue findKey(JsonValue in, std::string_view key) {
    if (in.isObject()) {
        if (const JsonValue found = in[key]; !found.isNull()) return found;
        for (const auto& member : in.object())
            if (const JsonValue found = findKey(JsonValue(member.value), key); !found.isNull()) return found;
    }
    if (in.isList())
        for (const JsonValue element : in.list())
            if (const JsonValue found = findKey(element, key); !found.isNull()) return found;
    return {};
}

QString firstText(JsonValue object, std::initializer_list<const char*> keys) {
    for (const char* key : keys)
        if (const QString text = object[key].text().trimmed(); !text.isEmpty()) return text;
    return {};
}

// Reads the answers one after the other into a profile of the computer and its checks.
class MacProbe {
public:
    explicit MacProbe(const Answers& said)
        : said(said) {
        try {
            profiler.parse(said.profiler.toStdString());
        } catch (const UnreadableData&) {
            // The other tools still tell their part.
        }
    }

    ScanResult run() {
        result.platform = "macOS";
        result.profile = {{"os", "macos"}, {"brand", "Apple"}};
        hardware();
        operatingSystem();
        uptime();
        memory();
        battery();
        freeSpace();
        drives();
        protections();
        thermal();
        return std::move(result);
    }

private:
    void add(const CheckResult& check) { result.checks.append(check); }
    void know(const QString& name, const QString& value) {
        if (!value.isEmpty()) result.profile[name] = value;
    }

    void hardware() {
        const QList<JsonValue> machines = objectsIn(profiler["SPHardwareDataType"]);
        if (machines.isEmpty()) return;
        const JsonValue machine = machines.first();
        const QString name = firstText(machine, {"machine_name"}),
                      model = firstText(machine, {"machine_model", "model_number"}),
                      processor = firstText(machine, {"chip_type", "cpu_type"}),
                      ram = firstText(machine, {"physical_memory"});
        know("model", model.isEmpty() ? name : (name + " (" + model + ')').trimmed());
        know("serial", firstText(machine, {"serial_number"}));
        know("cpu", processor);
        know("ram", ram);
        QStringList parts{name, model, processor, ram};
        parts.removeAll("");
        add(check("hardware", trLater("System"), trLater("Hardware"), CheckStatus::info, parts.join(" · ")));
    }

    void operatingSystem() {
        if (said.version.isEmpty()) return;
        const QString system =
            "macOS " + said.version + (said.build.isEmpty() ? "" : " (" + said.build + ')');
        know("osVersion", system);
        add(check("os", trLater("System"), trLater("Operating system"), CheckStatus::info, system));
    }

    void uptime() {
        const auto match = QRegularExpression(R"(sec\s*=\s*(\d+))").match(said.bootTime);
        if (!match.hasMatch()) return;
        const Time booted = Time::fromMicros(match.captured(1).toLongLong() * 1'000'000);
        const auto days = std::chrono::duration_cast<std::chrono::hours>(Time::now() - booted).count() / 24;
        add(check("uptime", trLater("System"), trLater("Uptime"), passIf(days < 15),
                  days < 15 ? tr("Up {n} day(s)", {{"n", days}})
                            : tr("Up {n} days · restart recommended", {{"n", days}}),
                  1));
    }

    void memory() {
        const auto free = numberAfter(R"(free percentage:\s*(\d+)%)", said.memory);
        if (!free) return;
        const QString ram = result.profile.value(u"ram");
        add(check("memory", trLater("Memory"), trLater("Memory pressure"), passIf(*free >= 10),
                  ram.isEmpty() ? tr("{n}% memory free", {{"n", *free}})
                                : tr("{n}% memory free of {total}", {{"n", *free}, {"total", ram}})));
    }

    void battery() {
        const JsonValue power = profiler["SPPowerDataType"],
                        health = findKey(power, "sppower_battery_health_info");
        if (!health.isObject()) return;
        const QString condition = health["sppower_battery_health"].text();
        QStringList details;
        if (const auto charge = numberIn(findKey(power, "sppower_battery_state_of_charge")))
            details += tr("charge {percent}", {{"percent", percent(*charge)}});
        if (const auto cycles = numberIn(health["sppower_battery_cycle_count"]))
            details += tr("{n} cycles", {{"n", std::llround(*cycles)}});
        if (!condition.isEmpty()) details += tr("condition: {condition}", {{"condition", condition}});

        const auto capacity = numberIn(health["sppower_battery_health_maximum_capacity"]);
        CheckStatus status = conditionStatus(condition.toLower());
        if (capacity.value_or(0) > 0) {
            status = *capacity >= 80   ? CheckStatus::pass
                     : *capacity >= 70 ? CheckStatus::warn
                                       : CheckStatus::fail;
            details.prepend(tr("{percent} of design capacity", {{"percent", percent(*capacity)}}));
            if (status != CheckStatus::pass) details += tr("replacement recommended");
        }
        add(check("battery", trLater("Battery"), trLater("Battery health"), status, details.join(" · "), 3));
    }

    static CheckStatus conditionStatus(const QString& condition) {
        if (condition == "good" || condition == "normal") return CheckStatus::pass;
        const bool isWorn = condition.contains("service") || condition.contains("replace");
        return isWorn ? CheckStatus::fail : CheckStatus::warn;
    }

    // The volume that holds the person's files.
    std::optional<JsonValue> startupVolume() const {
        const QList<JsonValue> volumes = objectsIn(profiler["SPStorageDataType"]);
        const auto at = [](const char* mountPoint) {
            return [=](JsonValue volume) { return volume["mount_point"].text() == mountPoint; };
        };
        const auto data = std::find_if(volumes.rbegin(), volumes.rend(), at("/System/Volumes/Data"));
        if (data != volumes.rend()) return *data;
        const auto root = std::find_if(volumes.begin(), volumes.end(), at("/"));
        if (root != volumes.end()) return *root;
        return volumes.isEmpty() ? std::nullopt : std::optional(volumes.first());
    }

    void freeSpace() {
        const auto volume = startupVolume();
        if (!volume) return;
        const double total = numberIn((*volume)["size_in_bytes"]).value_or(0),
                     free = numberIn((*volume)["free_space_in_bytes"]).value_or(0),
                     share = free / total * 100;
        const QString label = trLater("Free space (startup disk)");
        if (total <= 0)
            add(check("vol_root", trLater("Storage"), label, CheckStatus::info,
                      trLater("Capacity unavailable")));
        else
            add(check("vol_root", trLater("Storage"), label,
                      share < 10   ? CheckStatus::fail
                      : share < 20 ? CheckStatus::warn
                                   : CheckStatus::pass,
                      tr("{free} free of {total} ({percent})",
                         {{"free", fmtBytes(free)}, {"total", fmtBytes(total)}, {"percent", percent(share)}}),
                      3));
    }

    void drives() {
        QStringList seen;
        for (const JsonValue volume : objectsIn(profiler["SPStorageDataType"])) {
            const JsonValue drive = volume["physical_drive"];
            if (!drive.isObject()) continue;
            QString name = firstText(drive, {"device_name", "media_name"});
            if (name.isEmpty()) name = tr("Drive\4of a computer");
            if (seen.contains(name)) continue;
            const QString smart = drive["smart_status"].text();
            const QString detail =
                QString("%1 %2 · SMART %3")
                    .arg(drive["is_internal_disk"].text() == "yes" ? tr("Internal") : tr("External"),
                         drive["medium_type"].text(), smart.isEmpty() ? tr("not reported") : smart);
            add(check(QString("disk%1").arg(seen.size()), trLater("Storage"),
                      tr("Drive health: {name}", {{"name", name}}),
                      smart == "Verified"                           ? CheckStatus::pass
                      : smart.contains("fail", Qt::CaseInsensitive) ? CheckStatus::fail
                                                                    : CheckStatus::info,
                      QString(detail).replace("  ", " "), 5));
            seen += name;
        }
    }

    // On only by the line that says so: the tools also list what else is enabled.
    void protection(const QString& id, const char* label, const QString& answer, const char* onLine,
                    const char* on, const char* off, int weight = 2) {
        if (answer.isEmpty()) return;
        const bool isOn = answer.contains(QRegularExpression(onLine, QRegularExpression::MultilineOption));
        add(check(id, trLater("Security"), label, passIf(isOn), isOn ? on : off, weight));
    }

    void protections() {
        protection("encryption", trLater("Disk encryption (FileVault)"), said.fileVault,
                   R"(^FileVault is On\b)", trLater("FileVault on"), trLater("FileVault off"), 1);
        protection("firewall", trLater("Firewall"), said.firewall,
                   R"(^Firewall is (enabled|.*\(State = [12]\)))", trLater("Application firewall on"),
                   trLater("Application firewall off"));
        protection("gatekeeper", trLater("Gatekeeper"), said.gatekeeper, R"(^assessments enabled\b)",
                   trLater("App verification enabled"), trLater("App verification disabled"));
        protection("sip", trLater("System Integrity Protection"), said.integrity,
                   R"(^System Integrity Protection status:\s*enabled\b)", trLater("Enabled"),
                   trLater("Disabled"));
    }

    void thermal() {
        if (said.thermal.isEmpty()) return;
        const auto limit = numberAfter(R"(CPU_Speed_Limit\s*=\s*(\d+))", said.thermal);
        const bool throttled = limit.value_or(100) < 100;
        add(check("thermal", trLater("Thermal"), trLater("Thermal throttling"), passIf(!throttled),
                  throttled ? tr("CPU limited to {n}% · check fans and dust", {{"n", *limit}})
                  : limit   ? trLater("No throttling")
                  : said.thermal.contains("No thermal warning") ? trLater("No thermal warnings recorded")
                                                                : trLater("No throttling reported")));
    }

    const Answers& said;
    JsonText profiler;
    ScanResult result;
};

Task<CheckResult> networkCheck() {
    QElapsedTimer watch;
    watch.start();
    Answer<bool> online;
    QObject here; // the look-up ends with it
    QHostInfo::lookupHost("example.com", &here,
                          [&](const QHostInfo& host) { online.give(!host.addresses().isEmpty()); });
    QTimer::singleShot(6s, &here, [&] { online.give(false); });
    const bool found = co_await online;
    co_return check("network", trLater("Network"), trLater("Internet and DNS"), passIf(found),
                    found ? tr("Online · DNS resolved in {n} ms", {{"n", watch.elapsed()}})
                          : trLater("No internet connection or DNS failure"));
}

} // namespace

Task<ScanResult> DiagnosticsEngine::scanThisDevice() {
    const Answers answers = co_await askAll();
    if (answers.profiler.isEmpty() && answers.version.isEmpty())
        throw DiagnosticsException(
            tr("macOS system tools could not be run. Make sure the app sandbox is disabled."));
    ScanResult scan = MacProbe(answers).run();
    scan.checks.append(co_await networkCheck());
    scan.at = Time::now();
    co_return scan;
}
