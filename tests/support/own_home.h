#pragma once

#include <QStandardPaths>
#include <QTemporaryDir>

// A home folder for this test program alone: several run at once, and each finds only what it wrote itself.
// What they write for a moment lies there too, and so do the homes of the programs that they start and kill.
class OwnHome {
public:
    OwnHome() {
        for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) qunsetenv(name);
        for (const char* name : {"HOME", "TMPDIR"}) qputenv(name, folder.path().toLocal8Bit());
        QStandardPaths::setTestModeEnabled(true);
    }

private:
    QTemporaryDir folder;
};
