#pragma once

#include "util/task.h"

#include <string>

// What has to happen whenever the data file is written, so that a crash between two files loses nothing.
class DataFileCompany {
public:
    virtual ~DataFileCompany() = default;
    // The text of the data file is taken this very moment. What this returns is stored inside the file.
    virtual std::string textTaken() = 0;
    virtual Task<> beforeWriting() { co_return; } // when this fails, the data file isn't written
    virtual Task<> afterWriting() { co_return; }  // only when it was written
};
