#pragma once

#include "data/store.h"
#include "network/member_client.h"

#include <QHash>
#include <QNetworkAccessManager>
#include <QSet>

// Pictures and other files on their way between a member and the main computer.
class MemberMedia : public QObject {
public:
    MemberMedia(const AppStore& store, const LinkState& state, MemberClient& client);

    // Everything that these changes name, before they are pushed; false when the connection was lost.
    Task<bool> send(std::vector<RecordChange> changes);
    // Every file that the shop names and this computer lacks.
    Task<> fetchMissing();
    Task<> retryRefused();

    std::function<void()> fetched; // new files came

private:
    enum class Result { done, refused, failed };
    Task<Result> upload(QString name);
    Task<bool> download(QString name);
    void noteWanted();
    QNetworkRequest request(const QByteArray& method, const QString& name, const QByteArray& body) const;

    const AppStore& store;
    const LinkState& state;
    MemberClient& client;
    QNetworkAccessManager network;
    ShopData seen;             // the shop when `wanted` was made
    QSet<QString> wanted;      // named by the shop, and perhaps not here
    QSet<QString> there;       // the main computer has them
    QSet<QString> refused;     // it didn't take them
    QHash<QString, Time> gone; // it didn't have them then
    bool fetching = false;
};
