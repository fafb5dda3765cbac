#include "data/auto_backup.h"
#include "data/data_file_company.h"
#include "data/folders.h"
#include "data/store.h"
#include "util/files.h"

#include <QDebug>
#include <QFile>

// Writing the data file: one write at a time, a little after the last change of a burst. It happens
// on another thread, so that nobody at the counter waits for the disk.

ShopDocument AppStore::document() const {
    if (editing) throw std::logic_error("half an edit is never saved");
    return {
        .savedAt = lastChange, .device = computer, .deviceId = computerId, .writeId = writeId, .data = *this};
}

std::string AppStore::toJson(WriteOptions options) const { return document().text(options); }

QString AppStore::lastError() const { return errorNow ? errorNow() : QString(); }

void AppStore::setLastError(const QString& text) {
    errorNow = [text] { return text; };
}

Task<bool> AppStore::flush() {
    if (saveTimer.isActive())
        co_await writeNow();
    else if (writing)
        co_await writesDone.passed();
    else if (saveFailed && !readOnly())
        co_await writeNow();
    co_return !readOnly() && !saveFailed;
}

// A request during a write makes one more write follow it, so the last state always gets to the disk.
Task<> AppStore::writeNow() {
    saveTimer.stop();
    writeAgain = true;
    if (!writing) writeAll();
    if (writing) co_await writesDone.passed();
}

Task<> AppStore::writeAll() {
    writing = true;
    while (writeAgain) {
        writeAgain = false;
        co_await writeOnce();
    }
    writing = false;
    writesDone.open();
}

Task<> AppStore::writeOnce() {
    if (readOnly()) co_return;
    struct Outcome {
        std::optional<LockHolder> lockedBy;
        bool changed = false;
        FileMark mark;
        QString problem;
        bool elsewhere() const { return lockedBy || changed; }
    };
    const QStringList leaving = std::exchange(leavingMedia, {});
    Outcome found;
    try {
        if (company) mark = QString::fromStdString(company->textTaken());
        writeId = session + ':' + QString::number(++writeCount) + (mark.isEmpty() ? QString() : '@' + mark);
        unsaved = false;
        const QString path = dataPath(), temporary = path + '.' + session + ".tmp";
        auto write = [path, temporary, folder = home, lock = lockPath(), mark = lostMarkPath(),
                      lost = lostData, own = session, known = knownFile,
                      copy = document()]() mutable -> Outcome {
            FileMark written{.size = 0};
            try {
                writePieces(temporary, [&](const Write& write) {
                    copy.writeTo([&](std::string_view piece) {
                        if (!written.size)
                            written.head =
                                QByteArray(piece.data(), std::min<qsizetype>(qsizetype(piece.size()), 1024));
                        written.size += qint64(piece.size());
                        write(piece);
                    });
                });
                copy = {}; // here, where it holds up nobody
                // Looking and replacing are one step for all programs.
                const DataTurn turn(folder);
                const FileMark there = FileMark::at(path);
                Outcome found{.lockedBy = otherHolder(lock, own)};
                found.changed = there.size >= 0 && there != known && !there.head.contains(own.toUtf8());
                if (found.lockedBy || found.changed) {
                    QFile::remove(temporary);
                    return found;
                }
                if (lost && !QFile::exists(mark))
                    writeFile(mark, {}); // before there is a file that looks like the shop's
                moveFile(temporary, path);
                if (!lost) QFile::remove(mark);
                found.mark = written;
                return found;
            } catch (...) {
                QFile::remove(temporary);
                throw;
            }
        };
        if (company) co_await company->beforeWriting();
        found = co_await background.run(std::move(write));
        if (!found.elsewhere()) {
            knownFile = found.mark;
            if (company) co_await company->afterWriting();
        }
    } catch (const std::exception& error) {
        found.problem = QString::fromUtf8(error.what());
    }
    if (found.elsewhere() || !found.problem.isEmpty()) {
        unsaved = true;
        leavingMedia += leaving;
    } else {
        unusedMedia += leaving;
        removeUnusedMedia();
    }
    if (found.lockedBy) co_return lockOut(*found.lockedBy);
    if (found.changed) {
        otherWrote = true;
        co_return listeners.notify();
    }
    saveFailed = !found.problem.isEmpty();
    if (saveFailed)
        reportFailedSave(found.problem);
    else
        errorNow = nullptr;
}

void AppStore::reportFailedSave(const QString& problem) {
    ++failures;
    setLastError(tr("Could not save: {error}", {{"error", problem}}));
    qWarning().noquote() << "store:" << lastError();
    listeners.notify();
}

Task<> AppStore::resume() {
    if (autoBackups) autoBackups->start();
    if (lockTimer.isActive()) co_return;
    lockTimer.start();
    co_await checkLock();
}

Task<> AppStore::close() {
    co_await flush();
    if (readOnly() && unsaved) {
        try {
            co_await keepUnsaved(backupsFolder());
        } catch (const std::exception& error) {
            qWarning().noquote() << "store: keeping what wasn't saved:" << error.what();
        }
    }
    if (autoBackups) autoBackups->stop();
    lockTimer.stop();
    co_await releaseLock();
}
