#pragma once

#include "probing/outside_program.h"

#include <QFile>
#include <QTemporaryDir>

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
    QString path(const QString& name) const { return folder.filePath(name); }

private:
    QTemporaryDir folder;
    ProgramFolderOverride instead{folder.path()};
};
