#include "ui/frame/update_check.h"
#include "internet/http.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QUrl>

using namespace std::chrono_literals;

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
    WebAnswer answer;
    try {
        answer = co_await http(
            {.url = home.toUtf8() + "latest.json", .connecting = 6s, .answering = 8s, .reading = 8s});
    } catch (const InternetError&) {
        co_return;
    }
    if (answer.status != 200 || answer.cutOff) co_return;
    found() = newerVersionIn(answer.body);
    if (found()) updateFound().notify();
}
