#pragma once

#include <QByteArray>
#include <QString>
#include <functional>
#include <string_view>

// Files that hold the shop's data: readable by their owner only, and failures are thrown as `FileError`.

QByteArray readFile(const QString& path);

// Writes a new file, or replaces one, and returns when the bytes are on the disk.
void writeFile(const QString& path, const QByteArray& bytes);
// The same for what is too large to be held as a whole: it is handed over piece by piece.
using Write = std::function<void(std::string_view)>;
void writePieces(const QString& path, const std::function<void(const Write&)>& produce);

// Adds to the end of a file, and returns when the bytes are on the disk. When that fails, the file is as it
// was.
void appendToFile(const QString& path, const QByteArray& bytes);

// Replaces a file whole or not at all, by way of a second file beside it.
void replaceFile(const QString& path, const QString& temporary, const QByteArray& bytes);

// Moves a file, replacing one that has the name, in one step.
void moveFile(const QString& from, const QString& to);

// Keeps a file that somebody else wrote from other people, and returns when it is on the disk.
void protectFile(const QString& path);

void makeFolder(const QString& path);
// Only the last one of the path: where a disk has dropped out, the folders on it are not begun anew.
void makeSubfolder(const QString& path);
