#include "models/new_id.h"

#include "util/time.h"

#include <QCryptographicHash>
#include <random>
#include <utility>

QString newId() {
    thread_local std::mt19937_64 chance{std::random_device{}()};
    thread_local qint64 last = 0, number = 0;
    constexpr qint64 numbers = 2'147'483'647;
    // Many in one microsecond count on: among thousands of random numbers, two are soon alike.
    const qint64 now = Time::now().micros();
    number = now == std::exchange(last, now) ? (number + 1) % numbers
                                             : std::uniform_int_distribution<qint64>(0, numbers - 1)(chance);
    return QString::number(now, 36) + QString::number(number, 36);
}

QString idFrom(const QStringList& words) {
    const QByteArray all = words.join(QChar(0)).toUtf8();
    QString id;
    for (const char byte : QCryptographicHash::hash(all, QCryptographicHash::Sha256).first(16))
        id += QChar("0123456789abcdefghijklmnopqrstuvwxyz"[uchar(byte) % 36]);
    return id;
}
