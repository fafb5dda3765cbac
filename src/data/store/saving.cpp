#include "data/auto_backup.h"
#include "data/store.h"
#include "util/files.h"

#include <QDebug>
#include <QFile>
#include <QFileInfo>

// Writing the data file: one write at a time, a little after the last change of a burst. The records are
// copied here and written elsewhere, so that nobody at the counter waits for the disk.

namespace {
constexpr auto tolerance = std::chrono::seconds(2); // of file systems that keep coarse times

std::optional<Time> modifiedTime(const QString& path) {
    const QFileInfo file(path);
    if (!file.exists()) return {};
    return Time::of(file.lastModified());
}

bool wasWrittenBy(const QString& writeId, const QString& path) {
    if (writeId.isEmpty()) return false;
    try {
        const QByteArray text = readFile(path);
        return BigJson({text.constData(), size_t(text.size())})["writeId"].text() == writeId;
    } catch (const std::exception&) {
        return false;
    }
}
} // namespace

ShopDocument AppStore::document() const {
    return {.savedAt = lastChange,
            .device = computer,
            .deviceId = computerId,
            .writeId = writeId,
            .data = ShopDocument::copyOf(*this)};
}

std::string AppStore::toJson(WriteOptions options) const {
    // No copy: nothing changes while this runs.
    return ShopDocument{lastChange, computer, computerId, writeId, *this}.text(options);
}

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
    QString problem;
    try {
        if (co_await fileWasChangedElsewhere()) {
            otherWrote = true;
            listeners.notify();
            co_return;
        }
        if (readOnly()) co_return;
        writeId = session + ':' + QString::number(++writeCount);
        unsaved = false;
        const QString path = dataPath(), temporary = path + '.' + session + ".tmp";
        auto write = [path, temporary, copy = document()]() mutable {
            const std::string text = copy.text();
            copy = {}; // here, where it holds up nobody
            replaceFile(path, temporary, QByteArray::fromRawData(text.data(), qsizetype(text.size())));
            return modifiedTime(path);
        };
        const std::optional<Time> modified = co_await background.run(std::move(write));
        if (modified) knownModified = modified;
    } catch (const std::exception& error) {
        problem = QString::fromUtf8(error.what());
    }
    saveFailed = !problem.isEmpty();
    if (saveFailed)
        reportFailedSave(problem);
    else
        errorNow = nullptr;
}

void AppStore::reportFailedSave(const QString& problem) {
    unsaved = true;
    ++failures;
    setLastError(tr("Could not save: {error}", {{"error", problem}}));
    qWarning().noquote() << "store:" << lastError();
    listeners.notify();
}

Task<bool> AppStore::fileWasChangedElsewhere() {
    if (!knownModified) co_return false;
    struct Look {
        std::optional<Time> modified;
        bool ours = true;
    };
    const auto look = [path = dataPath(), known = *knownModified, ours = writeId]() -> Look {
        const auto modified = modifiedTime(path);
        if (!modified || *modified <= known + tolerance) return {};
        return {modified, wasWrittenBy(ours, path)};
    };
    const Look seen = co_await background.run(look);
    if (seen.modified && seen.ours) knownModified = seen.modified;
    co_return !seen.ours;
}

Task<> AppStore::resume() {
    if (autoBackups) autoBackups->start();
    if (lockTimer.isActive()) co_return;
    lockTimer.start();
    co_await checkLock();
}

Task<> AppStore::close() {
    co_await flush();
    if (autoBackups) autoBackups->stop();
    lockTimer.stop();
    co_await releaseLock();
}
