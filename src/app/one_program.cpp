#include "app/one_program.h"

#include "data/folders.h"

#include <QCryptographicHash>
#include <QLocalSocket>
#include <QStandardPaths>

// One for each shop's data.
static QString address() {
    const QByteArray shop = QCryptographicHash::hash(shopFolder().toUtf8(), QCryptographicHash::Sha256);
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/quelmo-" +
           QString::fromLatin1(shop.toHex().left(16));
}

// Before anything else has begun, so there is nothing to hold up.
bool OneProgram::showRunning() {
    QLocalSocket running;
    running.connectToServer(address());
    return running.waitForConnected(500) && running.waitForReadyRead(2000);
}

OneProgram::OneProgram(std::function<void()> show) {
    server.setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(&server, &QLocalServer::newConnection, &server, [this, show = std::move(show)] {
        while (QLocalSocket* asking = server.nextPendingConnection()) {
            show();
            asking->write("shown");
            QObject::connect(asking, &QLocalSocket::disconnected, asking, &QObject::deleteLater);
            asking->disconnectFromServer();
        }
    });
    QLocalServer::removeServer(address()); // left by one that crashed
    server.listen(address());
}
