#include "data/sign_of_life.h"

#include <QCryptographicHash>
#include <QFile>
#include <QSysInfo>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace {

// Two computers that were set up from one copy have the same id, but hardly the same name too.
QString thisComputer() {
    QByteArray id = QSysInfo::machineUniqueId();
    QFile systemId("/etc/machine-id"); // Qt knows only that of the message bus, which may not be installed
    if (id.isEmpty() && systemId.open(QFile::ReadOnly)) id = systemId.readAll().trimmed();
    if (id.isEmpty()) return {};
    const QByteArray named = "quelmo " + id + ' ' + QSysInfo::machineHostName().toUtf8();
    return QString::fromLatin1(QCryptographicHash::hash(named, QCryptographicHash::Sha256).toHex().left(32));
}

// The folder, held by this program alone, or -1.
int holdFolder(const QString& folder) {
    const int file = ::open(QFile::encodeName(folder).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0) return file;
    ::close(file);
    return -1;
}

} // namespace

SignOfLife::~SignOfLife() {
    if (file >= 0) ::close(file);
}

QString SignOfLife::show(const QString& folder) {
    if (file < 0) file = holdFolder(folder);
    return file < 0 ? QString() : thisComputer();
}

bool SignOfLife::hasEnded(const QString& sign, const QString& folder) {
    return !sign.isEmpty() && sign == thisComputer() && !isShown(folder);
}

bool SignOfLife::isShown(const QString& folder) {
    const int file = holdFolder(folder);
    if (file < 0) return true;
    ::close(file);
    return false;
}
