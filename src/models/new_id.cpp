#include "models/new_id.h"

#include "util/time.h"

#include <QCryptographicHash>
#include <random>

QString newId() {
    thread_local std::mt19937_64 chance{std::random_device{}()};
    std::uniform_int_distribution<qint64> number(0, 2'147'483'646);
    return QString::number(Time::now().micros(), 36) + QString::number(number(chance), 36);
}

QString idFrom(const QStringList& words) {
    const QByteArray all = words.join(QChar(0)).toUtf8();
    QString id;
    for (const char byte : QCryptographicHash::hash(all, QCryptographicHash::Sha256).first(16))
        id += QChar("0123456789abcdefghijklmnopqrstuvwxyz"[uchar(byte) % 36]);
    return id;
}
