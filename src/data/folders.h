#pragma once

#include "util/time.h"

#include <QString>

// Where this person's files are on this computer. They are made when they are missing.
QString shopFolder();
QString backupsFolder();
QString exportsFolder();
QString reportsFolder(); // saved documents

// 2025-03-07_142530, for the names of files.
QString fileStamp(Time at);
