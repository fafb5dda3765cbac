#include "network/member_media.h"

#include "data/changes.h"
#include "network/crypto.h"
#include "network/media_names.h"
#include "network/media_store.h"
#include "util/files.h"

#include <QCoroNetworkReply>
#include <QDebug>
#include <QFile>
#include <QFileInfo>

using namespace std::chrono_literals;

namespace {
constexpr qint64 longestFile = 64 * 1024 * 1024 - 28; // with what sealing adds
}

MemberMedia::MemberMedia(const AppStore& store, const LinkState& state, MemberClient& client)
    : store(store)
    , state(state)
    , client(client) {
    network.setTransferTimeout(60'000);
}

QNetworkRequest MemberMedia::request(const QByteArray& method, const QString& name,
                                     const QByteArray& body) const {
    const auto place = client.mainPlace();
    QUrl url;
    url.setScheme("http");
    url.setHost(place.host);
    url.setPort(place.port);
    url.setPath("/media/" + name);
    QNetworkRequest request(url);
    const qint64 seconds = client.link().mainNow().micros() / 1'000'000;
    const auto headers = mediaHeaders(state.deviceId, state.deviceKey, method, name.toUtf8(), seconds, body);
    for (auto it = headers.begin(); it != headers.end(); ++it) request.setRawHeader(it.key(), it.value());
    return request;
}

Task<bool> MemberMedia::send(std::vector<RecordChange> changes) {
    for (const auto& change : changes) {
        if (!change.record) continue;
        for (const QString& name : mediaNamesIn(change.col, change.record.text())) {
            if (there.contains(name) || refused.contains(name)) continue;
            const Result result = co_await upload(name);
            if (result == Result::failed) co_return false;
            (result == Result::done ? there : refused).insert(name);
        }
    }
    co_return true;
}

Task<> MemberMedia::retryRefused() {
    for (const QString& name : QSet<QString>(refused)) {
        const Result result = co_await upload(name);
        if (result == Result::failed) co_return;
        if (result == Result::done) refused.remove(name), there.insert(name);
    }
}

Task<MemberMedia::Result> MemberMedia::upload(QString name) {
    const QString path = store.mediaFile(name);
    if (!QFile::exists(path)) co_return Result::done; // there is nothing to send
    QByteArray plain;
    QString problem;
    try {
        if (QFileInfo(path).size() > longestFile)
            problem = "too large";
        else
            plain = readFile(path);
    } catch (const FileError& error) {
        problem = QString::fromUtf8(error.what());
    }
    if (problem.isEmpty()) {
        const std::unique_ptr<QNetworkReply> reply(
            network.put(request("PUT", name, plain), sealBytes(state.deviceKey, plain)));
        co_await reply.get();
        const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
        if (status == 200 || status == 409) co_return Result::done;
        if (!status) co_return Result::failed;
        problem = QString::number(status);
    }
    qWarning().noquote() << QStringLiteral("shop link: upload of %1 refused (%2)").arg(name, problem);
    co_return Result::refused;
}

// Only records that changed are looked at; the first time, all.
void MemberMedia::noteWanted() {
    const auto want = [this](const QStringList& names) {
        for (const QString& name : names) wanted.insert(name);
    };
    eachChange(seen, store, [&](const char*, const auto&, const auto& now) {
        if (now) want(mediaNames(*now));
    });
    want(mediaNames(store.settings));
    seen = store;
}

Task<> MemberMedia::fetchMissing() {
    noteWanted();
    if (std::exchange(fetching, true)) co_return;
    bool any = false;
    // Names that come meanwhile are taken along.
    QSet<QString> tried;
    for (QSet<QString> open = wanted; !open.isEmpty(); open = wanted - tried)
        for (const QString& name : open) {
            tried.insert(name);
            if (QFile::exists(store.mediaFile(name)))
                wanted.remove(name);
            else if (client.mainReachable() && Time::now() - gone.value(name) >= 60s &&
                     co_await download(name))
                wanted.remove(name), any = true;
        }
    fetching = false;
    if (any && fetched) fetched();
}

Task<bool> MemberMedia::download(QString name) {
    const std::unique_ptr<QNetworkReply> reply(network.get(request("GET", name, {})));
    co_await reply.get();
    const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (status == 404) gone[name] = Time::now();
    if (status != 200) co_return false;
    try {
        const QByteArray plain = openBytes(state.deviceKey, reply->readAll());
        const QString path = store.mediaFile(name),
                      part = path + '.' + QString::fromLatin1(randomBytes(6).toHex()) + ".part";
        writeFile(part, plain);
        if (!QFile::rename(part, path)) QFile::remove(part); // it came by itself
    } catch (const std::exception& error) {
        qWarning() << "shop link:" << name << error.what();
        co_return false;
    }
    there.insert(name);
    co_return true;
}
