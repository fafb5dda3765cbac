#include "data/secrets.h"

#include <QCryptographicHash>
#include <QRandomGenerator>
#include <QStringList>
#include <array>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <stdexcept>

namespace {
constexpr auto pepper = "tarvin-moskel:"; // never changes: every stored hash was made with it
constexpr auto currentForm = "p2$";
constexpr int iterations = 50000, saltBytes = 16, hashBytes = 32;

QString oldHash(const QString& salt, const QString& pin) {
    const QByteArray text = pepper + salt.toUtf8() + ':' + pin.toUtf8();
    return QCryptographicHash::hash(text, QCryptographicHash::Sha256).toBase64();
}
} // namespace

bool sameSecret(const QString& a, const QString& b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.utf16(), b.utf16(), size_t(a.size()) * sizeof(QChar)) == 0;
}

QString newSalt() {
    std::array<quint32, saltBytes / sizeof(quint32)> random;
    QRandomGenerator::system()->fillRange(random.data(), random.size());
    return QByteArray(reinterpret_cast<const char*>(random.data()), saltBytes).toBase64();
}

QString hashPin(const QString& salt, const QString& pin) {
    const QByteArray password = pin.toUtf8(), salted = pepper + salt.toUtf8();
    QByteArray hash(hashBytes, 0);
    const bool done =
        PKCS5_PBKDF2_HMAC(password.constData(), int(password.size()),
                          reinterpret_cast<const unsigned char*>(salted.constData()), int(salted.size()),
                          iterations, EVP_sha256(), hashBytes, reinterpret_cast<unsigned char*>(hash.data()));
    if (!done) throw std::runtime_error("the PIN could not be hashed");
    return currentForm + QString::fromLatin1(hash.toBase64());
}

bool isOldPinHash(const QString& hash) { return !hash.startsWith(currentForm); }

bool pinFits(const QString& hash, const QString& salt, const QString& pin) {
    return sameSecret(hash, isOldPinHash(hash) ? oldHash(salt, pin) : hashPin(salt, pin));
}

QString randomSymbols(int count) {
    static constexpr char symbols[] = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    QString drawn;
    for (int i = 0; i < count; ++i) drawn += symbols[QRandomGenerator::system()->bounded(32)];
    return drawn;
}

QString inGroups(const QString& symbols) {
    QStringList groups;
    for (int i = 0; i < symbols.size(); i += 4) groups.append(symbols.mid(i, 4));
    return groups.join('-');
}
