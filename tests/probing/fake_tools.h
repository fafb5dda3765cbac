#pragma once

#include "probing/outside_program.h"

#include <QFile>
#include <QTemporaryDir>
#include <signal.h>

// Small programs in the place of the real ones. They run in this folder, so they can answer with its files.
class FakeTools {
public:
    void program(const QString& name, const QByteArray& script) {
        file(name, "#!/bin/bash\n" + script);
        QFile::setPermissions(path(name), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    void file(const QString& name, const QByteArray& text) {
        QFile file(path(name));
        if (!file.open(QFile::WriteOnly) || file.write(text) != text.size()) qFatal("no space for the tools");
    }
    // Whether the program still runs that began with: echo $$ > pid
    bool isRunning() const {
        QFile file(path("pid"));
        const int pid = file.open(QFile::ReadOnly) ? file.readAll().trimmed().toInt() : 0;
        return pid > 0 && ::kill(pid, 0) == 0;
    }
    QString path(const QString& name) const { return folder.filePath(name); }

private:
    QTemporaryDir folder;
    ProgramFolderOverride instead{folder.path()};
};
