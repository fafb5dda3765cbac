#include "network/join_desk.h"

#include <QRegularExpression>

using namespace std::chrono_literals;

namespace {

constexpr auto invitationHolds = 600s;
constexpr int wrongCodesBorne = 5, wrongQuestionsBorne = 20, startsBorne = 3, failuresBorne = 3;

QByteArray optionalText(const Json& message, const char* key) {
    const Json& value = at(message, key);
    return value.is_null() ? QByteArray() : QByteArray::fromStdString(plainText(value));
}

Json base64(const QByteArray& bytes) { return bytes.toBase64().toStdString(); }

} // namespace

JoinDesk::JoinDesk(const LinkKeys& keys, Admit admit)
    : keys(keys)
    , admit(std::move(admit)) {
    expiry.setSingleShot(true);
    connect(&expiry, &QTimer::timeout, this, [this] {
        const auto late = std::exchange(request, {});
        if (late) late->visit->refuse(true);
        changes.notify();
    });
}

JoinDesk::~JoinDesk() { deny(); }

QByteArray JoinDesk::newCode() {
    madeAt = Time::now();
    wrongCodes = wrongQuestions = starts = failures = 0;
    ++generation;
    used = false;
    code = newJoinCode();
    changes.notify();
    return code;
}

bool JoinDesk::isValid() const { return !code.isEmpty() && Time::now() - madeAt < invitationHolds; }

void JoinDesk::spend() {
    code.clear();
    used = true;
    changes.notify();
}

bool JoinDesk::knowsCode(const QByteArray& asked) {
    if (!isValid() || wrongQuestions >= wrongQuestionsBorne) return false;
    if (asked == code) return true;
    ++wrongQuestions;
    return false;
}

void JoinDesk::failed(JoinVisit& visit) {
    // Counted once, and only for the invitation that it began under.
    if (std::exchange(visit.generation, -1) != generation) return;
    if (++failures >= failuresBorne) spend();
}

void JoinDesk::setRequest(std::optional<JoinRequest> waiting) {
    request = std::move(waiting);
    expiry.stop();
    if (request)
        expiry.start(std::chrono::ceil<std::chrono::milliseconds>(
            std::max<Time::Span>(invitationHolds - (Time::now() - madeAt), 0s)));
    changes.notify();
}

Task<> JoinDesk::approve() {
    if (!request) co_return;
    const JoinRequest accepted = *request;
    const bool inTime = isCurrent(accepted.code);
    setRequest({});
    if (!inTime) {
        accepted.visit->refuse(true);
        co_return;
    }
    code.clear();
    try {
        accepted.visit->answer(co_await admit(accepted));
    } catch (const std::exception&) {
        accepted.visit->refuse();
    }
}

void JoinDesk::deny() {
    if (!request) return;
    const auto visit = request->visit;
    setRequest({});
    failed(*visit);
    visit->refuse();
}

// --- One visit ---

void JoinVisit::received(const std::string& message) {
    if (!desk) return;
    try {
        const Json object = readJson(message);
        if (!object.is_object()) throw UnreadableData("not a message");
        if (step == Step::code)
            start(object);
        else if (step == Step::key)
            takeKey(object);
    } catch (const std::exception&) {
        desk->failed(*this);
        refuse();
    }
}

void JoinVisit::start(const Json& message) {
    code = optionalText(message, "code");
    keyHash = optionalText(message, "keyHash");
    name = optionalText(message, "name");
    platform = optionalText(message, "platform");
    if (!desk->isCurrent(code)) {
        if (desk->isValid() && ++desk->wrongCodes >= wrongCodesBorne) desk->spend();
        return refuse(true);
    }
    static const QRegularExpression isHash("^[0-9a-f]{64}\\z");
    if (!isHash.match(QString::fromLatin1(keyHash)).hasMatch() || desk->request) return refuse();
    if (desk->starts >= startsBorne) return refuse(true);
    ++desk->starts;
    generation = desk->generation;
    step = Step::key;
    nonce = randomBytes(16);
    wire->send(jsonText({{"mainPublicKey", base64(desk->keys.publicKey)}, {"nonce", base64(nonce)}}));
}

void JoinVisit::takeKey(const Json& message) {
    step = Step::owner;
    const QByteArray key = fromBase64(at(message, "publicKey")).value_or(QByteArray());
    const bool codeGone = !desk->isCurrent(code);
    if (codeGone || key.size() != 32 || sha256Hex(key) != keyHash || desk->request) {
        desk->failed(*this);
        return refuse(codeGone);
    }
    const QByteArray secret = desk->keys.sharedSecret(key);
    desk->setRequest(JoinRequest{name, platform, QString::fromLatin1(joinDigits(secret, nonce)), secret, code,
                                 shared_from_this()});
}

void JoinVisit::answer(const Json& message) {
    desk = nullptr;
    if (const auto last = std::exchange(wire, nullptr)) {
        last->send(jsonText(message));
        last->close();
    }
}

void JoinVisit::refuse(bool codeGone) {
    Json message{{"denied", true}};
    if (codeGone) message["reason"] = "code";
    answer(message);
}

void JoinVisit::ended() {
    const auto self = shared_from_this();
    wire = nullptr;
    if (JoinDesk* const from = std::exchange(desk, nullptr).data()) {
        const bool waits = from->request && from->request->visit == self;
        if (waits || step == Step::key) from->failed(*this);
        if (waits) from->setRequest({});
    }
}
