#pragma once

#include "util/task.h"

// The data file couldn't be read and was set aside. Nothing goes on until somebody restores a backup or says
// that the shop begins anew.
Task<> decideAboutLostData();
