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

namespace {

struct SaveEnd {
    std::optional<AppStore::LockHolder> lockedBy;
    bool changed = false; // by another program
    FileMark mark;        // of what was written
    QString problem;
    bool isElsewhere() const { return lockedBy || changed; }
};

// One writing of the data file, with all that it needs on another thread.
struct Save {
    ShopDocument document;
    QString folder, path, session, lostMark;
    bool dataWasLost;
    FileMark known; // the file after our last read or write
    std::function<std::optional<AppStore::LockHolder>()> otherHolder;

    SaveEnd run();
    FileMark writeTo(const QString& file) const;
};

SaveEnd Save::run() {
    const QString temporary = path + '.' + session + ".tmp";
    try {
        const FileMark written = writeTo(temporary);
        document = {}; // here, where it holds up nobody
        // Looking and replacing are one step for all programs.
        const DataTurn turn(folder);
        const FileMark there = FileMark::at(path);
        SaveEnd end{.lockedBy = otherHolder()};
        end.changed = there.size >= 0 && there != known && !there.head.contains(session.toUtf8());
        if (end.isElsewhere()) {
            QFile::remove(temporary);
            return end;
        }
        if (dataWasLost && !QFile::exists(lostMark))
            writeFile(lostMark, {}); // before there is a file that looks like the shop's
        moveFile(temporary, path);
        if (!dataWasLost) QFile::remove(lostMark);
        end.mark = written;
        return end;
    } catch (...) {
        QFile::remove(temporary);
        throw;
    }
}

FileMark Save::writeTo(const QString& file) const {
    FileMark written{.size = 0};
    writePieces(file, [&](const Write& write) {
        document.writeTo([&](std::string_view piece) {
            if (!written.size)
                written.head = QByteArray(piece.data(), std::min<qsizetype>(qsizetype(piece.size()), 1024));
            written.size += qint64(piece.size());
            write(piece);
        });
    });
    return written;
}

} // namespace

Task<> AppStore::writeOnce() {
    if (readOnly()) co_return;
    const QStringList leaving = std::exchange(leavingMedia, {});
    SaveEnd found;
    try {
        if (company) mark = QString::fromStdString(company->textTaken());
        writeId = session + ':' + QString::number(++writeCount) + (mark.isEmpty() ? QString() : '@' + mark);
        unsaved = false;
        Save save{.document = document(),
                  .folder = home,
                  .path = dataPath(),
                  .session = session,
                  .lostMark = lostMarkPath(),
                  .dataWasLost = lostData,
                  .known = knownFile,
                  .otherHolder = [lock = lockPath(), own = session] { return otherHolder(lock, own); }};
        if (company) co_await company->beforeWriting();
        found = co_await background.run([save = std::move(save)]() mutable { return save.run(); });
        if (!found.isElsewhere()) {
            knownFile = found.mark;
            if (company) co_await company->afterWriting();
        }
    } catch (const std::exception& error) {
        found.problem = QString::fromUtf8(error.what());
    }
    if (found.isElsewhere() || !found.problem.isEmpty()) {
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
    const bool failedBefore = std::exchange(saveFailed, !found.problem.isEmpty());
    if (saveFailed) co_return reportFailedSave(found.problem);
    errorNow = nullptr;
    if (failedBefore) listeners.notify();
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
