#pragma once

#include "probing/outside_program.h"
#include "util/errors.h"

// The tools that talk to phones: adb and those of libimobiledevice.

struct ToolResult {
    int exitCode = 0; // -1 when it took too long
    QString output;
    QString errors;

    QString all() const { return (output + '\n' + errors).trimmed(); }
};

class ToolMissingException : public ShownError {
public:
    explicit ToolMissingException(const QString& tool);
    const QString tool;
};

class DeviceTools {
public:
    // The tool that came with the program, else the package manager's; the bare name when neither has it.
    static QString resolve(const QString& tool);
    static Task<ToolResult> run(QString tool, QStringList arguments, ProbeCancel::Signal cancel = {},
                                std::chrono::seconds timeout = std::chrono::seconds(40));
};
