#include "ui/probing/device_probe_page.h"
#include "data/folders.h"
#include "probing/phone_probe.h"
#include "ui/documents/reports.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"
#include "ui/kit/selectable.h"
#include "ui/probing/status_colors.h"

#include <QFile>

namespace {

class DeviceProbePage : public View {
public:
    DeviceProbePage(LeaveWith<bool> leave, UsbDevice device)
        : leave(std::move(leave))
        , device(std::move(device)) {}

private:
    Element build() override {
        const Element content =
            column(
                {caption(tr(
                     "Reads the diagnostic information the phone gives about itself and saves it as one zip "
                     "file. Send the file to {email}, so this model can be supported better. Serial numbers, "
                     "IMEI, network addresses, Wi-Fi network names, e-mail addresses, phone numbers, account "
                     "names and the name of the phone are replaced by X before the file is saved.",
                     {{"email", QUELMO_SUPPORT}})),
                 caption(tr(
                     "Nothing on the phone is changed, and no photos, messages or app data are read. The log "
                     "part of the file may still contain the names of apps on the phone and other text they "
                     "wrote to the log.")),
                 text(device.name + " · " + device.platform).weight(theme::bold), controls(), outcome(),
                 steps()})
                .gap(14)
                .padding(pagePadding(), 24)
                .upTo(860);
        return fullPage({.title = tr("Probe this phone"),
                         .close = [this] { leave(); },
                         .body = scroll(row({content}).along(Along::center).across(Across::start))});
    }

    Element controls() {
        if (!result)
            return wrap({filledButton(running ? tr("Reading…") : tr("Start"), [this] { start(probe()); })
                             .enabled(!running)
                             .name("probe-start")});
        return wrap({filledButton(
                         tr("Save the file"), [this] { start(save()); }, "save_alt")
                         .name("probe-save"),
                     outlinedButton(
                         tr("Show"), [this] { start(show()); }, "folder_open")
                         .enabled(!savedPath.isEmpty())
                         .name("probe-share"),
                     textButton(tr("Run again"), [this] { start(probe()); })});
    }

    Element outcome() {
        if (!result) return {};
        const auto answered = std::count_if(outcomes.begin(), outcomes.end(), [](ProbeOutcome outcome) {
            return outcome == ProbeOutcome::ok || outcome == ProbeOutcome::stopped;
        });
        return column(
                   {when(savedPath.isEmpty(), caption(tr("Save the file first."))),
                    caption(tr("{done} of {total} commands answered. The ones without an answer are noted in "
                               "the file.",
                               {{"done", answered}, {"total", commands.size()}})),
                    when(!savedPath.isEmpty(),
                         selectable(tr("Saved to {path}", {{"path", savedPath}})).font(13))})
            .gap(6);
    }

    Element steps() {
        Elements rows;
        for (int i = 0; i < commands.size(); ++i) {
            rows.push_back(row({stepIcon(i), text(commands[i].fileName.chopped(4)).font(13).cut().grow(),
                                caption(stepText(i))})
                               .minHeight(36));
            rows.push_back(hairline());
        }
        return column(std::move(rows));
    }

    bool hasEnded(int step) const { return step < outcomes.size(); }

    Element stepIcon(int step) const {
        const QRgb grey = theme::hint;
        if (!hasEnded(step))
            return running && step == outcomes.size() ? Element(spinner(18))
                                                      : Element(icon("radio_button_unchecked", 18, grey));
        switch (outcomes[step]) {
        case ProbeOutcome::ok:
        case ProbeOutcome::stopped: return icon("check_circle", 18, colorOf(RowStatus::normal));
        case ProbeOutcome::failed: return icon("remove_circle_outline", 18, grey);
        case ProbeOutcome::missing: break;
        }
        return icon("error_outline", 18, colorOf(RowStatus::attention));
    }

    QString stepText(int step) const {
        if (!hasEnded(step))
            return !running ? QString() : step == outcomes.size() ? tr("Reading…") : tr("Waiting");
        switch (outcomes[step]) {
        case ProbeOutcome::ok: return tr("Done\4has been done");
        case ProbeOutcome::stopped:
            return tr("Done, stopped after {n} seconds", {{"n", commands[step].timeoutSeconds}});
        case ProbeOutcome::failed: return tr("No answer");
        case ProbeOutcome::missing: break;
        }
        return tr("Tool not found");
    }

    Task<> probe() {
        running = true;
        result.reset();
        savedPath.clear();
        outcomes.clear();
        refresh();
        const auto progress = [this](int, std::optional<ProbeOutcome> outcome) {
            if (outcome) outcomes += *outcome;
            refresh();
        };
        std::exception_ptr problem;
        try {
            result = co_await shown(runProbe(device, cancel, background, progress));
        } catch (const std::exception&) {
            problem = std::current_exception();
        }
        running = false;
        refresh();
        if (problem) std::rethrow_exception(problem);
    }

    Task<> save() {
        QString problem;
        try {
            savedPath =
                co_await background.run([result = *result] { return result.writeZip(exportsFolder()); });
            refresh();
        } catch (const std::exception&) {
            problem = friendlyError(std::current_exception());
        }
        snack(problem.isEmpty() ? tr("Saved to {path}", {{"path", savedPath}})
                                : tr("Save failed: {error}", {{"error", problem}}));
    }

    Task<> show() {
        if (QFile::exists(savedPath)) co_await deliverFiles({savedPath});
    }

    const LeaveWith<bool> leave;
    const UsbDevice device;
    const QList<ProbeCommand>& commands = probeCommandsFor(device.platform);
    QList<ProbeOutcome> outcomes; // of the commands so far
    bool running = false;
    std::optional<ProbeResult> result;
    QString savedPath;
    Background background{1};
    ProbeCancel cancel; // goes first, so that the background ends soon
};

} // namespace

Task<> probePhone(UsbDevice device) {
    co_await ask<bool>(
        [device](const LeaveWith<bool>& leave) { return view<DeviceProbePage>(leave, device); },
        {.kind = LayerKind::page});
}
