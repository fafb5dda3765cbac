#pragma once

#include "internet/transfer.h"

#include <QSslSocket>
#include <QTcpServer>
#include <QTimer>
#include <chrono>
#include <functional>
#include <optional>

// Servers on this computer that stand in for those elsewhere, encryption included. While one lives, whatever
// the program sends to its usual ports comes here.

class TestServer : public QTcpServer {
public:
    ~TestServer() override;

protected:
    explicit TestServer(const QList<int>& usualPorts);
    virtual void serve(QSslSocket& client) = 0;

private:
    void incomingConnection(qintptr socket) override;
};

class TestWebServer : public TestServer {
public:
    struct Request {
        QByteArray line;                      // POST /rest/mtsms HTTP/1.1
        QMap<QByteArray, QByteArray> headers; // names in small letters
        QByteArray body;
    };
    struct Answer {
        int status = 200;
        QByteArray body = {};
        QByteArray headers = {};
        qsizetype announced = -1; // more than the body: the rest never comes
    };
    // No answer: the client waits.
    explicit TestWebServer(std::function<std::optional<Answer>(const Request&)> answer);
    QList<Request> requests;

private:
    void serve(QSslSocket& client) override;
    void read(QSslSocket& client, QByteArray& arrived);
    std::function<std::optional<Answer>(const Request&)> answer;
};

class TestMailServer : public TestServer {
public:
    TestMailServer();
    // What it is like
    bool encrypts = true, knowsLogin = true, saysGoodbye = true;
    QByteArray toRecipient = "250 OK", toMessage = "250 Accepted";
    std::chrono::milliseconds thinks{}; // before it answers to a message

    struct Message {
        QByteArray login; // as sent: name and password
        QByteArray from, to, text;
    };
    QList<Message> messages;
    QByteArrayList heard; // every line but those of messages

private:
    void serve(QSslSocket& client) override;
    struct Talk;
    void hear(QSslSocket& client, Talk& talk, const QByteArray& line);
};
