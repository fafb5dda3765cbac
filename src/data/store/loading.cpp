#include "data/auto_backup.h"
#include "data/folders.h"
#include "data/lost_file.h"
#include "data/store.h"
#include "models/big_json.h"
#include "util/files.h"

#include <QDir>
#include <QSysInfo>

// Opening the shop, and reading its data file.

namespace {
constexpr auto lostMark = "/data.lost";

QString idOfComputer(const QString& folder) {
    const QString path = folder + "/device.id";
    try {
        if (QFile::exists(path)) {
            const QString id = QString::fromUtf8(readFile(path)).trimmed();
            if (!id.isEmpty()) return id;
        }
        const QString id = newId();
        writeFile(path, id.toUtf8());
        return id;
    } catch (const FileError&) {
        return newId();
    }
}

struct LoadedFile {
    std::optional<ShopDocument> document;
    FileMark mark;
    QString problem;     // empty when all is well
    bool mended = false; // the file held what isn't UTF-8
};

LoadedFile loadFile(const QString& path) {
    LoadedFile loaded;
    if (!QFile::exists(path)) return loaded;
    try {
        QByteArray text = readFile(path);
        loaded.mark = FileMark::of(text);
        const auto read = [&] {
            return ShopDocument::read(BigJson({text.constData(), size_t(text.size())}));
        };
        try {
            loaded.document = read();
        } catch (const UnreadableData&) {
            if (!mendUtf8(text)) throw;
            loaded.document = read();
            loaded.mended = true;
        }
    } catch (const std::exception& error) {
        loaded.problem = QString::fromUtf8(error.what());
    }
    return loaded;
}

// The next save replaces the file, but its copy stays for good. One for each state of it, however often the
// program starts.
void keepCopy(const QString& path) {
    const QByteArray bytes = readFile(path);
    const QString prefix = path + ".unreadable-";
    const QFileInfo pattern(prefix + '*');
    for (const QFileInfo& copy : pattern.dir().entryInfoList({pattern.fileName()}, QDir::Files))
        if (copy.suffix() != "tmp" && copy.size() == bytes.size() && readFile(copy.filePath()) == bytes)
            return;
    const QString copy = prefix + QString::number(Time::now().micros() / 1000);
    replaceFile(copy, copy + ".tmp", bytes);
}
} // namespace

Task<std::unique_ptr<AppStore>> AppStore::open(Places places) {
    auto opened = co_await openIn(shopFolder());
    opened->autoBackups = std::make_unique<AutoBackupRunner>(
        *opened, AutoBackupRunner::Places{backupsFolder, places.backupCopyDir});
    opened->autoBackups->start();
    co_return opened;
}

Task<std::unique_ptr<AppStore>> AppStore::openIn(QString folder) {
    makeFolder(folder + "/media");
    std::unique_ptr<AppStore> opened(new AppStore(folder));
    const QString name = QSysInfo::machineHostName();
    if (!name.isEmpty()) opened->computer = name;
    opened->computerId = idOfComputer(folder);
    opened->lostData = QFile::exists(opened->lostMarkPath());
    co_await opened->checkLock();
    co_await opened->load();
    if (!opened->readOnly()) {
        opened->noteMissingFile();
        opened->tidyAfterCrash();
    }
    opened->lockTimer.start();
    co_return opened;
}

QString AppStore::dataPath() const { return home + "/quelmo_data.json"; }
QString AppStore::lostMarkPath() const { return home + lostMark; }
bool dataFileWasMissing(const AppStore& shop) { return QFileInfo(shop.folder() + lostMark).size() > 0; }

Task<> AppStore::load() {
    const QString path = dataPath();
    if (std::exchange(saveFailed, false)) errorNow = nullptr; // there is nothing left of what wasn't saved
    const auto read = [path] { return loadFile(path); };
    LoadedFile loaded = co_await background.run(read);
    if (!loaded.problem.isEmpty())
        co_await setAside(loaded.problem);
    else if (loaded.document) {
        if (loaded.mended) {
            co_await background.run([path] { keepCopy(path); });
            // It was set aside before, and nothing has been saved in its place.
            if (!dataFileWasMissing(*this)) lostData = false;
        }
        const QString left = loaded.document->writeId.section('@', 1);
        apply(std::move(*loaded.document));
        mark = left;
    }
    knownFile = loaded.mark;
    // The file is gone: what is here is all there is.
    unsaved = loaded.mark.size < 0 && loaded.problem.isEmpty() && lastChange;
}

Task<> AppStore::setAside(QString problem) {
    errorNow = [problem] {
        return tr("Data file could not be read and was set aside: {error}", {{"error", problem}});
    };
    const QString path = dataPath(), mark = lostMarkPath();
    const auto keep = [path, mark] {
        writeFile(mark, {});
        keepCopy(path);
    };
    co_await background.run(keep);
    lostData = true;
}

// A shop that has pictures or other computers has had data.
void AppStore::noteMissingFile() {
    const bool isNew =
        QDir(mediaDir()).isEmpty(QDir::Files) && QDir(home).entryList({"shop_*"}, QDir::Files).isEmpty();
    if (knownFile.size >= 0 || isNew) return;
    errorNow = [] { return tr("The data file is missing."); };
    expectData();
}

void AppStore::expectData() {
    try {
        writeFile(lostMarkPath(), "missing");
    } catch (const FileError&) {
    } // the next save writes it first
    lostData = true;
    listeners.notify();
}

void AppStore::startAfresh() {
    lostData = false; // the mark goes with the next save
    saveQuietly();
}

void AppStore::apply(ShopDocument&& document) {
    static_cast<ShopData&>(*this) = std::move(document.data);
    mark.clear();
    if (signedIn && !settings.technicians.contains(*signedIn)) signedIn.reset();
    if (document.savedAt) lastChange = document.savedAt;
    if (document.sameIds)
        log(trn(document.sameIds, "1 record had the id of another one and got a new one",
                "{n} records had the id of another one and got a new one"));
    for (Ref<Job>& job : jobs) {
        if (isOpen(job->status) || !job->hasUnlockSecret()) continue;
        const auto cleared = std::make_shared<Job>(*job);
        cleared->unlockCode.clear();
        cleared->unlockPattern.clear();
        job = cleared;
    }
}
