#include "network/join_shop.h"

#include "network/crypto.h"
#include "network/dial.h"

#include <deque>

using namespace std::chrono_literals;

namespace {

constexpr auto replyWait = 660s; // the owner has ten minutes

// The messages of one connection, asked for one by one.
class Replies {
public:
    explicit Replies(SocketWire& wire) {
        wire.listen({.message = [own = state](const std::string& message) { own->add(message); },
                     .ended = [own = state] { own->add({}); }});
    }
    // None when the connection has ended or nothing came in time.
    Task<std::optional<std::string>> next() {
        const auto own = state;
        own->wanted = Answer<bool>();
        if (own->messages.empty()) {
            QTimer late;
            late.setSingleShot(true);
            QObject::connect(&late, &QTimer::timeout, [answer = *own->wanted] { answer.give(false); });
            late.start(replyWait);
            if (!co_await *own->wanted) co_return std::nullopt;
        }
        std::optional<std::string> message = own->messages.front();
        if (message) own->messages.pop_front();
        co_return message;
    }

private:
    struct State {
        std::deque<std::optional<std::string>> messages;
        std::optional<Answer<bool>> wanted;
        void add(std::optional<std::string> message) {
            messages.push_back(std::move(message));
            if (wanted) wanted->give(true);
        }
    };
    std::shared_ptr<State> state = std::make_shared<State>();
};

bool isDenied(const Json& reply) { return at(reply, "denied") == true; }
QByteArray bytesAt(const Json& reply, const char* key) {
    return fromBase64(at(reply, key)).value_or(QByteArray());
}

} // namespace

void JoinCancel::cancel() {
    isOver = true;
    if (wire) wire->close();
}

// One attempt, address after address.
class Joining {
public:
    Joining(JoinInvite invite, QString deviceName, JoinCancel& cancel,
            std::function<void(QString)> showDigits)
        : invite(std::move(invite))
        , deviceName(std::move(deviceName))
        , cancel(cancel)
        , showDigits(std::move(showDigits))
        , keys(LinkKeys::generate()) {}

    Task<LinkState> run(LinkState state) {
        for (const QString& address : invite.addresses) {
            checkCancelled();
            cancel.wire = co_await dial(address, invite.port, "/join");
            std::optional<Json> answer;
            if (cancel.wire && !cancel.isOver) answer = co_await ask();
            if (const auto wire = std::exchange(cancel.wire, nullptr)) wire->close();
            checkCancelled();
            if (!answer) continue;
            if (isDenied(*answer))
                throw JoinError(at(*answer, "reason") == "code" ? JoinFailure::codeGone
                                                                : JoinFailure::denied);
            takeOver(*answer, address, state);
            co_return state;
        }
        throw JoinError(JoinFailure::unreachable);
    }

private:
    void checkCancelled() const {
        if (cancel.isOver) throw JoinError(JoinFailure::cancelled);
    }

    // None when this address gives no usable answer.
    Task<std::optional<Json>> ask() {
        SocketWire& wire = *cancel.wire;
        Replies replies(wire);
        wire.send(jsonText({{"code", invite.code.toStdString()},
                            {"name", deviceName.toStdString()},
                            {"platform", "macos"},
                            {"keyHash", sha256Hex(keys.publicKey).toStdString()}}));
        std::optional<Json> challenge = read(co_await replies.next());
        if (!challenge || isDenied(*challenge)) co_return challenge;
        mainKey = bytesAt(*challenge, "mainPublicKey");
        const QByteArray nonce = bytesAt(*challenge, "nonce");
        if (nonce.size() != 16 || !isMainKey(mainKey)) throw JoinError(JoinFailure::denied);

        wire.send(jsonText({{"publicKey", keys.publicKey.toBase64().toStdString()}}));
        showDigits(QString::fromLatin1(joinDigits(keys.sharedSecret(mainKey), nonce)));
        std::optional<Json> answer = read(co_await replies.next());
        co_return answer;
    }
    static std::optional<Json> read(const std::optional<std::string>& message) {
        try {
            if (message)
                if (Json object = readJson(*message); object.is_object()) return object;
        } catch (const UnreadableData&) {
        }
        return {};
    }
    bool isMainKey(const QByteArray& key) const {
        return key.size() == 32 &&
               (invite.fingerprint.isEmpty() || invite.fingerprint == QString::fromLatin1(fingerprint(key)));
    }

    void takeOver(const Json& answer, const QString& address, LinkState& state) const {
        const auto* deviceId = textAt(answer, "deviceId");
        const auto* shopId = textAt(answer, "shopId");
        if (!deviceId || deviceId->empty() || !shopId || shopId->empty() ||
            bytesAt(answer, "mainPublicKey") != mainKey ||
            (!invite.shopId.isEmpty() && invite.shopId.toStdString() != *shopId))
            throw JoinError(JoinFailure::denied);
        const auto* shopName = textAt(answer, "shopName");
        const auto* mainName = textAt(answer, "mainName");
        LinkState member{.role = LinkRole::member,
                         .shopId = *shopId,
                         .shopName = shopName ? *shopName : invite.shopName.toStdString(),
                         .mainName = mainName ? *mainName : "",
                         .deviceId = *deviceId,
                         .deviceKey = deriveDeviceKey(keys.sharedSecret(mainKey), invite.code.toUtf8()),
                         .mainAddresses = {address.toStdString()},
                         .mainPort = invite.port,
                         .mainFingerprint = fingerprint(mainKey).toStdString(),
                         .tempCounter = state.tempCounter,
                         .removedKeys = state.removedKeys};
        for (const QString& other : invite.addresses)
            if (other != address) member.mainAddresses.push_back(other.toStdString());
        state = std::move(member);
    }

    const JoinInvite invite;
    const QString deviceName;
    JoinCancel& cancel;
    const std::function<void(QString)> showDigits;
    const LinkKeys keys;
    QByteArray mainKey;
};

Task<LinkState> joinShop(JoinInvite invite, QString deviceName, LinkState before, JoinCancel& cancel,
                         std::function<void(QString)> showDigits) {
    Joining joining(std::move(invite), std::move(deviceName), cancel, std::move(showDigits));
    LinkState state = co_await joining.run(std::move(before));
    co_return state;
}
