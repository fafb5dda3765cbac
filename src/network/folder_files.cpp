#include "network/folder_files.h"

#include "util/files.h"

#include <QFile>

Task<std::optional<std::string>> FolderFiles::read(std::string name) {
    const auto work = [path = path(name)]() -> std::optional<std::string> {
        if (!QFile::exists(path)) return std::nullopt;
        return readFile(path).toStdString();
    };
    auto text = co_await background.run(work);
    co_return text;
}

Task<> FolderFiles::replace(std::string name, std::string text) {
    auto work = [path = path(name), text = std::move(text)] {
        replaceFile(path, path + ".tmp", QByteArray::fromRawData(text.data(), qsizetype(text.size())));
    };
    co_await background.run(std::move(work));
}

Task<> FolderFiles::append(std::string name, std::string text) {
    auto work = [path = path(name), text = std::move(text)] {
        appendToFile(path, QByteArray::fromRawData(text.data(), qsizetype(text.size())));
    };
    co_await background.run(std::move(work));
}

Task<> FolderFiles::aside(std::function<void()> work) { co_await background.run(std::move(work)); }
