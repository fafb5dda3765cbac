#include "cases.h"
#include "network/crypto.h"

#include <gtest/gtest.h>

namespace {
QByteArray hex(const Json& text) { return QByteArray::fromHex(QByteArray::fromStdString(plainText(text))); }
QByteArray text(const Json& value) { return QByteArray::fromStdString(plainText(value)); }
} // namespace

TEST(LinkCrypto, AgreesWithEveryOtherProgramOfTheShop) {
    const Json c = casesOf("crypto");
    std::vector<LinkKeys> keys;
    for (const Json& pair : at(c, "keys")) {
        keys.push_back({hex(at(pair, "private")), hex(at(pair, "public"))});
        EXPECT_EQ(jsonText(keys.back().toJson()), *textAt(pair, "json"));
        EXPECT_EQ(LinkKeys::fromJson(keys.back().toJson()).privateKey, keys.back().privateKey);
        EXPECT_EQ(fingerprint(keys.back().publicKey), text(at(pair, "fingerprint")));
    }
    const QByteArray secret = hex(at(c, "sharedSecret")), key = hex(at(c, "deviceKey"));
    EXPECT_EQ(keys[0].sharedSecret(keys[1].publicKey), secret);
    EXPECT_EQ(keys[1].sharedSecret(keys[0].publicKey), secret);
    for (const Json& weak : at(c, "sharedSecretFailsFor"))
        EXPECT_THROW(keys[0].sharedSecret(hex(weak)), LinkAuthError);
    EXPECT_EQ(joinDigits(secret, hex(at(c, "nonce"))), text(at(c, "joinDigits")));
    for (const Json& digest : at(c, "digitsOfDigestStart"))
        EXPECT_EQ(digitsOf(hex(at(digest, "start"))), text(at(digest, "digits")));
    EXPECT_EQ(deriveDeviceKey(secret, text(at(c, "code"))), key);

    const Json& frame = at(c, "frame");
    EXPECT_EQ(seal(key, *textAt(frame, "json"), hex(at(frame, "nonce"))), *textAt(frame, "sealed"));
    EXPECT_NE(seal(key, "{}"), seal(key, "{}"));
    for (const Json& sealed : at(c, "opens")) {
        const Json& expected = at(sealed, "frame");
        if (expected.is_null())
            EXPECT_THROW(open(key, *textAt(sealed, "sealed")), LinkAuthError) << sealed;
        else
            EXPECT_EQ(jsonText(open(key, *textAt(sealed, "sealed"))), jsonText(expected));
    }
    for (const Json& file : at(c, "bytes")) {
        const QByteArray plain = *fromBase64(at(file, "plain")), sealed = *fromBase64(at(file, "sealed"));
        EXPECT_EQ(sealBytes(key, plain, hex(at(file, "nonce"))), sealed);
        EXPECT_EQ(openBytes(key, sealed), plain);
        EXPECT_THROW(openBytes(key, sealed.chopped(1)), LinkAuthError);
    }
    for (const Json& token : at(c, "mediaTokens"))
        EXPECT_EQ(mediaToken(hex(at(token, "key")), text(at(token, "method")), text(at(token, "name")),
                             wholeAt(token, "seconds"), sha256Hex(*fromBase64(at(token, "body")))),
                  text(at(token, "token")));
}
