#pragma once

#include "util/task.h"

#include <QByteArray>
#include <QList>
#include <QString>
#include <QStringList>
#include <exception>
#include <functional>
#include <optional>

// The one way to take files and photos from a person.

struct FileTypes {
    QString label; // translated
    QStringList extensions;
};
FileTypes spreadsheetFiles();
FileTypes backupFiles();

struct PickedFile {
    QString name; // without its folder
    QByteArray bytes;
};
// None when nothing was chosen; errors of reading reach the caller.
Task<std::optional<PickedFile>> pickFile(FileTypes types, QString initialFolder = {});

// Its path; none when nothing was chosen.
Task<std::optional<QString>> pickFolder();

struct Photo {
    QByteArray bytes;
    QString extension; // png, heic or jpg
};
enum class PhotoSource {
    files, // several at once, as they are
    camera // one, scaled down
};
Task<QList<Photo>> pickPhotos(PhotoSource source);
// What to say when picking photos failed.
QString photoErrorMessage(std::exception_ptr error);

// Asks for files and gives their paths: none when nothing was chosen. Tests answer in its place.
struct FileQuestion {
    FileTypes types;
    QString folder;
    bool several = false;
    bool folders = false; // one of them, in place of files
};
extern std::function<Task<QStringList>(FileQuestion)> askForFiles;
