#pragma once

#include "network/change_watch.h"
#include "network/discovery.h"
#include "network/http_server.h"
#include "network/join_desk.h"
#include "network/main_link.h"
#include "network/media_store.h"

// The server of the shop's main computer: everything that comes in over the network.
class MainHost : public QObject {
public:
    // The media folder's path, and what answers pages below "/d/"; both may be left out.
    struct Extras {
        QString mediaFolder;
        std::function<Task<HttpAnswer>(HttpRequest)> pages;
    };
    MainHost(LinkedShop& shop, NetworkFiles& files, LinkState& state, Extras extras);
    ~MainHost() override;

    Task<> start(quint16 port); // throws what keeps it from running
    Task<> stop();
    bool isRunning() const { return server != nullptr; }
    quint16 port() const { return server ? server->port() : 0; }

    JoinInvite newInvite();
    JoinDesk* joining() const { return desk.get(); } // none before the start
    MainLink& link() { return exchange; }
    bool otherMain() const { return otherMainHeard; } // of the same shop
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changes.listen(std::move(action));
    }

private:
    void prepareState();
    void serve(quint16 port);
    void welcomeSocket(QWebSocket* socket);
    Task<HttpAnswer> answer(HttpRequest request);
    Task<Json> admit(JoinRequest request);
    void askForOthers();

    LinkedShop& shop;
    LinkState& state;
    Extras extras;
    LinkStateFile stateFile;
    LinkKeys keys;
    MainLink exchange;
    std::unique_ptr<JoinDesk> desk;
    std::unique_ptr<MediaStore> media;
    std::unique_ptr<HttpServer> server;
    std::unique_ptr<DiscoveryAnswers> discovery;
    std::unique_ptr<ChangeWatch> watch;
    QTimer asking;
    bool otherMainHeard = false;
    Time otherMainAt;
    Notifier changes;
};
