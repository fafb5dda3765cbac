#include "util/files.h"

#include "util/errors.h"
#include "util/memory.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace {
constexpr auto ownerOnly = QFile::ReadOwner | QFile::WriteOwner;

[[noreturn]] void fail(const QString& path, const QString& reason) {
    throw FileError(QStringLiteral("%1 (%2)").arg(reason, QDir::toNativeSeparators(path)));
}

bool syncToDisk(int file) {
#ifdef F_FULLFSYNC // where fsync leaves the bytes in the drive's own cache
    if (fcntl(file, F_FULLFSYNC) == 0) return true;
#endif
    return fsync(file) == 0;
}

// A renamed file is only safe once its folder is on the disk too.
void syncFolderOf(const QString& path) {
    const int folder = ::open(QFile::encodeName(QFileInfo(path).path()).constData(), O_RDONLY | O_CLOEXEC);
    if (folder < 0) return;
    syncToDisk(folder);
    ::close(folder);
}
// A full disk takes a part first, and says why only when it is given the rest.
void writeAll(QFile& file, std::string_view bytes) {
    while (!bytes.empty()) {
        const qint64 written = file.write(bytes.data(), qint64(bytes.size()));
        if (written <= 0) fail(file.fileName(), file.errorString());
        bytes.remove_prefix(size_t(written));
    }
}
} // namespace

QByteArray readFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Unbuffered)) fail(path, file.errorString());
    QByteArray bytes(file.size(), Qt::Uninitialized);
    useLargePages(bytes.data(), size_t(bytes.size()));
    const qint64 read = std::max(file.read(bytes.data(), bytes.size()), qint64(0));
    bytes.truncate(read);
    bytes += file.readAll(); // nearly always nothing
    if (file.error() != QFile::NoError) fail(path, file.errorString());
    return bytes;
}

void writeFile(const QString& path, const QByteArray& bytes) {
    writePieces(path, [&](const Write& write) { write({bytes.constData(), size_t(bytes.size())}); });
}

void writePieces(const QString& path, const std::function<void(const Write&)>& produce) {
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly | QIODevice::Truncate | QIODevice::Unbuffered, ownerOnly))
        fail(path, file.errorString());
    file.setPermissions(ownerOnly);
    produce([&](std::string_view piece) { writeAll(file, piece); });
    if (!syncToDisk(file.handle())) fail(path, QString::fromLocal8Bit(std::strerror(errno)));
}

void appendToFile(const QString& path, const QByteArray& bytes) {
    QFile file(path);
    const bool isNew = !file.exists();
    if (!file.open(QIODevice::WriteOnly | QIODevice::Append | QIODevice::Unbuffered, ownerOnly))
        fail(path, file.errorString());
    const qint64 before = file.size();
    try {
        writeAll(file, {bytes.constData(), size_t(bytes.size())});
        if (!syncToDisk(file.handle())) fail(path, QString::fromLocal8Bit(std::strerror(errno)));
    } catch (const FileError&) {
        file.resize(before);
        syncToDisk(file.handle());
        throw;
    }
    if (isNew) syncFolderOf(path);
}

void replaceFile(const QString& path, const QString& temporary, const QByteArray& bytes) {
    try {
        writeFile(temporary, bytes);
        moveFile(temporary, path);
    } catch (...) {
        QFile::remove(temporary);
        throw;
    }
}

void moveFile(const QString& from, const QString& to) {
    std::error_code error;
    std::filesystem::rename(QFile::encodeName(from).toStdString(), QFile::encodeName(to).toStdString(),
                            error);
    if (error) fail(to, QString::fromStdString(error.message()));
    syncFolderOf(to);
}

void protectFile(const QString& path) {
    QFile file(path);
    if (!file.setPermissions(ownerOnly) || !file.open(QIODevice::ReadWrite | QIODevice::ExistingOnly))
        fail(path, file.errorString());
    if (!syncToDisk(file.handle())) fail(path, QString::fromLocal8Bit(std::strerror(errno)));
}

void makeFolder(const QString& path) {
    if (!QDir().mkpath(path)) fail(path, QStringLiteral("The folder cannot be created"));
}

void makeSubfolder(const QString& path) {
    if (!QDir().mkdir(path) && !QDir(path).exists())
        fail(path, QStringLiteral("The folder cannot be created"));
}
