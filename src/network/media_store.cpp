#include "network/media_store.h"

#include "data/media_name.h"
#include "network/crypto.h"
#include "util/files.h"

#include <QFile>
#include <QUrl>

namespace {

constexpr qint64 longestBody = 64 * 1024 * 1024;
constexpr qint64 clockTolerance = 300; // seconds

QString nameIn(const HttpRequest& request) {
    return QUrl::fromPercentEncoding(request.path.mid(int(qstrlen("/media/"))));
}

bool sameToken(const QByteArray& a, const QByteArray& b) {
    if (a.size() != b.size()) return false;
    int difference = 0;
    for (qsizetype i = 0; i < a.size(); ++i) difference |= a[i] ^ b[i];
    return difference == 0;
}

HttpAnswer store(const QString& path, const QByteArray& bytes) {
    const auto isThere = [&] { return HttpAnswer{readFile(path) == bytes ? 200 : 409}; };
    if (QFile::exists(path)) return isThere();
    const QString part = path + '.' + QString::fromLatin1(randomBytes(6).toHex()) + ".part";
    writeFile(part, bytes);
    // Never over a file that appeared meanwhile.
    const bool placed = QFile::rename(part, path);
    if (placed) return {200};
    QFile::remove(part);
    return isThere();
}

} // namespace

std::variant<qint64, HttpAnswer> MediaStore::admit(const HttpRequest& request) const {
    if (request.method != "GET" && request.method != "PUT") return HttpAnswer{405};
    const auto device = state.devices.find(request.headers["x-qm-device"].toStdString());
    bool isNumber = false;
    const qint64 seconds = request.headers["x-qm-time"].toLongLong(&isNumber);
    const QString name = nameIn(request);
    if (!isSafeMediaName(name) || device == state.devices.end() || !isNumber ||
        std::abs(Time::now().micros() / 1'000'000 - seconds) > clockTolerance)
        return HttpAnswer{403};
    const QByteArray pass =
        mediaToken(device->second.key, request.method, name.toUtf8(), seconds, sha256Hex(QByteArray()));
    const char* header = request.method == "GET" ? "x-qm-auth" : "x-qm-pass";
    if (!sameToken(pass, request.headers[header])) return HttpAnswer{403};
    return longestBody;
}

Task<HttpAnswer> MediaStore::answer(HttpRequest request) {
    const auto device = state.devices.find(request.headers["x-qm-device"].toStdString());
    if (device == state.devices.end()) co_return HttpAnswer{403};
    const auto work = [request, name = nameIn(request), folder = folder,
                       key = device->second.key]() -> HttpAnswer {
        const QString path = folder + '/' + name;
        if (request.method == "GET") {
            if (!QFile::exists(path)) return {404};
            return {200, "application/octet-stream", sealBytes(key, readFile(path))};
        }
        try {
            const QByteArray plain = openBytes(key, request.body);
            const QByteArray token = mediaToken(key, request.method, name.toUtf8(),
                                                request.headers["x-qm-time"].toLongLong(), sha256Hex(plain));
            if (!sameToken(token, request.headers["x-qm-auth"])) return {403};
            return store(path, plain);
        } catch (const LinkAuthError&) {
            return {403};
        }
    };
    HttpAnswer answer = co_await background.run(work);
    co_return answer;
}

QHash<QByteArray, QByteArray> mediaHeaders(const std::string& deviceId, const QByteArray& key,
                                           const QByteArray& method, const QByteArray& name, qint64 seconds,
                                           const QByteArray& body) {
    return {{"x-qm-device", QByteArray::fromStdString(deviceId)},
            {"x-qm-time", QByteArray::number(seconds)},
            {"x-qm-auth", mediaToken(key, method, name, seconds, sha256Hex(body))},
            {"x-qm-pass", mediaToken(key, method, name, seconds, sha256Hex(QByteArray()))}};
}
