#pragma once

#include "internet/errors.h"
#include "util/task.h"

#include <QByteArray>
#include <QList>
#include <chrono>

struct WebRequest {
    QByteArray url; // encrypted addresses only
    QList<std::pair<QByteArray, QByteArray>> headers;
    std::optional<QByteArray> body; // posted; without one the address is only read
    // How long each step may take.
    std::chrono::milliseconds connecting = std::chrono::seconds(10);
    std::chrono::milliseconds answering = std::chrono::seconds(20);
    std::chrono::milliseconds reading = std::chrono::seconds(20);
    qsizetype longest = 1 << 20; // bytes of the answer
};

struct WebAnswer {
    int status = 0;
    QByteArray body;
    std::optional<InternetTrouble> cutOff; // why the body isn't whole
};

// Throws InternetError when no answer begins. It never goes on to another address: a redirect is an answer
// like any other, so that keys get to nobody else.
Task<WebAnswer> http(WebRequest request);
