#include "ui/probing/usb_page.h"
#include "data/store.h"
#include "probing/android_reader.h"
#include "probing/device_tools.h"
#include "probing/ios_reader.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"
#include "ui/probing/device_probe_page.h"
#include "ui/probing/job_from_report.h"
#include "ui/probing/report_view.h"
#include "ui/probing/status_colors.h"
#include "ui/probing/verification_export.h"

using namespace std::chrono_literals;

UsbPage::UsbPage()
    : apple{IosReader::list}
    , android{AndroidReader::list} {
    QObject::connect(&timer, &QTimer::timeout, &timer, [this] {
        if (isSeen() && reading.isEmpty()) look();
    });
    timer.start(4s);
    lookAgain();
}

// --- What is shown ---

Element UsbPage::build() {
    const Element header =
        pageHeader(tr("USB verification"),
                   tr("iPhone, iPad and Android · battery health, cycles, identity and activation"),
                   {outlinedButton(
                        tr("Refresh"), [this] { lookAgain(); }, "refresh")
                        .enabled(!asked)})
            .inToolbar();
    Elements panels{missingTool(), connectedDevices()};
    if (report) {
        const auto confirm = [this](int section, int row) { start(confirmPart(section, row)); };
        panels.push_back(reportView(*report, confirm));
        panels.push_back(reportActions());
    }
    return scroll(column({header, column(std::move(panels)).gap(16)}).padding(pagePadding()));
}

Element UsbPage::missingTool() {
    const QString message = android.missingTool.isEmpty() ? apple.missingTool : android.missingTool;
    if (message.isEmpty()) return {};
    return panel(row({icon("warning", 20, colorOf(RowStatus::attention)), text(message).grow()}));
}

Element UsbPage::connectedDevices() {
    Elements rows{sectionTitle(tr("Connected devices"), when(asked, [] { return spinner(16); }))};
    const QList<UsbDevice> devices = apple.found + android.found;
    for (const UsbDevice& device : devices) rows.push_back(deviceRow(device));
    if (std::all_of(devices.begin(), devices.end(),
                    [](const UsbDevice& device) { return device.id.isEmpty(); }))
        rows.push_back(padded(
            {0, devices.isEmpty() ? 0 : 12, 0, 0},
            text(tr("Plug in a phone with a data cable.\n• iPhone / iPad: unlock it and tap \"Trust This "
                    "Computer\".\n• Android: turn on Developer options › USB debugging, then allow this "
                    "computer."))
                .color(theme::secondary)));
    return panel(column(std::move(rows)), 22);
}

Element UsbPage::deviceRow(const UsbDevice& device) {
    const QRgb color = colorOf(device.state == "ready" ? RowStatus::normal : RowStatus::attention);
    const bool hasHint = !device.hint.isEmpty();
    const Element words = column({text(device.name).weight(theme::semibold),
                                  caption(hasHint ? device.hint : device.platform + " · " + device.id)
                                      .color(hasHint ? color : theme::secondary)})
                              .grow();
    Elements parts{iconBadge(device.platform == "iOS" ? "phone_iphone" : "phone_android", color), words};
    if (!device.id.isEmpty()) {
        if (reading == device.id) parts.push_back(spinner(18));
        if (device.state == "ready") parts.push_back(probeButton(device));
        parts.push_back(readButton(device));
    }
    return row(std::move(parts)).minHeight(56).key(device.platform + device.id);
}

Element UsbPage::readButton(const UsbDevice& device) {
    const bool isRead = reading == device.id, pairs = device.state == "pair";
    return softButton(
               isRead  ? tr("Reading…")
               : pairs ? tr("Pair and read")
                       : tr("Read device"),
               [this, device] { return read(device); },
               isRead  ? ""
               : pairs ? "link"
                       : "checklist")
        .minWidth(148)
        .enabled(reading.isEmpty() && device.state != "offline" && device.state != "unauthorized");
}

Element UsbPage::probeButton(const UsbDevice& device) {
    const auto probe = [device] { return probePhone(device); };
    const QString label = tr("Probe this phone");
    return (windowWidth() >= 700 ? outlinedButton(label, probe, "search")
                                 : iconButton("search", label, probe))
        .enabled(reading.isEmpty());
}

Element UsbPage::reportActions() {
    const DeviceReport now = *report;
    return wrap(
        {filledButton(
             tr("Save PDF + image"), [now] { return saveVerification(now); }, "save_alt"),
         outlinedButton(
             tr("Preview / print"), [now] { return previewVerification(now); }, "print"),
         outlinedButton(
             tr("Share"), [now] { return shareVerification(now); }, "share"),
         outlinedButton(
             tr("Create a job from this report"), [now] { return askForJobFrom(now); }, "assignment")});
}

// --- Phones ---

void UsbPage::lookAgain() {
    asked = true;
    look();
    refresh();
}

void UsbPage::look() {
    for (Phones* phones : {&apple, &android})
        if (!phones->looking) start(lookFor(*phones));
}

Task<> UsbPage::lookFor(Phones& phones) {
    phones.looking = true;
    QList<UsbDevice> found;
    QString missing;
    try {
        found = co_await shown(phones.list(tools));
    } catch (const ToolMissingException& error) {
        missing = error.message;
    } catch (const std::exception&) {
        // The next look may tell more.
    }
    phones.found = found;
    phones.missingTool = missing;
    phones.looking = false;
    asked = asked && (apple.looking || android.looking);
    refresh();
}

Task<> UsbPage::read(UsbDevice device) {
    reading = device.id;
    refresh();
    std::exception_ptr problem;
    try {
        const bool isApple = device.platform == "iOS";
        if (device.state == "pair") {
            const PairResult pairing = co_await shown(IosReader::pair(device.id, tools));
            if (!pairing.ok) throw ShownError(pairing.message);
        }
        report = co_await shown(isApple ? IosReader::read(device.id, tools)
                                        : AndroidReader::read(device.id, tools));
    } catch (const std::exception&) {
        problem = std::current_exception();
    }
    reading.clear();
    refresh();
    if (problem) std::rethrow_exception(problem);
}

Task<> UsbPage::confirmPart(int section, int row) {
    const Time read = report->at;
    const auto answered = co_await shown(askAboutPart(report->sections[section].rows[row]));
    // Another phone may have been read meanwhile.
    if (!answered || report->at != read) co_return;
    report->sections[section].rows[row] = *answered;
    refresh();
}
