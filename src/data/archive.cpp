#include "data/archive.h"

#include "data/errors.h"
#include "data/folders.h"
#include "data/media_name.h"
#include "l10n/l10n.h"
#include "util/files.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <functional>
#include <memory>
#include <optional>
#include <sys/stat.h>
#include <zip.h>

namespace {
constexpr auto documentName = "data.json", partOfFile = ".part";
constexpr auto mediaFolder = "media/";

struct Discard {
    void operator()(zip_t* zip) const { zip_discard(zip); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
};
using Archive = std::unique_ptr<zip_t, Discard>;

[[noreturn]] void fail(zip_error_t* error) { throw FileError(QString::fromUtf8(zip_error_strerror(error))); }
[[noreturn]] void fail(zip_t* zip) { fail(zip_get_error(zip)); }

Archive openArchive(const QString& path, int flags) {
    int code = 0;
    Archive zip(zip_open(QFile::encodeName(path).constData(), flags, &code));
    if (zip) return zip;
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    const FileError failure(QString::fromUtf8(zip_error_strerror(&error)));
    zip_error_fini(&error);
    throw failure;
}

void add(zip_t* zip, const QByteArray& name, zip_source_t* source, int compression) {
    const zip_int64_t index = source ? zip_file_add(zip, name.constData(), source, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
        zip_source_free(source);
        fail(zip);
    }
    zip_set_file_compression(zip, zip_uint64_t(index), compression, 0);
}

struct Entry {
    zip_uint64_t index;
    QString name;
    qint64 size; // as the archive declares it
};

bool isLink(zip_t* zip, zip_uint64_t index) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(zip, index, 0, &system, &attributes);
    return system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16);
}

void eachEntry(zip_t* zip, const std::function<void(const Entry&)>& visit) {
    const zip_int64_t count = zip_get_num_entries(zip, 0);
    for (zip_uint64_t i = 0; i < zip_uint64_t(count); ++i) {
        zip_stat_t stat;
        if (zip_stat_index(zip, i, 0, &stat) != 0 || !(stat.valid & ZIP_STAT_NAME) || isLink(zip, i))
            continue;
        // A size beyond what can be counted is beyond every limit too.
        const auto size = qint64(std::min<zip_uint64_t>(stat.size, std::numeric_limits<qint32>::max()));
        visit({i, QString::fromUtf8(stat.name), stat.valid & ZIP_STAT_SIZE ? size : 0});
    }
}

QByteArray unpack(zip_t* zip, const Entry& entry) {
    const std::unique_ptr<zip_file_t, Discard> file(zip_fopen_index(zip, entry.index, 0));
    if (!file) fail(zip);
    QByteArray bytes(entry.size, Qt::Uninitialized);
    qint64 done = 0;
    while (done < entry.size) {
        const zip_int64_t read = zip_fread(file.get(), bytes.data() + done, zip_uint64_t(entry.size - done));
        if (read < 0) fail(zip_file_get_error(file.get()));
        if (read == 0) throw FileError(QStringLiteral("The archive is cut off"));
        done += read;
    }
    char more;
    const zip_int64_t beyond = zip_fread(file.get(), &more, 1);
    if (beyond < 0) fail(zip_file_get_error(file.get()));
    if (beyond > 0) throw ShopFormatError(trLater("The backup contains a file that is too large."));
    return bytes;
}

std::optional<QString> mediaNameOf(const QString& entryName) {
    if (!entryName.startsWith(QLatin1String(mediaFolder))) return {};
    const QString name = entryName.mid(qsizetype(strlen(mediaFolder)));
    if (!isSafeMediaName(name)) return {};
    return name;
}
} // namespace

QString newBackupPath(const QString& folder, const QString& prefix) {
    const QString name = folder + '/' + prefix + fileStamp(Time::now());
    QString path = name + ".zip";
    for (int n = 2;; ++n) {
        // The unfinished file takes the name.
        QFile unfinished(path + partOfFile);
        const bool ours = unfinished.open(QIODevice::WriteOnly | QIODevice::NewOnly);
        if (!ours && !unfinished.exists()) return path; // the folder can't be written to, as will be told
        if (ours && !QFile::exists(path)) return path;
        if (ours) unfinished.remove();
        path = name + '-' + QString::number(n) + ".zip";
    }
}

// Writes an archive whole or not at all. `fill` adds its entries, whose sources must live as long.
template <class Fill> static void replaceArchive(const QString& path, Fill fill) {
    const QString unfinished = path + partOfFile;
    try {
        // The archive takes over the rights of the file that stands there.
        writeFile(unfinished, {});
        Archive zip = openArchive(unfinished, ZIP_CREATE | ZIP_TRUNCATE);
        fill(zip.get());
        if (zip_close(zip.get()) != 0) fail(zip.get());
        (void)zip.release();
        protectFile(unfinished);
        moveFile(unfinished, path);
    } catch (...) {
        QFile::remove(unfinished);
        throw;
    }
}

void writeArchive(const QString& path, const QList<std::pair<QString, QByteArray>>& files) {
    replaceArchive(path, [&](zip_t* zip) {
        for (const auto& [name, text] : files)
            add(zip, name.toUtf8(), zip_source_buffer(zip, text.constData(), zip_uint64_t(text.size()), 0),
                ZIP_CM_DEFLATE);
    });
}

// Unfinished ones of programs that were ended. Nobody writes at a backup for a day.
static void removeCutOffBackups(const QString& folder) {
    const QDateTime longAgo = QDateTime::currentDateTime().addDays(-1);
    for (const QFileInfo& file : QDir(folder).entryInfoList({"quelmo-*.zip.part*"}, QDir::Files))
        if (file.lastModified() < longAgo) QFile::remove(file.filePath());
}

void writeBackupArchive(const QString& path, const std::string& document, const QString& mediaDir) {
    if (qint64(document.size()) > largestBackupEntry) throw FileError("The data is too large for a backup");
    removeCutOffBackups(QFileInfo(path).path());
    replaceArchive(path, [&](zip_t* zip) {
        add(zip, documentName, zip_source_buffer(zip, document.data(), document.size(), 0), ZIP_CM_DEFLATE);
        for (const QFileInfo& file : QDir(mediaDir).entryInfoList(QDir::Files | QDir::Hidden, QDir::NoSort)) {
            const QByteArray from = QFile::encodeName(file.filePath());
            add(zip, mediaFolder + file.fileName().toUtf8(), zip_source_file(zip, from.constData(), 0, -1),
                ZIP_CM_STORE);
        }
    });
}

QByteArray unpackBackup(const QString& path, const QString& mediaTo, qint64 mostBytes) {
    const Archive zip = openArchive(path, ZIP_RDONLY);
    QByteArray document;
    qint64 total = 0;
    eachEntry(zip.get(), [&](const Entry& entry) {
        const QString name = QString(entry.name).replace('\\', '/');
        const auto media = mediaNameOf(name);
        if (!media && name != QLatin1String(documentName)) return;
        if (entry.size > largestBackupEntry)
            throw ShopFormatError(trLater("The backup contains a file that is too large."));
        total += entry.size;
        if (total > mostBytes) throw ShopFormatError(trLater("The backup is too large."));
        if (entry.size == 0) return;
        const QByteArray bytes = unpack(zip.get(), entry);
        if (media)
            writeFile(mediaTo + '/' + *media, bytes);
        else
            document = bytes;
    });
    if (document.isEmpty()) throw ShopFormatError(trLater("Not a Quelmo backup file"));
    return document;
}

QByteArray documentOf(const QString& path, Document which) {
    const Archive zip = openArchive(path, ZIP_RDONLY);
    std::optional<Entry> found;
    eachEntry(zip.get(), [&](const Entry& entry) {
        if (entry.name == QLatin1String(documentName) && (!found || which == Document::last)) found = entry;
    });
    return found && found->size <= largestBackupEntry ? unpack(zip.get(), *found) : QByteArray();
}

void replaceDocument(const QString& path, const std::string& document) {
    Archive zip = openArchive(path, 0);
    const zip_int64_t place = zip_name_locate(zip.get(), documentName, 0);
    if (place < 0) fail(zip.get());
    zip_source_t* source = zip_source_buffer(zip.get(), document.data(), document.size(), 0);
    if (!source || zip_file_replace(zip.get(), zip_uint64_t(place), source, 0) != 0) {
        zip_source_free(source);
        fail(zip.get());
    }
    if (zip_close(zip.get()) != 0) fail(zip.get());
    (void)zip.release();
}

std::string indentedJson(std::string_view compact) {
    std::string out;
    out.reserve(compact.size() + compact.size() / 2);
    size_t depth = 0;
    const auto newLine = [&] { out.append(1, '\n').append(2 * depth, ' '); };
    bool inText = false;
    for (size_t i = 0; i < compact.size(); ++i) {
        const char c = compact[i];
        if (inText) {
            out += c;
            if (c == '\\') out += compact[++i];
            inText = c != '"';
            continue;
        }
        const bool opens = c == '{' || c == '[', closes = c == '}' || c == ']';
        const bool empty = opens && (compact[i + 1] == '}' || compact[i + 1] == ']');
        if (closes) {
            --depth;
            newLine();
        }
        out += c;
        inText = c == '"';
        if (empty)
            out += compact[++i];
        else if (opens) {
            ++depth;
            newLine();
        } else if (c == ',')
            newLine();
        else if (c == ':')
            out += ' ';
    }
    return out;
}

std::string backupText(std::string compact) {
    std::string indented = indentedJson(compact);
    return qint64(indented.size()) <= largestBackupEntry ? indented : compact;
}
