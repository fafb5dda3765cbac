#include "probing/phone_probe.h"

#include "data/archive.h"
#include "probing/device_tools.h"
#include "probing/masking.h"
#include "util/files.h"

#include <QRegularExpression>
#include <QSysInfo>

namespace {

// A command with all that it gave.
struct Reply {
    ProbeStep step;
    QStringList arguments;
    QString output, errors;
};

// Keeps the beginning of an answer that nobody needs in full.
QString cut(const QString& output, const ProbeCommand& command) {
    if (command.maxLines <= 0 && !*command.cutRegex) return output;
    static const QRegularExpression lineEnd("\r\n|\n|\r");
    const QRegularExpression end(command.cutRegex);
    QStringList lines = output.split(lineEnd);
    if (lines.last().isEmpty()) lines.removeLast();

    qsizetype kept = 0;
    for (; kept < lines.size(); ++kept) {
        if (kept > 0 && *command.cutRegex && lines[kept].contains(end)) break;
        if (command.maxLines > 0 && kept == command.maxLines) break;
    }
    if (kept == lines.size()) return output;
    return lines.mid(0, kept).join('\n') +
           QString("\n[cut here: %1 more lines not saved]\n").arg(lines.size() - kept);
}

Task<Reply> ask(QString id, ProbeCommand command, ProbeCancel::Signal cancel) {
    Reply reply{
        {command}, QStringList(command.args).replaceInStrings(QRegularExpression("^\\{id\\}$"), id), {}, {}};
    ProbeStep& step = reply.step;
    try {
        const ProgramEnd end = co_await runOutside({DeviceTools::resolve(command.tool), reply.arguments,
                                                    std::chrono::seconds(command.timeoutSeconds), cancel});
        step.exitCode = end.timedOut ? -9 : end.exitCode;
        if (step.exitCode != 0)
            step.outcome =
                end.timedOut && command.stopIsNormal ? ProbeOutcome::stopped : ProbeOutcome::failed;
        reply.output = end.output;
        reply.errors = end.errors.trimmed();
    } catch (const NotStarted&) {
        step.outcome = ProbeOutcome::missing;
        step.exitCode = -1;
    }
    co_return reply;
}

QString fileText(const Reply& reply) {
    QString text = "# " + reply.step.command.tool + ' ' + reply.arguments.join(' ') + "\n# " +
                   reply.step.note() + "\n\n" + reply.output;
    if (reply.errors.isEmpty()) return text;
    if (!text.endsWith('\n')) text += '\n';
    return text + "[stderr]\n" + reply.errors + '\n';
}

QString computer() {
#ifdef Q_OS_MACOS
    return "macos";
#else
    return QSysInfo::kernelType();
#endif
}

QString indexText(const UsbDevice& device, Time at, const QList<Reply>& replies) {
    QString text = "Quelmo phone probe\nplatform: " + device.platform + "\ncomputer: " + computer() +
                   "\ntime: " + at.iso() + "\n\n";
    for (const Reply& reply : replies) text += reply.step.command.fileName + ": " + reply.step.note() + '\n';
    return text;
}

ProbeResult masked(const UsbDevice& device, QList<Reply> replies, const ProbeCancel::Signal& cancel) {
    QStringList known{device.id};
    if (device.platform == "iOS") known += device.name;
    for (Reply& reply : replies) {
        cancel.check();
        reply.output = cut(reply.output, reply.step.command);
        known += findIdentifiers(reply.output);
    }

    ProbeResult result{device.platform, Time::now(), {}};
    for (const Reply& reply : replies)
        result.files[reply.step.command.fileName] = maskIdentifiers(fileText(reply), known, cancel);
    result.files["index.txt"] = maskIdentifiers(indexText(device, result.at, replies), known, cancel);
    return result;
}

} // namespace

QString ProbeStep::note() const {
    switch (outcome) {
    case ProbeOutcome::ok: return "ok";
    case ProbeOutcome::stopped: return QString("stopped after %1 s").arg(command.timeoutSeconds);
    case ProbeOutcome::missing: return "tool not found";
    case ProbeOutcome::failed: break;
    }
    return exitCode == -9 ? QString("failed, no answer within %1 s").arg(command.timeoutSeconds)
                          : QString("failed, exit code %1").arg(exitCode);
}

QString ProbeResult::fileName() const {
    return "phone-probe-" + platform.toLower() + '-' + at.toQt().toString("yyyyMMdd-HHmmss") + ".zip";
}

QString ProbeResult::writeZip(const QString& folder) const {
    makeFolder(folder);
    QList<std::pair<QString, QByteArray>> texts;
    for (const auto& [name, text] : files) texts.append({name, text.toUtf8()});
    const QString path = folder + '/' + fileName();
    writeArchive(path, texts);
    return path;
}

Task<ProbeResult> runProbe(UsbDevice device, ProbeCancel::Signal cancel, Background& background,
                           ProbeProgress progress) {
    QList<Reply> replies;
    for (const ProbeCommand& command : probeCommandsFor(device.platform)) {
        const int index = int(replies.size());
        cancel.check();
        progress(index, {});
        replies += co_await ask(device.id, command, cancel);
        progress(index, replies.last().step.outcome);
    }
    co_return co_await background.run([=] { return masked(device, replies, cancel); });
}
