#pragma once

#include "network/network_files.h"
#include "network/record_change.h"
#include "util/chain.h"

#include <QByteArray>
#include <list>
#include <map>
#include <unordered_map>

enum class LinkRole { solo, main, member };

// A computer that belongs to the shop, as the main computer knows it.
struct DeviceEntry {
    std::string id, name, platform;
    QByteArray key;
    Time joinedAt;
    std::optional<Time> lastSeen;
};

// What this computer knows of its place in the shop's network. One object a program.
struct LinkState {
    LinkRole role = LinkRole::solo;
    std::string shopId, shopName, mainName;
    std::string deviceId;
    Json keys; // the main computer's own; null elsewhere

    // A member's.
    QByteArray deviceKey;
    std::vector<std::string> mainAddresses;
    int mainPort = 0;
    std::string mainFingerprint;
    std::optional<Time> joinedAt;
    qint64 lastSeq = 0;             // the last change of the main computer's journal that was taken in
    std::list<RecordChange> outbox; // see MemberSync; seq 1: on its way
    std::unordered_map<std::string, Version> outboxBase;
    int tempCounter = 0;
    // The data file lacks something that this state counts as done, so a crash now must lead to a whole copy.
    bool dataFileIsBehind = false;

    // The main computer's.
    std::vector<std::string> toSend; // documents that customers still have to get
    std::map<std::string, DeviceEntry> devices;
    std::map<std::string, QByteArray> removedKeys;

    std::string text() const;
    static LinkState read(const Json& object); // throws UnreadableData
    // A damaged file stays beside the new one.
    static Task<LinkState> load(NetworkFiles& files);
};

// Writes the state. Each text is taken when its turn comes, so an older one never follows a newer one.
class LinkStateFile {
public:
    LinkStateFile(NetworkFiles& files, const LinkState& state)
        : files(files)
        , state(state) {}
    Task<> save(); // throws FileError

private:
    Task<> write();

    NetworkFiles& files;
    const LinkState& state;
    Chain saves;
};
