#include "network/shop_link.h"

#include "data/backup_secrets.h"
#include "data/folders.h"
#include "network/customer_pages.h"
#include "network/discovery.h"
#include "network/own_numbers.h"
#include "util/files.h"

#include <QDebug>
#include <QDir>
#include <QFile>
#include <QNetworkInterface>

using namespace std::chrono_literals;

namespace {
const QString unreadableData = QStringLiteral("quelmo_data.json.unreadable-*");

// Backups that nobody asked for.
const QStringList madeByItself{"quelmo-auto-*.zip", "quelmo-kept-*.zip", "quelmo-not-saved-*.zip"};

QString text(const std::string& utf8) { return QString::fromStdString(utf8); }

// Whether this computer is in one network with any of these. One that moved to another can be found again
// only by asking everybody, which some networks don't let through, or by its code.
bool areNear(const std::vector<std::string>& addresses) {
    std::vector<QNetworkAddressEntry> own;
    for (const auto& card : QNetworkInterface::allInterfaces())
        for (const auto& entry : card.addressEntries()) own.push_back(entry);
    return std::ranges::any_of(addresses, [&](const std::string& text) {
        const QHostAddress address(QString::fromStdString(text));
        return address.isNull() || std::ranges::any_of(own, [&](const QNetworkAddressEntry& entry) {
                   return address.isInSubnet(entry.ip(), entry.prefixLength());
               });
    });
}
} // namespace

ShopLink* shopLink = nullptr;

ShopLink::ShopLink(AppStore& store, quint16 port)
    : store(store)
    , port(port)
    , shop(store)
    , files(store.folder()) {
    retry.callOnTimeout([this] {
        if (!host && !client) start();
        if (!media) return;
        client->link().shopChanged(); // what a full disk held back
        media->retryRefused();
        media->fetchMissing();
    });
}

ShopLink::~ShopLink() {
    store.company = nullptr;
    store.memberClient = nullptr;
}

// --- Start and end ---

Task<> ShopLink::start() {
    co_await operations.run([this] { return startRole(); });
}

Task<> ShopLink::startRole() {
    try {
        state = co_await LinkState::load(files);
        if (state.role == LinkRole::main) co_await startMain();
        // The journal has raised the counters by now. Nobody may be served meanwhile.
        if (host && mayNumber()) {
            co_await stopAll();
            co_await numberDocuments();
            co_await startMain();
        }
        if (state.role == LinkRole::member) startMember();
        if (state.role == LinkRole::solo) co_await numberDocuments();
    } catch (const std::exception& error) {
        qWarning() << "shop link: could not start:" << error.what();
        if (!store.dataWasLost() && !client) retry.start(5s); // a full disk gets room again
    }
    refresh();
}

Task<> ShopLink::startMain() {
    if (host) co_return;
    const auto pages = [this](HttpRequest request) { return customerPage(store, std::move(request)); };
    auto starting = std::make_unique<MainHost>(
        shop, files, state, MainHost::Extras{.mediaFolder = store.mediaDir(), .pages = pages});
    co_await starting->start(port);
    host = std::move(starting);
    retry.stop();
    store.company = &host->link();
    const auto changed = [this] { refresh(); };
    listening.clear();
    listening.push_back(store.listen(changed));
    listening.push_back(host->listen(changed));
    listening.push_back(host->link().listen(changed));
    listening.push_back(host->joining()->listen(changed));
}

void ShopLink::startMember() {
    client = std::make_unique<MemberClient>(shop, files, state);
    media = std::make_unique<MemberMedia>(store, state, *client);
    media->fetched = [this] { store.saveQuietly(); };
    client->link().hooks = {.sendMedia = [this](auto pushed) { return media->send(std::move(pushed)); },
                            .backupBeforeCopy = [this] { return backUp("full-copy"); },
                            .removed = [this] { return loseShop(); }};
    client->start();
    store.company = &client->link();
    store.memberClient = client.get();
    retry.start(60s);
    listening.clear();
    listening.push_back(client->link().listen([this] {
        refresh();
        if (media && client->mainReachable()) media->fetchMissing();
    }));
}

Task<> ShopLink::close() {
    cancelJoin();
    co_await operations.run([this] { return closeNow(); });
}

Task<> ShopLink::closeNow() {
    co_await stopAll();
    refresh();
}

Task<> ShopLink::stopAll() {
    retry.stop();
    if (host) co_await host->stop();
    if (client) co_await client->stop();
    // The last save says once more how far it has come with the network.
    if (host || client) co_await store.flush();
    listening.clear();
    store.company = nullptr;
    store.memberClient = nullptr;
    media.reset();
    client.reset();
    host.reset();
}

// --- The main computer ---

Task<JoinInvite> ShopLink::addDevice() {
    JoinInvite made = co_await operations.run([this] { return invite(); });
    co_return made;
}

Task<JoinInvite> ShopLink::invite() {
    if (state.role == LinkRole::member) throw Refusal(QStringLiteral("A member device cannot add devices"));
    if (client) co_await stopAll(); // of a shop that this computer was removed from
    // A restored backup may have brought provisional numbers.
    if (!host && state.role == LinkRole::solo) co_await numberDocuments();
    co_await startMain();
    refresh();
    JoinInvite made = host->newInvite();
    co_return made;
}

Task<> ShopLink::answerJoin(bool allow) {
    if (!host || !host->joining()) co_return;
    if (allow)
        co_await host->joining()->approve();
    else
        host->joining()->deny();
}

Task<> ShopLink::removeDevice(QString id) {
    if (host) co_await host->link().remove(id.toStdString());
    refresh();
}

std::optional<QString> ShopLink::address() const {
    const QStringList own = ownAddresses();
    if (!host || !host->isRunning() || own.isEmpty()) return {};
    return QStringLiteral("http://%1:%2").arg(own[0]).arg(host->port());
}

std::vector<DeviceEntry> ShopLink::devices() const {
    std::vector<DeviceEntry> list;
    for (const auto& [id, device] : state.devices) list.push_back(device);
    return list;
}

// --- A member ---

Task<> ShopLink::join(JoinInvite invite, QString deviceName, std::function<void(QString)> showDigits) {
    const auto cancel = std::make_shared<JoinCancel>();
    joining.push_back(cancel);
    co_await operations.run([=, this] { return joinNow(invite, deviceName, showDigits, cancel); });
}

void ShopLink::cancelJoin() {
    for (const auto& one : std::exchange(joining, {}))
        if (const auto attempt = one.lock()) attempt->cancel();
}

Task<> ShopLink::joinNow(JoinInvite invite, QString deviceName, std::function<void(QString)> showDigits,
                         Cancel cancel) {
    if (cancel->cancelled()) throw JoinError(JoinFailure::cancelled);
    if (state.role != LinkRole::solo) throw Refusal(QStringLiteral("This device is already in a shop"));
    invite = co_await resolved(invite);
    if (cancel->cancelled()) throw JoinError(JoinFailure::cancelled);
    co_await stopAll();
    LinkState member = co_await joinShop(invite, deviceName, state, *cancel, showDigits);
    if (!store.customers.empty() || !store.jobs.empty()) co_await backUp("joining");
    if (cancel->cancelled()) throw JoinError(JoinFailure::cancelled);
    member.joinedAt = Time::now();
    co_await files.replace("shop_link.json", member.text());
    state = std::move(member);
    store.expectData(); // nothing of the shop that was here may reach the other one
    // What a removal from the other shop must not take along.
    for (const QString& own : QDir(store.folder()).entryList({unreadableData}, QDir::Files))
        QFile::rename(store.folder() + '/' + own, store.folder() + "/quelmo-before-joining-" + own);
    // They belong to the shop that was here.
    for (const char* name : {"/shop_journal.jsonl", "/shop_numbers.json"})
        QFile::remove(store.folder() + name);
    startMember();
    refresh();
}

// A typed code only: its main computer is asked for.
Task<JoinInvite> ShopLink::resolved(JoinInvite invite) {
    if (invite.isTyped()) {
        const auto found = co_await findMain(whoseCodeIs(invite.code), {}, 3s);
        if (!found) throw JoinError(JoinFailure::unreachable);
        invite.shopId = found->shopId;
        invite.addresses = QStringList{found->address};
        invite.port = found->port;
    }
    co_return invite;
}

Task<> ShopLink::updateMain(JoinInvite invite) {
    if (!client) throw Refusal(QStringLiteral("This device is not a member of a shop"));
    const JoinInvite whole = co_await resolved(invite);
    if (client) co_await client->updateMain(whole);
}

QString ShopLink::copyBefore(const QString& what) const {
    return store.folder() + "/quelmo-before-" + what + '-' + fileStamp(Time::now()) + ".zip";
}

Task<> ShopLink::backUp(QString why) {
    co_await store.exportBackup(copyBefore(why),
                                {.force = true, .record = false, .secrets = why != "full-copy"});
}

Task<bool> ShopLink::leave() {
    const bool left = co_await operations.run([this] { return leaveNow(); });
    co_return left;
}

Task<bool> ShopLink::leaveNow() {
    if (!client || state.role != LinkRole::member || client->mainReachable()) co_return false;
    co_await backUp("leaving");
    if (client->mainReachable()) co_return false;
    // The outbox goes, so the data file has to hold what was in it.
    if (!co_await store.flush()) throw FileError(store.lastError());
    co_await stopAll();
    LinkState alone{.deviceId = state.deviceId, .tempCounter = state.tempCounter};
    try {
        co_await files.replace("shop_link.json", alone.text());
        state = std::move(alone);
    } catch (const FileError&) {
        startMember();
        refresh();
        throw;
    }
    if (store.dataWasLost()) store.startAfresh(); // nobody will send it any more
    refresh();
    co_await numberDocuments();
    co_return true;
}

bool ShopLink::mayNumber() const {
    return !store.readOnly() && !store.dataWasLost() && hasProvisionalNumbers(store);
}

// Also when the program ended before that was done.
Task<> ShopLink::numberDocuments() {
    if (mayNumber()) co_await numberOwnDocuments(shop, files, state.deviceId);
}

Task<> ShopLink::numberRestored() {
    co_await operations.run([this] { return startAgain(); });
}

Task<> ShopLink::startAgain() {
    if (client || !mayNumber()) co_return;
    co_await stopAll();
    co_await startRole();
}

// The owner removed this computer: the shop's data goes, and one copy without secrets stays.
Task<> ShopLink::loseShop() {
    const QString copy = copyBefore("removal");
    co_await store.exportBackup(copy, {.force = true, .record = false});
    co_await files.aside([copy, own = store.deviceId()] {
        try {
            removeSecrets(copy, own);
        } catch (...) {
            QFile::remove(copy);
            throw; // the next start tries again
        }
    });
    co_await removeSecretsFromBackups();
    const QDir folder(store.folder());
    for (const QString& older : folder.entryList(
             {unreadableData, "shop_link.json.unreadable-*", "quelmo-before-full-copy-*"}, QDir::Files))
        QFile::remove(folder.filePath(older));
    store.company = nullptr;
    store.memberClient = nullptr;
    store.resetAll();
    QDir(store.mediaDir()).removeRecursively();
    makeSubfolder(store.mediaDir());
    state = {.deviceId = state.deviceId, .tempCounter = state.tempCounter};
    co_await files.replace("shop_link.json", state.text());
    refresh();
}

// Not what a person saved on purpose or had before joining. Other computers' backups come into the same
// folder where documents are shared.
Task<> ShopLink::removeSecretsFromBackups() {
    if (!state.joinedAt) co_return;
    const auto work = [folder = backupsFolder(), joined = state.joinedAt->toQt(), own = store.deviceId()] {
        for (const QFileInfo& backup : QDir(folder).entryInfoList(madeByItself, QDir::Files)) {
            if (backup.lastModified() < joined) continue;
            try {
                removeSecrets(backup.filePath(), own);
            } catch (const std::exception& error) {
                qWarning() << "shop link: a backup keeps its secrets:" << error.what();
            }
        }
    };
    co_await files.aside(work);
}

// --- Documents ---

Task<> ShopLink::markSent(QString number) {
    if (client) co_await client->link().markSent(number.toStdString());
    if (host) co_await host->link().markSent({number.toStdString()});
    refresh();
}

// --- What screens see ---

void ShopLink::refresh() {
    LinkView now = look();
    if (now == shown) return;
    shown = std::move(now);
    changes.notify();
}

LinkView ShopLink::look() const {
    LinkView view{.role = state.role, .mainName = text(state.mainName)};
    const auto list = [](const std::vector<std::string>& numbers) {
        QStringList texts;
        for (const auto& number : numbers) texts.append(text(number));
        return texts;
    };
    if (state.role == LinkRole::member) view.waiting = state.outbox.size();
    if (client) {
        view.connection = client->link().status();
        if (view.connection == LinkStatus::mainOff && !areNear(state.mainAddresses))
            view.connection = LinkStatus::needsCode;
        view.otherMain = view.connection == LinkStatus::otherMain;
        view.toSend = list(client->link().toSend());
    }
    if (host && host->isRunning()) {
        view.running = true;
        view.devices = host->link().connected();
        view.otherMain = host->otherMain();
        view.inviteSpent = host->joining()->spent();
        if (const auto& request = host->joining()->pending()) {
            view.joiningName = request->name;
            view.joiningPlatform = request->platform;
            view.joiningDigits = request->digits;
        }
    }
    if (state.role == LinkRole::main) {
        view.toSend = list(state.toSend);
        view.cantSave = store.readOnly() || !host;
    }
    return view;
}
