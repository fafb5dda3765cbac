#include "data/archive.h"
#include "data/media_name.h"
#include "data/store.h"
#include "models/big_json.h"
#include "util/files.h"

#include <QDebug>
#include <QDir>
#include <QFile>
#include <filesystem>

namespace {
constexpr auto notABackup = trLater("Not a Quelmo backup file");
constexpr auto asideName = "media.before-restore-";

ShopDocument readBackup(QByteArray text) {
    // What other programs made of the text is still read.
    if (!simdjson::validate_utf8(text.constData(), size_t(text.size())))
        text = QString::fromUtf8(text).toUtf8();
    const BigJson json({text.constData(), size_t(text.size())});
    if (!json.root().isObject() || !json["customers"].isList()) throw ShopFormatError(notABackup);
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
        makeFolder(media);
        makeFolder(aside);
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

// Removes the folder of unpacked files, whatever became of the restore.
struct Staging {
    QString folder;
    explicit Staging(QString folder)
        : folder(std::move(folder)) {}
    Staging(const Staging&) = delete;
    ~Staging() { QDir(folder).removeRecursively(); }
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
    const auto staging = std::make_shared<Staging>(mediaDir() + ".restore-" + stamp);
    ShopDocument document = co_await unpacked([path, staging] {
        makeFolder(staging->folder);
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

void AppStore::tidyAfterCrash() {
    for (const QString& name : QDir(home).entryList({"quelmo*.tmp"}, QDir::Files))
        QFile::remove(home + '/' + name);
    // A program that ended during a restore may have left the shop's old data, whose media still stand aside.
    const QStringList leftovers = QDir(home).entryList({asideName + QStringLiteral("*")}, QDir::Dirs);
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
            const QByteArray text = documentOf(path, Document::first);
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
            const QByteArray text = isBareDocument(path) ? readFile(path) : documentOf(path, Document::last);
            return BigJson({text.constData(), size_t(text.size())})["savedAt"].time();
        } catch (const std::exception&) {
            return {};
        }
    };
    co_return co_await background.run(look);
}
