#include "ui/purchases/receipt_file.h"
#include "data/store.h"
#include "ui/documents/reports.h"
#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/messages.h"
#include "ui/kit/picture.h"
#include "ui/kit/text.h"
#include "ui/shared/picking.h"
#include "util/background.h"
#include "util/files.h"

#include <QFileInfo>

static QString kindOf(const QString& fileName) {
    const QString kind = QFileInfo(fileName).suffix().toLower();
    return QStringList{"pdf", "png", "webp", "heic"}.contains(kind) ? kind : "jpg";
}

Task<bool> ReceiptFile::choose() {
    const auto file =
        co_await pickFile({tr("Receipt (image or PDF)"), {"jpg", "jpeg", "png", "pdf", "heic", "webp"}});
    if (!file) co_return false;
    if (file->bytes.isEmpty()) throw ShownError(tr("The file is empty."));
    bytes = file->bytes;
    newKind = kindOf(file->name);
    co_return edited = true;
}

void ReceiptFile::remove() {
    stored.reset();
    bytes.clear();
    edited = true;
}

Task<> ReceiptFile::save() {
    if (!isNew()) co_return;
    stored = co_await shopKeeper().saveReceiptFile(bytes, newKind);
    bytes.clear();
}

QString ReceiptFile::kind() const { return isNew() ? newKind : kindOf(stored.value_or(QString())); }

Task<AiFile> ReceiptFile::toRead() const {
    const QString kind = this->kind();
    const QString type = kind == "pdf" ? "application/pdf" : "image/" + (kind == "jpg" ? "jpeg" : kind);
    if (isNew()) co_return AiFile{bytes, type};
    static Background reading(1);
    const QString path = store->mediaFile(*stored);
    const QByteArray read = co_await reading.run([path] { return readFile(path); });
    co_return AiFile{read, type};
}

Element ReceiptFile::preview() const {
    constexpr int size = 74;
    const QString kind = this->kind();
    const auto sign = [](const char* name, double size, QRgb color) {
        return box(centered(icon(name, size, color))).look({.fill = theme::field, .radius = 10});
    };
    if (!isThere()) return sign("receipt_long", 28, theme::hint).size(size, size);
    if (kind == "pdf") return sign("picture_as_pdf", 32, theme::lavender).size(size, size);
    if (kind == "heic" && isNew()) return sign("image", 32, theme::lavender).size(size, size);
    if (isNew()) return picture(bytes).radius(10).size(size, size);
    const QString path = store->mediaFile(*stored);
    if (!QFileInfo::exists(path)) return sign("broken_image", 32, theme::hint).size(size, size);
    return pictureFile(path).radius(10).size(size, size);
}

Task<> openReceipt(QString name) {
    try {
        const QString path = store->mediaFile(name);
        if (!QFileInfo::exists(path)) throw FileError("File not found: " + path);
        co_await deliverFiles({path});
    } catch (const std::exception&) {
        snack(
            tr("Could not open the receipt: {error}", {{"error", friendlyError(std::current_exception())}}));
    }
}
