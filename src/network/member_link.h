#pragma once

#include "network/member_sync.h"
#include "network/sealed_line.h"
#include "util/notifier.h"

#include <functional>
#include <set>

// How this computer stands with the main one.
enum class LinkStatus {
    offline, // this computer has no network, or the connection was just lost
    connected,
    mainOff,     // nobody answers
    otherMain,   // another shop's computer, or another main computer, answers
    clockWrong,  // this computer's clock is more than five minutes off
    mainBlocked, // the main computer can't save
    mainTooOld,
    tooOld,  // this program is
    removed, // from the shop
    needsCode
};

// How one session ended.
enum class SessionEnd { failed, lost, otherMain, clock, blocked, stop };

// Every other computer's part in keeping all computers of the shop alike, whatever carries the messages.
class MemberLink : public DataFileCompany {
public:
    MemberLink(LinkedShop& shop, NetworkFiles& files, LinkState& state, LinkStateFile& stateFile);
    ~MemberLink();

    // What to do around the exchange itself; each may stay empty.
    struct Hooks {
        std::function<Task<bool>(std::vector<RecordChange>)>
            sendMedia; // before the changes that name it; false: later
        std::function<Task<>()> backupBeforeCopy;
        std::function<Task<>()> removed; // from the shop
    };
    Hooks hooks;

    void start();         // the shop was just read
    Task<> shopChanged(); // sends what was changed on this computer
    Task<> stop();

    // One connection to the main computer, from `connect` to `ended`.
    void connect(std::shared_ptr<Wire> wire);
    void received(std::string message);
    SessionEnd ended();

    std::string nextTempNumber();
    Task<> markSent(std::string number);
    const std::vector<std::string>& toSend() const { return numbersToSend; }

    LinkStatus status() const { return now; }
    void setStatus(LinkStatus status);
    size_t waiting() const { return state.outbox.size(); }
    Time mainNow() const { return Time::now() + clockOffset; }
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changes.listen(std::move(action));
    }

    // The state is written before the data file, always, and once more when that is done.
    std::string textTaken() override;
    Task<> beforeWriting() override;
    Task<> afterWriting() override;

private:
    struct Session {
        explicit Session(SealedLine line)
            : line(std::move(line)) {}
        SealedLine line;
        std::string nonce;
        bool heard = false, welcomed = false;
        SessionEnd end = SessionEnd::failed;
        std::unordered_set<std::string> pushed; // not answered yet
        Chain messages;
    };
    using Current = std::shared_ptr<Session>;

    void trustMain(const std::string& message);
    Task<> handle(Current session, std::string message);
    Task<> handleFrame(Current session, std::string message);
    // The records stand beside the frame: a whole shop is too long to be taken apart as JSON.
    struct Received {
        Json frame;
        std::vector<StoredRecord> everything;
        std::vector<RecordChange> changes;
    };
    using Message = std::shared_ptr<const Received>;
    static Received read(std::string text, const LinkedShop& shop);
    Task<> welcome(Current session, Message message);
    Task<> takeChanges(Current session, Message message);
    Task<> noteAndSend();
    Task<> push();
    void end(const Current& session, SessionEnd how, LinkStatus shown);
    void setToSend(const Json& numbers);
    void tellSent(Session& session);

    LinkedShop& shop;
    NetworkFiles& files;
    LinkState& state;
    LinkStateFile& stateFile;
    MemberSync sync;
    Current current;
    LinkStatus now = LinkStatus::offline;
    std::vector<std::string> numbersToSend;
    std::vector<std::string> sentUntold; // marked as sent, and the main computer doesn't know yet
    Time::Span clockOffset{0};
    qint64 editsInText = 0;
    Notifier changes;
    const std::shared_ptr<bool> standing = std::make_shared<bool>();
    Chain work; // last, so that it goes first
};
