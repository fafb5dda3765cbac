#include "data/auto_backup.h"

#include "data/store.h"
#include "util/files.h"

#include <QDir>
#include <QFile>

namespace {
constexpr int kept = 7;
constexpr auto clockTolerance = std::chrono::seconds(300);
const QString begin = "quelmo-auto-", date = "\\d{4}-\\d{2}-\\d{2}", part = ".part";

QString withoutZip(const QString& name) { return name.chopped(4); }

// A backup that is far smaller than the one it would replace may miss what the other still has.
bool farRicher(qint64 size, qint64 than) { return size > 2 * than; }

void keepIfRicher(const QString& target, const QString& written, Time at) {
    const QFileInfo old(target);
    if (!old.exists() || !farRicher(old.size(), QFileInfo(written).size())) return;
    QString name = withoutZip(old.fileName()).replace(begin, "quelmo-kept-");
    name = old.path() + '/' + name + at.toQt().toString("_HHmmss");
    QString free = name;
    for (int n = 2; QFile::exists(free + ".zip"); ++n) free = name + '-' + QString::number(n);
    moveFile(target, free + ".zip");
}

// Names of one pattern sort by date.
void prune(const QString& folder, const QString& current, const QRegularExpression& pattern) {
    QFileInfoList ours;
    for (const auto& file : QDir(folder).entryInfoList(QDir::Files, QDir::Name | QDir::Reversed)) {
        const QString name = file.fileName();
        if (name.contains(part) && pattern.match(name.section(part, 0, 0)).hasMatch())
            QFile::remove(file.filePath()); // of a run that was cut off
        else if (pattern.match(name).hasMatch() && name <= current)
            ours.append(file);
    }
    const qint64 size = QFileInfo(folder + '/' + current).size();
    for (const auto& old : ours.mid(kept))
        if (old.fileName() != current && !farRicher(old.size(), size)) QFile::remove(old.filePath());
}

// Moves a finished file to its name.
void finish(const QString& written, const QString& target, Time at) {
    try {
        keepIfRicher(target, written, at);
        moveFile(written, target);
    } catch (...) {
        QFile::remove(written);
        throw;
    }
}

// False when the copy is wanted but could not be made.
bool copyTo(const QString& folder, const QString& backup, const QString& name, const QString& label,
            Time at) {
    if (folder.isEmpty()) return true;
    const QString there = QFileInfo(folder).canonicalFilePath();
    if (there.isEmpty()) return false;
    if (there == QFileInfo(QFileInfo(backup).path()).canonicalFilePath()) return true;
    const QString target = folder + '/' + name, written = target + part;
    try {
        QFile::remove(written);
        if (!QFile::copy(backup, written)) throw FileError("The copy could not be written");
        protectFile(written);
        finish(written, target, at);
    } catch (const std::exception&) {
        QFile::remove(written);
        return false;
    }
    prune(folder, name,
          QRegularExpression('^' + begin + date + '-' + QRegularExpression::escape(label) + "\\.zip$"));
    return true;
}
} // namespace

AutoBackupRunner::AutoBackupRunner(AppStore& store, Places places)
    : store(store)
    , places(std::move(places)) {
    first.setSingleShot(true);
    first.setInterval(20 * 1000);
    hourly.setInterval(3600 * 1000);
    for (QTimer* timer : {&first, &hourly}) timer->callOnTimeout([this] { runIfDue(); });
}

QString AutoBackupRunner::copiesFolder() const {
    return places.copies ? places.copies().trimmed() : QString();
}

void AutoBackupRunner::start() {
    if (hourly.isActive()) return;
    first.start();
    hourly.start();
}

void AutoBackupRunner::stop() {
    first.stop();
    hourly.stop();
}

bool AutoBackupRunner::isDue(Time now) const {
    const AppSettings& settings = store.settings;
    if (settings.autoBackup == AutoBackup::off || store.memberClient || store.readOnly() ||
        store.dataWasLost())
        return false;
    if (!store.savedAt()) return false;
    const auto last = settings.lastAutoBackupAt;
    if (!last || *last > now + clockTolerance) return true;
    if (*store.savedAt() <= *last) return false;
    return last->date().daysTo(now.date()) >= (settings.autoBackup == AutoBackup::weekly ? 7 : 1);
}

Task<AutoBackupResult> AutoBackupRunner::runIfDue() {
    const Time now = Time::now();
    if (running || !isDue(now)) co_return AutoBackupResult::notDue;
    running = true;
    QString problem;
    bool copied = false;
    try {
        copied = co_await writeBackup(now);
    } catch (const std::exception& error) {
        problem = QString::fromUtf8(error.what());
    }
    running = false;
    if (!problem.isEmpty()) {
        store.noteFailedAutoBackup(problem);
        co_return AutoBackupResult::failed;
    }
    store.noteAutoBackup(now, !copied);
    co_return copied ? AutoBackupResult::done : AutoBackupResult::doneWithoutCopy;
}

Task<bool> AutoBackupRunner::writeBackup(Time now) {
    const QString folder = places.backups(), name = fileNameFor(now);
    const QString target = folder + '/' + name, written = target + part;
    co_await store.exportBackup(written, {.record = false});
    const QString copies = copiesFolder();
    const auto putInPlace = [=, label = label()] {
        finish(written, target, now);
        prune(folder, name, QRegularExpression('^' + begin + date + "\\.zip$"));
        return copyTo(copies, target, copyFileNameFor(now, label), label, now);
    };
    co_return co_await background.run(putInPlace);
}

QString AutoBackupRunner::label() const { return deviceLabel(store.deviceId()); }

QString AutoBackupRunner::deviceLabel(const QString& deviceId) {
    static const QRegularExpression others("[^a-z0-9]");
    const QString plain = deviceId.toLower().remove(others);
    return plain.isEmpty() ? "device" : "device-" + plain.right(8);
}

QString AutoBackupRunner::fileNameFor(Time day) { return begin + day.date().toString(Qt::ISODate) + ".zip"; }

QString AutoBackupRunner::copyFileNameFor(Time day, const QString& label) {
    return withoutZip(fileNameFor(day)) + '-' + label + ".zip";
}
