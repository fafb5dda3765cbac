#pragma once

#include "network/crypto.h"
#include "network/join_invite.h"
#include "network/sealed_line.h"
#include "util/notifier.h"
#include "util/task.h"
#include "util/time.h"

#include <QPointer>
#include <QTimer>

// Somebody who waits for the owner's answer.
struct JoinRequest {
    QString name, platform;
    QString digits; // shown on both computers, for the owner to compare
    QByteArray sharedSecret, code;
    std::shared_ptr<class JoinVisit> visit;
};

// Where new computers ask to join the shop: on the main computer. An invitation holds for ten minutes, for
// one computer, and bears few mistakes.
class JoinDesk : public QObject {
public:
    // Takes a computer into the shop and returns the answer that tells it so.
    using Admit = std::function<Task<Json>(JoinRequest)>;
    JoinDesk(const LinkKeys& keys, Admit admit);
    ~JoinDesk() override;

    QByteArray newCode();                   // ends the invitation before
    bool knowsCode(const QByteArray& code); // asked by broadcast; wrong ones are counted

    const std::optional<JoinRequest>& pending() const { return request; }
    Task<> approve(); // the one that waits
    void deny();

    bool spent() const { return used; } // by wrong codes or failures
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changes.listen(std::move(action));
    }

private:
    friend class JoinVisit;
    bool isValid() const;
    bool isCurrent(const QByteArray& asked) const { return isValid() && asked == code; }
    void spend();
    void failed(JoinVisit& visit);
    void setRequest(std::optional<JoinRequest> waiting);

    const LinkKeys& keys;
    Admit admit;
    QByteArray code; // empty: no invitation
    Time madeAt;
    int generation = 0, wrongCodes = 0, wrongQuestions = 0, starts = 0, failures = 0;
    bool used = false;
    std::optional<JoinRequest> request;
    QTimer expiry;
    Notifier changes;
};

// One computer's attempt to join.
class JoinVisit : public std::enable_shared_from_this<JoinVisit> {
public:
    JoinVisit(JoinDesk& desk, std::shared_ptr<Wire> wire)
        : desk(&desk)
        , wire(std::move(wire)) {}
    void received(const std::string& message);
    void ended();

private:
    friend class JoinDesk;
    void start(const Json& message);
    void takeKey(const Json& message);
    void answer(const Json& message);
    void refuse(bool codeGone = false);

    QPointer<JoinDesk> desk; // none once it is over
    std::shared_ptr<Wire> wire;
    enum class Step { code, key, owner } step = Step::code;
    QByteArray code, keyHash, nonce;
    QString name, platform;
    int generation = -1; // of the invitation that it began under
};
