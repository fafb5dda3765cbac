#pragma once

#include "network/folder_files.h"
#include "network/join_shop.h"
#include "network/main_host.h"
#include "network/member_client.h"
#include "network/member_media.h"
#include "network/store_shop.h"

// What screens show of the shop's network.
struct LinkView {
    LinkRole role = LinkRole::solo;
    std::optional<LinkStatus> connection;                // a member's
    size_t waiting = 0;                                  // changes that the main computer doesn't have yet
    size_t devices = 0;                                  // connected to this main computer
    QString joiningName, joiningPlatform, joiningDigits; // somebody waits for the owner; else empty
    QString mainName;
    bool otherMain = false;
    bool running = false;  // as main computer
    QStringList toSend;    // documents that customers still have to get
    bool cantSave = false; // the main computer
    bool inviteSpent = false;
    bool operator==(const LinkView&) const = default;
};

// This computer's place in the shop's network: alone, the main computer or a member. The one door for
// screens.
class ShopLink : public QObject {
public:
    explicit ShopLink(AppStore& store, quint16 port = 47800);
    ~ShopLink() override;

    Task<> start(); // a failure is written down, and the shop works without a network
    Task<> close();

    const LinkView& view() const { return shown; }
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changes.listen(std::move(action));
    }

    // The main computer.
    Task<JoinInvite> addDevice(); // throws Refusal where that can't be
    Task<> answerJoin(bool allow);
    Task<> removeDevice(QString id);
    std::vector<DeviceEntry> devices() const;
    Task<> numberRestored();                // a backup that a member made may hold provisional numbers
    std::optional<QString> address() const; // for browsers in the shop; none while it isn't running

    // A member.
    Task<> join(JoinInvite invite, QString deviceName,
                std::function<void(QString)> showDigits); // throws JoinError
    void cancelJoin();
    Task<> updateMain(JoinInvite invite); // throws WrongShop, JoinError
    // Its main computer is gone for good: this one goes on alone with the shop's data. A backup comes first;
    // when that fails, all stays as it was. False when the main computer has come back.
    Task<bool> leave();

    Task<> markSent(QString number);

private:
    Task<> startRole();
    Task<> startMain();
    void startMember();
    Task<> closeNow();
    using Cancel = std::shared_ptr<JoinCancel>;
    Task<> joinNow(JoinInvite invite, QString deviceName, std::function<void(QString)> showDigits,
                   Cancel cancel);
    Task<JoinInvite> invite();
    Task<> stopAll();
    Task<JoinInvite> resolved(JoinInvite invite);
    QString copyBefore(const QString& what) const;
    Task<> backUp(QString why);
    Task<> loseShop();
    Task<bool> leaveNow();
    bool mayNumber() const;
    Task<> numberDocuments();
    Task<> startAgain();
    Task<> removeSecretsFromBackups();
    void refresh();
    LinkView look() const;

    AppStore& store;
    const quint16 port;
    StoreShop shop;
    LinkState state;
    std::unique_ptr<MainHost> host;
    std::unique_ptr<MemberClient> client;
    std::unique_ptr<MemberMedia> media;
    std::vector<std::weak_ptr<JoinCancel>> joining; // also those that wait for their turn
    LinkView shown;
    std::vector<Notifier::Subscription> listening;
    QTimer retry;
    Notifier changes;
    Chain operations;
    FolderFiles files; // last, so that it goes first
};

// The program's own; none while it has no network.
extern ShopLink* shopLink;
