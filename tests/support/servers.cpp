#include "support/servers.h"

#include <QSslConfiguration>
#include <QSslKey>
#include <memory>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace {

template <class T> using Owned = std::unique_ptr<T, void (*)(T*)>;

QByteArray readOut(BIO* memory) {
    char* text = nullptr;
    const long length = BIO_get_mem_data(memory, &text);
    return {text, qsizetype(length)};
}

// A certificate for every name that the program calls, made anew for each run.
struct Identity {
    QByteArray certificate, key;

    Identity() {
        const Owned<EVP_PKEY> pair(EVP_EC_gen("P-256"), EVP_PKEY_free);
        const Owned<X509> made(X509_new(), X509_free);
        X509_set_version(made.get(), 2);
        ASN1_INTEGER_set(X509_get_serialNumber(made.get()), 1);
        X509_gmtime_adj(X509_getm_notBefore(made.get()), -86400);
        X509_gmtime_adj(X509_getm_notAfter(made.get()), 86400);
        X509_set_pubkey(made.get(), pair.get());
        X509_NAME* name = X509_get_subject_name(made.get());
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uchar*>("Test"), -1, -1,
                                   0);
        X509_set_issuer_name(made.get(), name);
        const char* names = "DNS:api.twilio.com,DNS:gatewayapi.com,DNS:gatewayapi.eu,DNS:api.anthropic.com,"
                            "DNS:quelmo.example,DNS:mail.example";
        const Owned<X509_EXTENSION> hosts(X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names),
                                          X509_EXTENSION_free);
        X509_add_ext(made.get(), hosts.get(), -1);
        X509_sign(made.get(), pair.get(), EVP_sha256());

        const Owned<BIO> one(BIO_new(BIO_s_mem()), BIO_free_all), other(BIO_new(BIO_s_mem()), BIO_free_all);
        PEM_write_bio_X509(one.get(), made.get());
        PEM_write_bio_PrivateKey(other.get(), pair.get(), nullptr, nullptr, 0, nullptr, nullptr);
        certificate = readOut(one.get());
        key = readOut(other.get());
    }
};

const Identity& identity() {
    static const Identity made;
    return made;
}

} // namespace

TestServer::TestServer(const QList<int>& usualPorts) {
    listen(QHostAddress::LocalHost);
    if (!testServers) testServers.emplace();
    testServers->certificate = identity().certificate;
    for (const int port : usualPorts) testServers->ports[port] = serverPort();
}

TestServer::~TestServer() {
    for (auto port = testServers->ports.begin(); port != testServers->ports.end();)
        port = *port == serverPort() ? testServers->ports.erase(port) : std::next(port);
    if (testServers->ports.isEmpty()) testServers.reset();
}

void TestServer::incomingConnection(qintptr socket) {
    auto* client = new QSslSocket(this);
    client->setSocketDescriptor(socket);
    client->setLocalCertificate(QSslCertificate(identity().certificate));
    client->setPrivateKey(QSslKey(identity().key, QSsl::Ec));
    client->setPeerVerifyMode(QSslSocket::VerifyNone);
    serve(*client);
}

// --- The web ---

TestWebServer::TestWebServer(std::function<std::optional<Answer>(const Request&)> answer)
    : TestServer({443})
    , answer(std::move(answer)) {}

void TestWebServer::serve(QSslSocket& client) {
    connect(&client, &QSslSocket::readyRead, this,
            [this, &client, arrived = std::make_shared<QByteArray>()] { read(client, *arrived); });
    client.startServerEncryption();
}

void TestWebServer::read(QSslSocket& client, QByteArray& arrived) {
    arrived += client.readAll();
    const qsizetype end = arrived.indexOf("\r\n\r\n");
    if (end < 0) return;
    Request request;
    for (const QByteArray& line : arrived.left(end).replace("\r\n", "\n").split('\n')) {
        const qsizetype colon = line.indexOf(':');
        if (request.line.isEmpty())
            request.line = line;
        else
            request.headers[line.left(colon).toLower()] = line.mid(colon + 1).trimmed();
    }
    if (arrived.size() - end - 4 < request.headers["content-length"].toLongLong()) return;
    request.body = arrived.mid(end + 4);
    arrived.clear();
    requests.append(request);
    const auto reply = answer(request);
    if (!reply) return;
    const qsizetype length = std::max(reply->announced, reply->body.size());
    client.write("HTTP/1.1 " + QByteArray::number(reply->status) + " Said\r\n" + reply->headers +
                 "Content-Length: " + QByteArray::number(length) + "\r\n\r\n" + reply->body);
}

// --- Mail ---

TestMailServer::TestMailServer()
    : TestServer({25, 465, 587}) {}

struct TestMailServer::Talk {
    enum { commands, login, text } expects = commands;
    Message message;
};

void TestMailServer::serve(QSslSocket& client) {
    connect(&client, &QSslSocket::readyRead, this, [this, &client, talk = std::make_shared<Talk>()] {
        while (client.canReadLine()) hear(client, *talk, client.readLine());
    });
    client.write("220 mail.example\r\n");
}

void TestMailServer::hear(QSslSocket& client, Talk& talk, const QByteArray& line) {
    const auto say = [&client](const QByteArray& text) { client.write(text + "\r\n"); };
    const auto checkLogin = [&](const QByteArray& login) {
        talk.expects = Talk::commands;
        talk.message.login = QByteArray::fromBase64(login);
        say(knowsLogin ? "235 Welcome" : "535 Unknown");
    };
    if (talk.expects == Talk::text) {
        if (line != ".\r\n") {
            talk.message.text += line;
            return;
        }
        talk.expects = Talk::commands;
        if (toMessage.startsWith('2')) messages.append(talk.message);
        QTimer::singleShot(thinks, &client, [=, this] { say(toMessage); });
        return;
    }
    if (talk.expects == Talk::login) return checkLogin(line.trimmed());

    heard.append(line.trimmed());
    const QByteArray command = line.left(4).toUpper(), value = line.mid(line.indexOf(':') + 1).trimmed();
    if (command == "EHLO") {
        say("250-mail.example");
        if (encrypts && !client.isEncrypted()) say("250-STARTTLS");
        say("250 AUTH PLAIN");
    } else if (command == "STAR") {
        say("220 Go ahead");
        client.flush();
        client.startServerEncryption();
    } else if (command == "AUTH") {
        if (line.trimmed().count(' ') > 1) return checkLogin(line.trimmed().mid(11));
        talk.expects = Talk::login;
        say("334 ");
    } else if (command == "MAIL") {
        talk.message.from = value;
        say("250 OK");
    } else if (command == "RCPT") {
        talk.message.to = value;
        say(toRecipient);
    } else if (command == "DATA") {
        talk.expects = Talk::text;
        talk.message.text.clear();
        say("354 Go on");
    } else if (command == "QUIT") {
        if (saysGoodbye) say("221 Bye");
    } else {
        say("500 What?");
    }
}
