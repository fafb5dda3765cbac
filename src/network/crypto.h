#pragma once

#include "network/json.h"

#include <QByteArray>
#include <exception>

// How the computers of a shop know one another and keep everybody else out. Keys, secrets and digests are
// bytes; a device key has 32 of them and is known to the main computer and one other alone.

// Somebody without the key wrote this, or it was changed on the way.
class LinkAuthError : public std::exception {
public:
    const char* what() const noexcept override { return "Frame could not be authenticated"; }
};

struct LinkKeys {
    QByteArray privateKey, publicKey;

    static LinkKeys generate();
    static LinkKeys fromJson(const Json& object); // throws UnreadableData
    Json toJson() const;
    // The same for both sides. Throws LinkAuthError for a key that gives everybody the same secret.
    QByteArray sharedSecret(const QByteArray& otherPublicKey) const;
};

QByteArray randomBytes(int count);

// Messages.
std::string seal(const QByteArray& key, std::string_view frame, const QByteArray& nonce = randomBytes(12));
std::string openText(const QByteArray& key, std::string_view sealed); // throws LinkAuthError
Json open(const QByteArray& key, std::string_view sealed);            // an object; throws LinkAuthError

// Files.
QByteArray sealBytes(const QByteArray& key, const QByteArray& plain,
                     const QByteArray& nonce = randomBytes(12));
QByteArray openBytes(const QByteArray& key, const QByteArray& sealed); // throws LinkAuthError
QByteArray mediaToken(const QByteArray& key, const QByteArray& method, const QByteArray& name, qint64 seconds,
                      const QByteArray& bodyHash);

// Joining.
QByteArray deriveDeviceKey(const QByteArray& sharedSecret, const QByteArray& code);
QByteArray fingerprint(const QByteArray& publicKey);
QByteArray joinDigits(const QByteArray& sharedSecret, const QByteArray& nonce);
QByteArray digitsOf(const QByteArray& digest);
QByteArray newJoinCode();

QByteArray sha256Hex(const QByteArray& bytes);
std::optional<QByteArray> fromBase64(const Json& text); // none when it is anything else
