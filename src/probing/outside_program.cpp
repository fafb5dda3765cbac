#include "probing/outside_program.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>
#include <QStringDecoder>
#include <QTimer>

using namespace std::chrono_literals;

namespace {
constexpr qsizetype mostCharacters = 8 * 1024 * 1024;
constexpr auto patience = 2s; // between asking a program to end and killing it

QString& folderOverride() {
    static QString folder;
    return folder;
}

class Collected {
public:
    void take(const QByteArray& piece) {
        if (text.size() < mostCharacters) text += decoder.decode(piece);
    }
    QString text;

private:
    QStringDecoder decoder{QStringDecoder::Utf8}; // replaces what is no UTF-8
};
} // namespace

ProgramFolderOverride::ProgramFolderOverride(const QString& folder) { folderOverride() = folder; }
ProgramFolderOverride::~ProgramFolderOverride() { folderOverride().clear(); }

Task<ProgramEnd> runOutside(OutsideProgram program) {
    program.cancel.check();
    QFileInfo file(program.path);
    if (!folderOverride().isEmpty()) file.setFile(folderOverride() + '/' + file.fileName());

    Collected output, errors;
    Answer<bool> ended; // false: it never started
    bool timedOut = false;
    QProcess process;
    QTimer timeout, killing;

    process.setStandardInputFile(QProcess::nullDevice());
    if (file.isAbsolute()) process.setWorkingDirectory(file.path());
    QObject::connect(&process, &QProcess::readyReadStandardOutput, &process,
                     [&] { output.take(process.readAllStandardOutput()); });
    QObject::connect(&process, &QProcess::readyReadStandardError, &process,
                     [&] { errors.take(process.readAllStandardError()); });
    QObject::connect(&process, &QProcess::finished, &process, [&] { ended.give(true); });
    QObject::connect(&process, &QProcess::errorOccurred, &process, [&](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart) ended.give(false);
    });

    const auto stop = [&] {
        process.terminate();
        killing.start(patience);
    };
    killing.setSingleShot(true);
    QObject::connect(&killing, &QTimer::timeout, &process, &QProcess::kill);
    timeout.setSingleShot(true);
    QObject::connect(&timeout, &QTimer::timeout, &process, [&] {
        timedOut = true;
        stop();
    });
    const auto cancelled = program.cancel.listen(stop);
    // Nobody will be left to wait for it.
    QObject::connect(qApp, &QCoreApplication::aboutToQuit, &process, &QProcess::kill);

    timeout.start(program.timeout);
    process.start(file.isAbsolute() ? file.filePath() : program.path, program.arguments);
    const bool started = co_await ended;
    program.cancel.check();
    if (!started) throw NotStarted();
    const bool crashed = process.exitStatus() == QProcess::CrashExit;
    co_return ProgramEnd{crashed ? -process.exitCode() : process.exitCode(), timedOut, output.text,
                         errors.text};
}
