#pragma once

#include "network/http_server.h"
#include "network/link_state.h"
#include "util/background.h"

// The main computer's pictures and other files, for the shop's other computers. Each request proves that it
// comes from one of them, and every file travels sealed.
class MediaStore {
public:
    MediaStore(QString folder, const LinkState& state)
        : folder(std::move(folder))
        , state(state) {}

    // Whether the body may come: nobody else may make this computer keep one.
    std::variant<qint64, HttpAnswer> admit(const HttpRequest& request) const;
    Task<HttpAnswer> answer(HttpRequest request);

private:
    QString folder;
    const LinkState& state;
    Background background;
};

// What a request carries to prove itself: "x-qm-auth" covers the body, "x-qm-pass" goes before it.
QHash<QByteArray, QByteArray> mediaHeaders(const std::string& deviceId, const QByteArray& key,
                                           const QByteArray& method, const QByteArray& name, qint64 seconds,
                                           const QByteArray& body);
