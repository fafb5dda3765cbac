#include "data/archive.h"
#include "data/media_name.h"
#include "data/sign_of_life.h"
#include "data/store.h"
#include "models/big_json.h"
#include "util/files.h"

#include <QDebug>
#include <QDir>
#include <QFile>
#include <filesystem>

namespace {
constexpr auto notABackup = trLater("Not a Quelmo backup file");
constexpr auto asideName = "media.before-restore-", stagingName = "media.restore-";

[[noreturn]] void refuseEmptyRecords() {
    throw ShopFormatError(trLater("The backup holds too many empty records."));
}

// The text of a stranger's file. What other programs made of it is still read; but millions of records with
// nothing in them, which this program never writes, would take far more memory than their text.
QByteArray readable(QByteArray text) {
    constexpr qsizetype few = 100'000, shortest = 48;
    const auto records = std::count(text.cbegin(), text.cend(), '{');
    if (records > few && text.size() / records < shortest) refuseEmptyRecords();
    mendUtf8(text);
    return text;
}

ShopDocument readBackup(QByteArray text) {
    text = readable(std::move(text));
    const BigJson json({text.constData(), size_t(text.size())});
    if (!json.root().isObject() || !json["customers"].isList()) throw ShopFormatError(notABackup);
    size_t memory = 0;
    const ShopData kinds;
    ShopData::eachList(kinds, [&]<class T>(const char* key, const Records<T>&) {
        if (json[key].isList()) memory += json[key].list().size() * sizeof(T);
    });
    constexpr size_t little = 100'000'000;
    if (memory > little + 4 * size_t(text.size())) refuseEmptyRecords();
    return ShopDocument::read(json);
}

bool isBareDocument(const QString& path) { return path.endsWith(".json", Qt::CaseInsensitive); }

void moveInto(const QString& folder, const QFileInfo& file) {
    std::filesystem::rename(QFile::encodeName(file.filePath()).toStdString(),
                            QFile::encodeName(folder + '/' + file.fileName()).toStdString());
}

QFileInfoList filesIn(const QString& folder) {
    return QDir(folder).entryInfoList(QDir::Files | QDir::Hidden, QDir::NoSort);
}

} // namespace

// The media of a backup change places with the shop's own, which are kept until the data is on the disk.
struct AppStore::MediaSwap {
    QString media, restored, aside;

    QStringList movedIn = {};

    void swapIn() {
        makeSubfolder(media);
        makeSubfolder(aside);
        try {
            for (const auto& file : filesIn(media)) moveInto(aside, file);
            for (const auto& file : filesIn(restored)) {
                moveInto(media, file);
                movedIn.append(file.fileName());
            }
        } catch (...) {
            putBack();
            throw;
        }
    }
    void putBack() const {
        for (const QString& name : movedIn) QFile::remove(media + '/' + name);
        for (const auto& file : filesIn(aside)) moveInto(media, file);
        QDir().rmdir(aside);
    }
};

namespace {

// Removes the folder of unpacked files, whatever became of the restore. Another program sees that it goes on.
struct Staging {
    QString folder;
    SignOfLife life;
    explicit Staging(QString folder)
        : folder(std::move(folder)) {}
    Staging(const Staging&) = delete;
    ~Staging() { QDir(folder).removeRecursively(); }
    void make() {
        makeSubfolder(folder);
        life.show(folder);
    }
};
} // namespace

void AppStore::takeOverBackup(ShopDocument&& document) {
    refuseWhenReadOnly();
    apply(std::move(document));
    startAfresh();
    changed();
}

Task<> AppStore::takeOverBackup(std::shared_ptr<MediaSwap> media, ShopDocument& document) {
    co_await background.run([media] { media->swapIn(); });
    if (readOnly()) co_await background.run([media] { media->putBack(); });
    takeOverBackup(std::move(document));
}

// Refusals come in English from the other thread, and are translated here.
Task<ShopDocument> AppStore::unpacked(std::function<ShopDocument()> unpack) {
    try {
        co_return co_await background.run(std::move(unpack));
    } catch (const ShopFormatError& error) {
        throw ShopFormatError(tr(error.message));
    }
}

Task<> AppStore::importJson(QByteArray text) {
    refuseWhenReadOnly();
    takeOverBackup(co_await unpacked([text] { return readBackup(text); }));
}

Task<> AppStore::importBackup(QString path) {
    refuseWhenReadOnly();
    if (isBareDocument(path)) {
        takeOverBackup(co_await unpacked([path] { return readBackup(readFile(path)); }));
        co_return;
    }
    const QString stamp = QString::number(Time::now().micros() / 1000);
    const auto staging = std::make_shared<Staging>(home + '/' + stagingName + stamp);
    ShopDocument document = co_await unpacked([path, staging] {
        staging->make();
        const qint64 most = std::max(maxBackupBytes, 2 * QFileInfo(path).size());
        return readBackup(unpackBackup(path, staging->folder, most));
    });
    const auto swap =
        std::make_shared<MediaSwap>(MediaSwap{mediaDir(), staging->folder, home + '/' + asideName + stamp});
    const MediaStay stay(*this);
    co_await mediaTurns.run([&] { return takeOverBackup(swap, document); });
    // Only now is the old state gone for good. If the save failed, the old media wait for the next start.
    const bool saved = co_await flush();
    if (saved) co_await background.run([swap] { QDir(swap->aside).removeRecursively(); });
}

// On another thread: they may be large, and nobody waits for it.
Task<> AppStore::removeFolders(QStringList names) {
    if (names.isEmpty()) co_return;
    const auto remove = [names, folder = home] {
        for (const QString& name : names) QDir(folder + '/' + name).removeRecursively();
    };
    co_await background.run(remove);
}

void AppStore::tidyAfterCrash() {
    for (const QString& name : QDir(home).entryList({"quelmo*.tmp"}, QDir::Files))
        QFile::remove(home + '/' + name);
    // A program that ended during a restore may have left the shop's old data, whose media still stand aside.
    const auto leftBy = [this](const char* name) {
        return QDir(home).entryList({name + QStringLiteral("*")}, QDir::Dirs);
    };
    const QStringList unpacked = leftBy(stagingName);
    for (const QString& name : unpacked)
        if (SignOfLife::isShown(home + '/' + name)) return; // it still restores: its data was taken over
    removeFolders(unpacked);
    const QStringList leftovers = leftBy(asideName);
    if (leftovers.isEmpty()) return; // as nearly always: the shop needn't be looked through
    const QSet<QString> named = mediaNamedIn(*this);
    for (const QString& name : leftovers) {
        const QString aside = home + '/' + name;
        try {
            for (const auto& file : filesIn(aside))
                if ((lostData || named.contains(file.fileName())) &&
                    !QFile::exists(mediaDir() + '/' + file.fileName()))
                    moveInto(mediaDir(), file);
            QDir(aside).removeRecursively();
        } catch (const std::exception& error) {
            qWarning() << "store: media of before a restore:" << error.what();
        }
    }
}

// --- What a backup says about itself ---

Task<std::optional<AppStore::Origin>> AppStore::backupOrigin(QString path) {
    Background background;
    const auto look = [path]() -> std::optional<Origin> {
        try {
            const QByteArray text = readable(documentOf(path, Document::first));
            const BigJson json({text.constData(), size_t(text.size())});
            if (json["deviceId"].isNull() && json["device"].isNull()) return {};
            return Origin{json["deviceId"].text(), json["device"].text()};
        } catch (const std::exception&) {
            return {};
        }
    };
    co_return co_await background.run(look);
}

Task<std::optional<Time>> AppStore::backupSavedAt(QString path) {
    Background background;
    const auto look = [path]() -> std::optional<Time> {
        try {
            const QByteArray text =
                readable(isBareDocument(path) ? readFile(path) : documentOf(path, Document::last));
            return BigJson({text.constData(), size_t(text.size())})["savedAt"].time();
        } catch (const std::exception&) {
            return {};
        }
    };
    co_return co_await background.run(look);
}
