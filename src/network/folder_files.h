#pragma once

#include "network/network_files.h"
#include "util/background.h"

#include <QString>

// The network's files in the shop's folder. It has to go before whoever uses it: what they still wait for
// ends then.
class FolderFiles : public NetworkFiles {
public:
    explicit FolderFiles(QString folder)
        : folder(std::move(folder)) {}
    Task<std::optional<std::string>> read(std::string name) override;
    Task<> replace(std::string name, std::string text) override;
    Task<> append(std::string name, std::string text) override;
    Task<> aside(std::function<void()> work) override;

private:
    QString path(const std::string& name) const { return folder + '/' + QString::fromStdString(name); }

    QString folder;
    Background background;
};
