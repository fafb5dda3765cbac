#pragma once

#include "util/task.h"

#include <QApplication>
#include <QTemporaryDir>

// The whole program of a benchmark of screens, with a shop in a folder of its own.
inline int measureScreens(int argc, char** argv, Task<> (*measure)(QString)) {
    QApplication app(argc, argv);
    const QTemporaryDir folder;
    const auto measuring = measure(folder.path());
    return QApplication::exec();
}
