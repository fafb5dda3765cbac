#pragma once

#include <QByteArray>
#include <QList>
#include <QString>
#include <string>
#include <utility>

// Backup archives: the shop's data as "data.json", and its media files. For work in the background.

constexpr qint64 largestBackupEntry = 512LL * 1024 * 1024;

// A path that no other backup gets, not even one that is written now: prefix, date and time.
QString newBackupPath(const QString& folder, const QString& prefix);

// Readable by its owner only, and on the disk when this returns. What had the name before stays until then.
void writeBackupArchive(const QString& path, const std::string& document, const QString& mediaDir);

// Unpacks what belongs to a backup and nothing else: returns the document and puts media files into the
// folder. An archive is a stranger's file: sizes are limited and names can't lead out of the folder.
// Throws ShopFormatError with an English text.
QByteArray unpackBackup(const QString& path, const QString& mediaTo, qint64 mostBytes);

// The document alone; empty when there is none or it is too large.
enum class Document { first, last };
QByteArray documentOf(const QString& path, Document which);

// Puts another document in the place of the one that is there.
void replaceDocument(const QString& path, const std::string& document);

// Compact JSON with every member and element on a line of its own, indented by two blanks.
std::string indentedJson(std::string_view compact);

// The same, or what was given where that would be too large to be restored.
std::string backupText(std::string compact);

// A new archive of texts by their names, or one in the place of another.
void writeArchive(const QString& path, const QList<std::pair<QString, QByteArray>>& files);
