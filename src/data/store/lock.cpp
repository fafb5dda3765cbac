#include "data/archive.h"
#include "data/folders.h"
#include "data/sign_of_life.h"
#include "data/store.h"
#include "models/fields.h"
#include "util/files.h"

#include <QDebug>
#include <QFile>
#include <QFileInfo>

// Two programs that write one data file would overwrite each other's work. A small file beside it says who
// has the data; whoever finds another's fresh one there only reads.

namespace {
constexpr auto freshFor = std::chrono::seconds(180);

struct LockFile {
    QString session, device, since, at, sign;

    template <class V> void fields(V& v) {
        v("session", session);
        v("device", device);
        v("since", since);
        v("at", at);
        v("sign", sign, writtenWhenSet);
    }
    bool fresh() const {
        const auto renewed = Time::parse(at);
        return renewed && std::chrono::abs(Time::now() - *renewed) < freshFor;
    }
};

struct FoundLock {
    bool readable = true;
    std::optional<LockFile> lock;
    bool counts = false; // its program may still write
};

FoundLock readLock(const QString& path) {
    if (!QFile::exists(path)) return {};
    try {
        const QByteArray text = readFile(path);
        const JsonText json({text.constData(), size_t(text.size())});
        if (json.root().isObject()) {
            const auto lock = readRecord<LockFile>(json.root());
            const bool ended = SignOfLife::hasEnded(lock.sign, QFileInfo(path).path());
            return {true, lock, lock.fresh() && !ended};
        }
    } catch (const std::exception&) {
    }
    return {.readable = false};
}
} // namespace

std::optional<AppStore::LockHolder> AppStore::otherHolder(const QString& path, const QString& session) {
    const FoundLock found = readLock(path);
    if (!found.lock || found.lock->session == session || !found.counts) return {};
    const auto since = Time::parse(found.lock->since);
    return LockHolder{found.lock->device, since ? *since : *Time::parse(found.lock->at)};
}

void AppStore::lockOut(LockHolder by) {
    if (std::exchange(otherHolds, true)) return;
    holder = std::move(by);
    listeners.notify();
}

QString AppStore::lockPath() const { return home + "/quelmo.lock"; }

Task<> AppStore::checkLock() {
    if (endingLockOut) co_return;
    const int round = ++lockRound;
    const QString path = lockPath();
    const auto read = [path] { return readLock(path); };
    const FoundLock found = co_await background.run(read);
    if (!found.readable || round != lockRound) co_return;
    const bool others = found.lock && found.lock->session != session;
    if (others && found.counts) {
        if (otherHolds) co_return;
        const auto since = Time::parse(found.lock->since);
        holder = LockHolder{found.lock->device, since ? *since : *Time::parse(found.lock->at)};
        otherHolds = true;
        listeners.notify();
        co_return;
    }
    QString since = Time::now().iso();
    if (found.lock && !others) since = found.lock->since;
    // From now on the other one saves nothing more, so that what is read is its last state.
    co_await writeLock(since);
    if (otherHolds) co_await endLockOut();
}

Task<> AppStore::lookAfter() {
    co_await checkLock();
    if (saveFailed && !readOnly()) co_await writeNow();
}

Task<> AppStore::takeOver() {
    ++lockRound; // a check that is under way has seen the lock of before
    co_await writeLock(Time::now().iso(), true);
    co_await endLockOut();
}

// The data is read as the other computer left it before anything may be written here. False when what
// wasn't saved here could not be kept.
Task<bool> AppStore::endLockOut() {
    // Two of them, at once or one after the other, would read the data over what was changed since the first
    // has ended.
    if (!otherHolds || std::exchange(endingLockOut, true)) co_return false;
    try {
        std::optional<QString> keepIn;
        if (unsaved) keepIn = backupsFolder();
        co_await reload(keepIn);
        if (!lastChange) noteMissingFile();
    } catch (const std::exception& error) {
        qWarning().noquote() << "store: reading the data again:" << error.what();
        endingLockOut = false;
        co_return false;
    }
    endingLockOut = otherHolds = false;
    holder.reset();
    listeners.notify();
    co_return true;
}

Task<std::optional<QString>> AppStore::reload(std::optional<QString> keepUnsavedIn) {
    saveTimer.stop();
    if (writing) co_await writesDone.passed();
    std::optional<QString> kept;
    if (readOnly() && keepUnsavedIn) {
        kept = co_await keepUnsaved(*keepUnsavedIn);
    }
    co_await load();
    otherWrote = false;
    listeners.notify();
    if (unsaved) saveTimer.start();
    co_return kept;
}

Task<QString> AppStore::keepUnsaved(QString folder) {
    const QString kept = newBackupPath(folder, "quelmo-not-saved-");
    co_await exportBackup(kept, {.force = true, .record = false, .secrets = true});
    co_return kept;
}

Task<> AppStore::writeLock(QString since, bool takingOver) {
    LockFile lock{session, computer, since, Time::now().iso()};
    const QString path = lockPath(), temporary = path + '.' + session + ".tmp";
    const auto write = [path, temporary, takingOver, folder = home, own = session, life = life,
                        lock]() mutable {
        try {
            const DataTurn turn(folder);
            if (!takingOver && otherHolder(path, own)) return;
            lock.sign = life->show(folder);
            replaceFile(path, temporary, QByteArray::fromStdString(writeRecord(lock)));
        } catch (const FileError&) {
            if (takingOver) throw;
        } // the next check writes it again
    };
    co_await background.run(write);
}

Task<> AppStore::releaseLock() {
    if (otherHolds) co_return;
    const auto release = [path = lockPath(), own = session] {
        const FoundLock found = readLock(path);
        if (found.lock && found.lock->session == own) QFile::remove(path);
    };
    co_await background.run(release);
    life = std::make_shared<SignOfLife>();
}
