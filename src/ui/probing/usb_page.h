#pragma once

#include "probing/device_report.h"
#include "probing/outside_program.h"
#include "ui/kit/view.h"

#include <QTimer>

// Lists the phones on this computer's cables, reads one of them into a report, and hands that on: as a paper,
// or as the diagnosis of a new job.
class UsbPage : public View {
public:
    UsbPage();

private:
    // One maker's phones. Each is looked for by itself, so that a slow phone hides no other.
    struct Phones {
        Task<QList<UsbDevice>> (*list)(ProbeCancel::Signal);
        QList<UsbDevice> found = {};
        QString missingTool = {}; // what to tell about it
        bool looking = false;
    };

    Element build() override;
    Element missingTool();
    Element connectedDevices();
    Element deviceRow(const UsbDevice& device);
    Element readButton(const UsbDevice& device);
    Element probeButton(const UsbDevice& device);
    Element reportActions();

    void lookAgain();
    void look();
    Task<> lookFor(Phones& phones);
    Task<> read(UsbDevice device);
    Task<> confirmPart(int section, int row);

    Phones apple, android;
    bool asked = false; // somebody waits for the list
    QString reading;    // the phone's id
    std::optional<DeviceReport> report;
    QTimer timer;
    ProbeCancel tools; // they end with the page
};
