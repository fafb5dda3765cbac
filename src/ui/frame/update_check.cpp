#include "ui/frame/update_check.h"

#include <QCoreApplication>
#include <QCoroNetworkReply>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QUrl>
#include <memory>

namespace {
const QString home = "https://quelmo.example/";

std::optional<UpdateInfo>& found() {
    static std::optional<UpdateInfo> update;
    return update;
}

int numberIn(QStringView piece) {
    QString digits;
    for (const QChar c : piece)
        if (c >= u'0' && c <= u'9') digits += c;
    return digits.toInt();
}
} // namespace

const std::optional<UpdateInfo>& availableUpdate() { return found(); }
Notifier& updateFound() {
    static Notifier notifier;
    return notifier;
}

int compareVersions(const QString& version) {
    const auto parts = [](const QString& v) { return v.section('+', 0, 0).split('.'); };
    const QStringList theirs = parts(version), ours = parts(QUELMO_VERSION);
    for (int i = 0; i < 3; ++i)
        if (const int more = numberIn(theirs.value(i)) - numberIn(ours.value(i))) return more;
    return 0;
}

std::optional<UpdateInfo> newerVersionIn(const QByteArray& feed) {
    const QJsonDocument read = QJsonDocument::fromJson(feed);
    if (!read.isObject()) return {};
    const QString version = read["version"].toVariant().toString();
    if (version.isEmpty() || compareVersions(version) <= 0) return {};
    QString address = read["platforms"]["macos"].toVariant().toString();
    if (address.isEmpty()) address = read["download"].toVariant().toString();
    // It is opened in the browser one day: nothing but a web address may come in here.
    const QUrl url(address, QUrl::StrictMode);
    const bool sound = url.isValid() && url.scheme() == "https" && !url.host().isEmpty();
    return UpdateInfo{version, sound ? address : home};
}

Task<> checkForUpdate() {
    QNetworkAccessManager network;
    QNetworkRequest request(QUrl(home + "latest.json"));
    request.setTransferTimeout(8000);
    const std::unique_ptr<QNetworkReply> reply(network.get(request));
    co_await qCoro(reply.get()).waitForFinished();
    const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (reply->error() != QNetworkReply::NoError || status != 200) co_return;
    found() = newerVersionIn(reply->readAll());
    if (found()) updateFound().notify();
}
