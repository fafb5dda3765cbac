/*
 * Encrypts what the computers of a shop send one another, and makes the keys for it. Each side has
 * an X25519 pair; sharedSecret() joins the own private key with the other's public one, and
 * deriveDeviceKey() turns that and a join code into a 32-byte device key. seal() and sealBytes()
 * both go through encrypt(), and openText(), open() and openBytes() through decrypt(), with
 * AES-256-GCM below. They differ only in the wrapping, which is JSON with base64 or plain bytes in
 * a row. Received data that can't be opened ends in LinkAuthError, whereas a failure while
 * producing something ends in a runtime_error.
 */
#include "network/crypto.h"

#include <QCryptographicHash>
#include <QMessageAuthenticationCode>
#include <QRandomGenerator>
#include <memory>
#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/kdf.h>
#include <openssl/params.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace {

// One key size serves for AES-256, both X25519 keys, the shared secret and the output of HKDF.
constexpr int nonceSize = 12, tagSize = 16, keySize = 32;
// Every program of a shop needs the same one.
constexpr char deviceKeyLabel[] = "quelmo-device-key-01";

// The release function is a template argument, so the deleter has no state. unique_ptr doesn't
// call it for null, so a failed creation needs no cleaning up.
template <auto release> struct Release {
    template <class T> void operator()(T* object) const { release(object); }
};
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, Release<EVP_CIPHER_CTX_free>>;
using Key = std::unique_ptr<EVP_PKEY, Release<EVP_PKEY_free>>;
using KeyContext = std::unique_ptr<EVP_PKEY_CTX, Release<EVP_PKEY_CTX_free>>;

const uchar* bytes(const QByteArray& from) { return reinterpret_cast<const uchar*>(from.constData()); }
// data() detaches an array that is shared, so OpenSSL writes into this copy alone.
uchar* bytes(QByteArray& to) { return reinterpret_cast<uchar*>(to.data()); }

// Any number but zero becomes true here, even a negative one. Calls that can report failure with a
// negative number must therefore be compared with 1 before they get here.
void check(bool worked) {
    if (!worked) throw std::runtime_error("the cryptography library failed");
}

struct Sealed {
    QByteArray nonce, tag, text;
};

// One nonce must not serve twice for different texts under the same key: with GCM that reveals how
// the texts differ and lets tags be forged. The text stays as long as the plain one, because GCM
// doesn't pad.
Sealed encrypt(const QByteArray& key, const QByteArray& plain, const QByteArray& nonce) {
    check(key.size() == keySize && nonce.size() == nonceSize);
    Sealed out{nonce, QByteArray(tagSize, 0), QByteArray(plain.size(), 0)};
    const CipherContext context(EVP_CIPHER_CTX_new());
    int length = 0;
    // The order is fixed: the tag can be fetched only after the final step, which has then taken
    // in the whole text.
    check(EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, bytes(key), bytes(nonce)) &&
          EVP_EncryptUpdate(context.get(), bytes(out.text), &length, bytes(plain), int(plain.size())) &&
          EVP_EncryptFinal_ex(context.get(), bytes(out.text) + length, &length) &&
          EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, out.tag.data()));
    return out;
}

// The sizes come first because OpenSSL isn't told them: it would read 32 bytes of key and 12 of
// nonce whatever the arrays hold.
QByteArray decrypt(const QByteArray& key, Sealed in) {
    if (key.size() != keySize || in.nonce.size() != nonceSize || in.tag.size() != tagSize)
        throw LinkAuthError();
    QByteArray plain(in.text.size(), 0);
    const CipherContext context(EVP_CIPHER_CTX_new());
    int length = 0;
    // The update already writes plain text that nothing has vouched for yet. Only the final step
    // compares the tag, which must be set before it, so nothing of plain may leave this function
    // earlier.
    if (!EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, bytes(key), bytes(in.nonce)) ||
        !EVP_DecryptUpdate(context.get(), bytes(plain), &length, bytes(in.text), int(in.text.size())) ||
        !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, in.tag.data()) ||
        EVP_DecryptFinal_ex(context.get(), bytes(plain) + length, &length) != 1)
        throw LinkAuthError();
    return plain;
}

Json base64(const QByteArray& from) { return from.toBase64().toStdString(); }

// The text is wrapped without a copy and decoded strictly: one letter outside the alphabet gives
// none, not a shorter result.
std::optional<QByteArray> decodedBase64(std::string_view text) {
    auto read = QByteArray::fromBase64Encoding(QByteArray::fromRawData(text.data(), qsizetype(text.size())),
                                               QByteArray::AbortOnBase64DecodingErrors);
    if (!read) return {};
    return std::move(read.decoded);
}

QByteArray sha256(const QByteArray& of) { return QCryptographicHash::hash(of, QCryptographicHash::Sha256); }

} // namespace

LinkKeys LinkKeys::generate() {
    const Key pair(EVP_PKEY_Q_keygen(nullptr, nullptr, "X25519"));
    check(pair != nullptr);
    LinkKeys keys{QByteArray(keySize, 0), QByteArray(keySize, 0)};
    size_t size = keySize;
    // size goes in as the room there is and comes out as the length written. Both keys have 32
    // bytes, so it can serve twice.
    check(EVP_PKEY_get_raw_private_key(pair.get(), bytes(keys.privateKey), &size) &&
          EVP_PKEY_get_raw_public_key(pair.get(), bytes(keys.publicKey), &size));
    return keys;
}

// The lengths aren't looked at here. A key of another length is refused when sharedSecret() hands
// it to OpenSSL.
LinkKeys LinkKeys::fromJson(const Json& object) {
    const auto own = fromBase64(at(object, "private")), shown = fromBase64(at(object, "public"));
    if (!own || !shown) throw UnreadableData("a key was expected");
    return {*own, *shown};
}

Json LinkKeys::toJson() const { return {{"private", base64(privateKey)}, {"public", base64(publicKey)}}; }

QByteArray LinkKeys::sharedSecret(const QByteArray& otherPublicKey) const {
    const Key own(
        EVP_PKEY_new_raw_private_key(EVP_PKEY_X25519, nullptr, bytes(privateKey), size_t(privateKey.size())));
    const Key other(EVP_PKEY_new_raw_public_key(EVP_PKEY_X25519, nullptr, bytes(otherPublicKey),
                                                size_t(otherPublicKey.size())));
    if (!own || !other) throw LinkAuthError();
    const KeyContext context(EVP_PKEY_CTX_new(own.get(), nullptr));
    QByteArray secret(keySize, 0);
    size_t size = keySize;
    if (EVP_PKEY_derive_init(context.get()) != 1 ||
        EVP_PKEY_derive_set_peer(context.get(), other.get()) != 1 ||
        EVP_PKEY_derive(context.get(), bytes(secret), &size) != 1 || secret == QByteArray(keySize, 0))
        throw LinkAuthError();
    return secret;
}

QByteArray randomBytes(int count) {
    QByteArray random(count, 0);
    check(RAND_bytes(bytes(random), count) == 1);
    return random;
}

// The JSON is put together by hand, which works because base64 has no letters that JSON would need
// to escape. The frame is only wrapped, not copied, so it has to live until the call returns.
std::string seal(const QByteArray& key, std::string_view frame, const QByteArray& nonce) {
    const Sealed out = encrypt(key, QByteArray::fromRawData(frame.data(), qsizetype(frame.size())), nonce);
    const QByteArray text = R"({"n":")" + out.nonce.toBase64() + R"(","c":")" + out.text.toBase64() +
                            R"(","m":")" + out.tag.toBase64() + R"("})";
    return text.toStdString();
}

// The parts may come in any order, and unknown members are skipped. A missing nonce or tag stays
// empty and fails the size check in decrypt().
std::string openText(const QByteArray& key, std::string_view sealed) {
    try {
        Sealed in;
        for (const auto& [name, value] : membersOf(sealed)) {
            QByteArray* const part = name == "n"   ? &in.nonce
                                     : name == "c" ? &in.text
                                     : name == "m" ? &in.tag
                                                   : nullptr;
            if (!part) continue;
            // Plain letters, however many: nothing in them has to be read as JSON.
            const bool plain = value.size() >= 2 && value[0] == '"' && value.find('\\') == value.npos;
            // The value still has its quotes: "QUJD" with them is 6 letters long, and substr(1, 4)
            // leaves QUJD, which decodes to ABC. With a backslash inside, such as an escaped
            // slash, the JSON reader has to undo it first.
            const auto bytes =
                plain ? decodedBase64(value.substr(1, value.size() - 2)) : fromBase64(readJson(value));
            if (!bytes) throw LinkAuthError();
            *part = *bytes;
        }
        return decrypt(key, std::move(in)).toStdString();
    } catch (const UnreadableData&) {
        // The caller can't tell a broken wrapper from a wrong key: both mean that the frame is not
        // to be used.
        throw LinkAuthError();
    }
}

// Text that decrypts well but is no JSON object is refused in the same way. A LinkAuthError from
// openText() passes through the catch untouched.
Json open(const QByteArray& key, std::string_view sealed) {
    try {
        Json frame = readJson(openText(key, sealed));
        if (frame.is_object()) return frame;
    } catch (const UnreadableData&) {
    }
    throw LinkAuthError();
}

// The layout is 12 bytes of nonce, 16 of tag, then the text, so 100 bytes become 128. openBytes()
// cuts at the same places; both have to change together.
QByteArray sealBytes(const QByteArray& key, const QByteArray& plain, const QByteArray& nonce) {
    const Sealed out = encrypt(key, plain, nonce);
    return out.nonce + out.tag + out.text;
}

// Input that is too short needs no check here: of 20 bytes, 12 go to the nonce and 8 to the tag,
// and decrypt() refuses a tag that isn't 16 long.
QByteArray openBytes(const QByteArray& key, const QByteArray& sealed) {
    return decrypt(key,
                   {sealed.left(nonceSize), sealed.mid(nonceSize, tagSize), sealed.mid(nonceSize + tagSize)});
}

// An HMAC in 64 hex letters. Both sides must build exactly the same message: the method's case
// doesn't matter, but the hash of the body goes in as it is given, so its spelling does.
QByteArray mediaToken(const QByteArray& key, const QByteArray& method, const QByteArray& name, qint64 seconds,
                      const QByteArray& bodyHash) {
    const QByteArray message =
        method.toUpper() + ':' + name + ':' + QByteArray::number(seconds) + ':' + bodyHash;
    return QMessageAuthenticationCode::hash(message, key, QCryptographicHash::Sha256).toHex();
}

// The code is the salt, so two sides with the same secret but different codes end up with
// different keys, and nothing that one seals can be opened by the other.
QByteArray deriveDeviceKey(const QByteArray& sharedSecret, const QByteArray& code) {
    const KeyContext context(EVP_PKEY_CTX_new_id(EVP_PKEY_HKDF, nullptr));
    QByteArray key(keySize, 0);
    size_t size = keySize;
    // Everything is set between init and derive. The label goes in without its closing zero, as 20
    // bytes; changing it changes every key derived from then on.
    check(EVP_PKEY_derive_init(context.get()) == 1 &&
          EVP_PKEY_CTX_set_hkdf_md(context.get(), EVP_sha256()) == 1 &&
          EVP_PKEY_CTX_set1_hkdf_salt(context.get(), bytes(code), int(code.size())) == 1 &&
          EVP_PKEY_CTX_set1_hkdf_key(context.get(), bytes(sharedSecret), int(sharedSecret.size())) == 1 &&
          EVP_PKEY_CTX_add1_hkdf_info(context.get(), reinterpret_cast<const uchar*>(deviceKeyLabel),
                                      int(sizeof deviceKeyLabel) - 1) == 1 &&
          EVP_PKEY_derive(context.get(), bytes(key), &size) == 1);
    return key;
}

// 16 hex letters stand for the first 8 bytes of the digest.
QByteArray fingerprint(const QByteArray& publicKey) { return sha256Hex(publicKey).left(16); }

QByteArray joinDigits(const QByteArray& sharedSecret, const QByteArray& nonce) {
    return digitsOf(sha256(sharedSecret + nonce));
}

// The first four bytes are read as one number, highest byte first, without the top bit. 00 00 27
// 1a is 10010, whose last four digits are 0010; the filling up with zeros keeps them four.
QByteArray digitsOf(const QByteArray& digest) {
    const uint number = digest.left(4).toHex().toUInt(nullptr, 16) & 0x7fffffff;
    return QByteArray::number(number % 10000).rightJustified(4, '0');
}

// Drawn from the system's secure generator, from 0 to 999999; 42 becomes 000042.
QByteArray newJoinCode() {
    return QByteArray::number(QRandomGenerator::system()->bounded(1'000'000)).rightJustified(6, '0');
}

QByteArray sha256Hex(const QByteArray& bytes) { return sha256(bytes).toHex(); }

std::optional<QByteArray> fromBase64(const Json& text) {
    const auto* written = text.get_ptr<const std::string*>();
    return written ? decodedBase64(*written) : std::nullopt;
}
