#pragma once

#include "util/task.h"

#include <functional>
#include <optional>
#include <string>

// The files that the network keeps beside the data file, by their names. What can't be read or written is
// thrown as FileError.
class NetworkFiles {
public:
    virtual ~NetworkFiles() = default;
    virtual Task<std::optional<std::string>> read(std::string name) = 0; // none when there is no such file
    virtual Task<> replace(std::string name, std::string text) = 0;      // whole or not at all
    // Long work on what nobody else touches meanwhile, away from the interface.
    virtual Task<> aside(std::function<void()> work) = 0;
    // When this fails, the file is as it was; only a crash may leave a part of the text.
    virtual Task<> append(std::string name, std::string text) = 0;
};
