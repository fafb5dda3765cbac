#include "data/data_turn.h"

#include "util/errors.h"

#include <QFile>
#include <QThread>
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FileMark FileMark::at(const QString& path) {
    QFile file(path);
    if (!file.exists()) return {};
    if (!file.open(QIODevice::ReadOnly)) throw FileError(file.errorString());
    return {file.read(1024), file.size()};
}

DataTurn::DataTurn(const QString& folder)
    : file(::open(QFile::encodeName(folder + "/device.id").constData(), O_RDWR | O_CLOEXEC)) {
    if (file < 0) return;
    for (int tries = 0; flock(file, LOCK_EX | LOCK_NB) != 0; ++tries) {
        if (errno != EWOULDBLOCK && errno != EINTR) return; // this file system has no such locks
        if (tries == 500) {
            ::close(file);
            throw FileError("Another program is writing the data");
        }
        QThread::msleep(10);
    }
}

DataTurn::~DataTurn() {
    if (file >= 0) ::close(file);
}
