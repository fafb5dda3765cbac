/*
 * Finds the command-line tools and runs them for the readers. A tool that started gives a
 * ToolResult, even when it timed out; one that can't be started throws.
 */
#include "probing/device_tools.h"

#include "l10n/l10n.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QHash>

ToolMissingException::ToolMissingException(const QString& tool)
    : ShownError(tr("{tool} was not found. Reinstall Quelmo, or run tool/fetch_tools for development builds.",
                    {{"tool", tool}}))
    , tool(tool) {}

QString DeviceTools::resolve(const QString& tool) {
    // Only hits are remembered, so a tool installed later is still found. Nothing guards the table
    // against simultaneous calls.
    static QHash<QString, QString> known;
    if (const auto found = known.constFind(tool); found != known.cend()) return *found;

    const QString program = QCoreApplication::applicationDirPath();
    for (const QString& folder : {program + "/tools", QFileInfo(program).path() + "/Resources/tools",
                                  QString("/opt/homebrew/bin"), QString("/usr/local/bin")}) {
        const QString path = folder + '/' + tool;
        if (QFileInfo(path).isFile()) return known[tool] = path;
    }
    return tool;
}

// The arguments are taken by value because they must outlive the caller's temporaries while the
// coroutine is suspended.
Task<ToolResult> DeviceTools::run(QString tool, QStringList arguments, ProbeCancel::Signal cancel,
                                  std::chrono::seconds timeout) {
    try {
        const ProgramEnd end = co_await runOutside({resolve(tool), arguments, timeout, cancel});
        if (end.timedOut) co_return ToolResult{-1, {}, tool + " timed out"};
        co_return ToolResult{end.exitCode, end.output, end.errors};
    } catch (const NotStarted&) {
        throw ToolMissingException(tool);
    }
}
