#pragma once

#include "models/ordered_map.h"
#include "probing/device_report.h"
#include "probing/outside_program.h"
#include "util/background.h"

// Reads everything that a phone tells about itself, for the program's maker, with all that names the phone or
// its owner crossed out.

// One question to the phone. Nothing on it is changed.
struct ProbeCommand {
    QString fileName;
    QString tool;
    QStringList args; // {id} stands for the phone's
    int timeoutSeconds = 40;
    bool stopIsNormal = false; // it would go on for ever
    int maxLines = 0;
    const char* cutRegex = ""; // the answer ends before the first line that matches, except for line one
};
const QList<ProbeCommand>& probeCommandsFor(const QString& platform);

enum class ProbeOutcome : quint8 { ok, stopped, failed, missing };

struct ProbeStep {
    ProbeCommand command;
    ProbeOutcome outcome = ProbeOutcome::ok;
    int exitCode = 0;

    QString note() const;
};

struct ProbeResult {
    QString platform;
    Time at;
    OrderedMap<QString> files; // texts by name

    QString fileName() const;
    QString writeZip(const QString& folder) const; // returns the file's path; for work in the background
};

// Told when a command starts, without an outcome, and when it has ended.
using ProbeProgress = std::function<void(int command, std::optional<ProbeOutcome> outcome)>;

// A command that fails is noted in the result. Throws MaskingFailed rather than give anything unmasked,
// and Gone when it was cancelled. The masking stops soon after the token is cancelled: let that go before the
// background.
Task<ProbeResult> runProbe(UsbDevice device, ProbeCancel::Signal cancel, Background& background,
                           ProbeProgress progress);
