#pragma once

#include "network/accept_push.h"
#include "network/link_state.h"
#include "network/sealed_line.h"
#include "util/notifier.h"

class MainSession;

// The main computer's part in keeping all computers of the shop alike, whatever carries the messages.
//
// The journal comes first: a change of others is written there before it is applied to the shop, and nobody
// hears of any change before it stands there. The data file says how far it had come with the journal, so
// what a crash keeps out of it is made up for at the next start.
class MainLink : public DataFileCompany {
public:
    MainLink(LinkedShop& shop, NetworkFiles& files, LinkState& state, LinkStateFile& stateFile);
    ~MainLink();

    // Throws ShopFormatError when the shop's data is lost: its absence must not count as deletion.
    Task<> start();
    Task<> shopChanged(); // passes on what was changed on this computer
    Task<> stop();

    // Somebody connected. The session lives as long as it is held.
    std::shared_ptr<MainSession> connect(std::shared_ptr<Wire> wire);
    Task<> remove(std::string deviceId);               // from the shop
    Task<> markSent(std::vector<std::string> numbers); // customers got these documents

    size_t connected() const { return sessions.size(); }
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changes.listen(std::move(action));
    }

    std::string textTaken() override;
    Task<> afterWriting() override;

private:
    friend class MainSession;
    using Session = std::shared_ptr<MainSession>;

    Task<> readShop();
    Task<> readNumbers();
    void catchUp();
    Task<> journalLocalEdits();
    void decided();
    Time freshTime();
    Task<bool> written();
    void reserve(const AcceptResult& refused, const std::string& deviceId);
    void apply(const std::vector<RecordChange>& accepted);
    Task<> tellAll(Session sender = {}, Texts ack = {}, Texts rejected = {});
    void tellToSend();

    Task<> passOn();
    Task<> welcome(Session session, qint64 lastSeq);
    Task<> push(Session session, std::vector<RecordChange> pushed);
    Task<> sent(std::vector<std::string> numbers);
    Task<> saveState();
    void endAll();
    void forget(MainSession* session);

    LinkedShop& shop;
    NetworkFiles& files;
    LinkState& state;
    LinkStateFile& stateFile;
    std::unique_ptr<Journal> journal;
    Fingerprints known; // the journal's latest versions
    GivenNumbers numbers;
    qint64 appliedSeq = 0;     // the shop's lists hold all changes up to this one
    bool fileIsMarked = false; // the data file says how far it has come
    // While it is decided what becomes of a push, people go on working. What the data file takes of that is
    // later than the decision, though its changes get their numbers afterwards: they stay below this one.
    bool isDeciding = false;
    qint64 decidedBelow = 0; // 0: no text was taken meanwhile
    qint64 toldSeq = 0;      // every session knows of all changes up to this one
    Time lastTime;
    std::vector<Session> sessions; // welcomed ones
    std::vector<std::weak_ptr<MainSession>> everybody;
    Notifier changes;
    Chain work; // last, so that it goes first
};
