#pragma once

#include <QDir>
#include <QFile>
#include <QStandardPaths>
#include <QTemporaryDir>

// A home folder for this test program alone: several run at once, and each finds only what it wrote itself.
// What they write for a moment lies there too, and so do the homes of the programs that they start and kill.
// Nothing opens on the desktop, whether or not there is one.
class OwnHome {
public:
    OwnHome() {
        for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) qunsetenv(name);
        for (const char* name : {"HOME", "TMPDIR"}) qputenv(name, folder.path().toLocal8Bit());
        QDir(folder.path()).mkdir("bin");
        for (const char* opener : {"xdg-open", "xdg-email", "gdbus"})
            QFile::link("/bin/true", folder.filePath("bin/") + opener);
        qputenv("PATH", folder.filePath("bin:").toLocal8Bit() + qgetenv("PATH"));
        QStandardPaths::setTestModeEnabled(true);
    }

private:
    QTemporaryDir folder;
};
