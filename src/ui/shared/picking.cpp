#include "ui/shared/picking.h"
#include "l10n/l10n.h"
#include "ui/kit/messages.h"
#include "ui/kit/window.h"
#include "ui/shared/camera.h"
#include "ui/shared/take_photo.h"
#include "util/background.h"
#include "util/errors.h"
#include "util/files.h"

#include <QBuffer>
#include <QFileDialog>
#include <QFileInfo>
#include <QImageReader>

FileTypes spreadsheetFiles() {
    return {tr("Spreadsheet (CSV or Excel)"), {"csv", "tsv", "txt", "xlsx", "xlsm", "xls"}};
}
FileTypes backupFiles() { return {tr("Quelmo backup"), {"zip", "json"}}; }
static FileTypes pictureFiles() {
    return {tr("Photos"), {"jpg", "jpeg", "png", "heic", "heif", "webp", "gif", "bmp", "tif", "tiff"}};
}

static Background& reading() {
    static Background background(1);
    return background;
}

static Task<QStringList> askTheSystem(FileQuestion question) {
    QStringList patterns; // some systems tell capitals from small letters
    for (const QString& extension : question.types.extensions)
        patterns << "*." + extension << "*." + extension.toUpper();
    const auto open = [&]() -> Answer<QStringList>::Wait {
        auto* dialog = new QFileDialog(Window::current(), {}, question.folder,
                                       question.types.label + " (" + patterns.join(' ') + ')');
        dialog->setAttribute(Qt::WA_DeleteOnClose);
        dialog->setOption(QFileDialog::HideNameFilterDetails);
        dialog->setFileMode(question.several ? QFileDialog::ExistingFiles : QFileDialog::ExistingFile);
        if (question.folders) {
            dialog->setFileMode(QFileDialog::Directory);
            dialog->setOption(QFileDialog::ShowDirsOnly);
        }
        const Answer<QStringList> chosen; // the dialog alone can give it
        const auto take = [chosen, dialog](int result) {
            chosen.give(result == QDialog::Accepted ? dialog->selectedFiles() : QStringList());
        };
        QObject::connect(dialog, &QDialog::finished, dialog, take);
        dialog->open();
        return chosen;
    };
    auto chosen = open();
    co_return co_await chosen;
}
std::function<Task<QStringList>(FileQuestion)> askForFiles = askTheSystem;

Task<std::optional<PickedFile>> pickFile(FileTypes types, QString initialFolder) {
    const QStringList paths = co_await askForFiles({types, initialFolder});
    if (paths.isEmpty()) co_return std::nullopt;
    const QString path = paths[0];
    const QByteArray bytes = co_await reading().run([path] { return readFile(path); });
    co_return PickedFile{QFileInfo(path).fileName(), bytes};
}

Task<std::optional<QString>> pickFolder() {
    const QStringList paths = co_await askForFiles({.folders = true});
    if (paths.isEmpty() || paths[0].trimmed().isEmpty()) co_return std::nullopt;
    co_return paths[0];
}

// By how it begins: some kinds can be kept and sent, but not shown on every computer.
static bool isPicture(QByteArray bytes) {
    if (bytes.mid(4, 4) == "ftyp" || bytes.mid(8, 4) == "WEBP") return true;
    if (bytes.startsWith("II*") || bytes.startsWith("MM")) return true; // TIFF
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::ReadOnly);
    return QImageReader(&buffer).canRead();
}

static Photo readPhoto(const QString& path) {
    const QString name = QFileInfo(path).fileName().toLower();
    const QByteArray bytes = readFile(path);
    if (!isPicture(bytes)) throw ShownError(tr("This image could not be read. Use a PNG or JPG file."));
    return {bytes, name.endsWith(".png") ? "png" : name.endsWith(".heic") ? "heic" : "jpg"};
}

static Photo asJpeg(QImage image) {
    constexpr int longest = 1800, quality = 82;
    if (std::max(image.width(), image.height()) > longest)
        image = image.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    Photo photo{.extension = "jpg"};
    QBuffer buffer(&photo.bytes);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "JPEG", quality);
    return photo;
}

Task<QList<Photo>> pickPhotos(PhotoSource source) {
    QList<Photo> photos;
    if (source == PhotoSource::camera) {
        const auto taken = co_await takePhoto();
        if (taken) photos << co_await reading().run([image = *taken] { return asJpeg(image); });
        co_return photos;
    }
    const QStringList paths = co_await askForFiles({.types = pictureFiles(), .several = true});
    std::exception_ptr error;
    QStringList unread;
    for (const QString& path : paths) {
        try {
            photos << co_await reading().run([path] { return readPhoto(path); });
        } catch (const std::exception&) {
            error = std::current_exception();
            unread << QFileInfo(path).fileName();
        }
    }
    if (error && photos.isEmpty()) std::rethrow_exception(error);
    if (error) snack(photoErrorMessage(error) + " (" + unread.join(", ") + ')');
    co_return photos;
}

QString photoErrorMessage(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const CameraDenied&) {
        return tr(
            "Quelmo may not use the camera or photos. Allow it in the system settings, then try again.");
    } catch (...) {
        return tr("Could not add photo: {error}", {{"error", friendlyError(error)}});
    }
}
