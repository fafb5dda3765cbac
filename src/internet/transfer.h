#pragma once

#include "internet/errors.h"
#include "util/task.h"

#include <QByteArray>
#include <QList>
#include <QMap>
#include <atomic>
#include <chrono>
#include <optional>

// The one door to servers elsewhere. Screens and the shop's business use http.h and mail.h.

struct Transfer {
    struct Envelope {
        QByteArray sender, recipient, user, password;
    };
    QByteArray url;
    QList<QByteArray> headers;
    std::optional<QByteArray> body;   // to be sent
    std::optional<Envelope> envelope; // of a mail
    std::chrono::milliseconds connecting, answering, reading;
    qsizetype longest = 0; // of the answer
};

struct Reply {
    int status = 0; // none: no answer began
    QByteArray body;
    std::optional<InternetTrouble> trouble;
    QByteArray detail; // in the words of the server, or of the library
};

// Takes place on another thread. Nothing of it is logged: addresses, headers and texts hold secrets.
Task<Reply> carryOut(Transfer transfer);

// Tests have servers of their own on this computer: whatever goes to a port of the left goes to the one on
// the right, and the certificate is trusted.
struct TestServers {
    QMap<int, int> ports;
    QByteArray certificate;
};
extern std::optional<TestServers> testServers;

// The part that knows the network is a library of its own, loaded when it is first used: linked, it would
// slow down every start.
constexpr char transferLibrary[] = "quelmo_transfer";
using RunTransfer = void(const Transfer&, const std::optional<TestServers>&, const std::atomic<bool>& ending,
                         Reply&);
extern "C" __attribute__((visibility("default"))) RunTransfer runTransfer;
