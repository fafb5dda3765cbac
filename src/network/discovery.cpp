/*
 * Finds the main computer of a shop by UDP messages made of words. findMain() sends a question
 * from a socket of its own and takes the first fitting QM-HERE, or none after the wait.
 * DiscoveryAnswers listens on the fixed discoveryPort, answers questions for its shop's id or for
 * a code that the shop knows, and reports when another main computer says that it has the same id.
 * Nothing here proves who sent an answer.
 */
#include "network/discovery.h"

#include <QCoreApplication>
#include <QNetworkDatagram>
#include <QNetworkInterface>
#include <QTimer>

namespace {
// Runs of spaces and line ends count as one space. Even an empty message gives one empty word, so
// words[0] can be read without a check.
QStringList wordsOf(const QByteArray& text) { return QString::fromUtf8(text).simplified().split(' '); }

// Without a network, the programs on this computer still hear it.
void shout(QUdpSocket& socket, const QByteArray& words) {
    if (socket.writeDatagram(words, QHostAddress::Broadcast, discoveryPort) >= 0) return;
    // Not every system has a loopback broadcast; the other reaches one program.
    for (const char* here : {"127.255.255.255", "127.0.0.1"})
        socket.writeDatagram(words, QHostAddress(here), discoveryPort);
}
} // namespace

// The socket belongs to the application and stays until the wait is over, even when an answer came
// early; the timer is what deletes it.
static Answer<std::optional<FoundMain>>::Wait firstAnswer(const QByteArray& question, const QString& shopId,
                                                          std::chrono::milliseconds wait) {
    const Answer<std::optional<FoundMain>> first;
    const auto socket = new QUdpSocket(QCoreApplication::instance());
    QObject::connect(socket, &QUdpSocket::readyRead, socket, [=] {
        while (socket->hasPendingDatagrams()) {
            const auto datagram = socket->receiveDatagram();
            const QStringList words = wordsOf(datagram.data());
            if (words.size() < 3 || words[0] != "QM-HERE" || words[1].isEmpty()) continue;
            // An empty shopId takes an answer from any shop, for a caller who doesn't know the id
            // yet.
            if (!shopId.isEmpty() && words[1] != shopId) continue;
            // The port is the third word, and one that isn't a number reads as 0 and is skipped.
            // The address comes from the datagram itself, so the main computer needn't know its
            // own.
            if (const int port = words[2].toInt(); port > 0)
                first.give(FoundMain{words[1], datagram.senderAddress().toString(), port});
        }
    });
    QTimer::singleShot(wait, socket, [=] {
        first.give(std::nullopt);
        socket->deleteLater();
    });
    // Port 0 lets the system choose a free one. Answers find it because hear() replies to the port
    // that the question came from.
    if (socket->bind(QHostAddress::AnyIPv4, 0))
        shout(*socket, question);
    else
        first.give(std::nullopt);
    return first;
}

Task<std::optional<FoundMain>> findMain(QByteArray question, QString shopId, std::chrono::milliseconds wait) {
    std::optional<FoundMain> found = co_await firstAnswer(question, shopId, wait);
    co_return found;
}

// The IPv4 addresses by which others can reach this computer; loopback and the self-assigned
// 169.254 range are left out.
static QStringList addressesInNetworks() {
    QStringList addresses;
    for (const QHostAddress& address : QNetworkInterface::allAddresses())
        if (address.protocol() == QAbstractSocket::IPv4Protocol && !address.isLoopback() &&
            !address.isLinkLocal())
            addresses.append(address.toString());
    return addresses;
}
// A pointer, so that another list can be put in its place; hear() calls whatever it points to.
QStringList (*ownAddresses)() = addressesInNetworks;

DiscoveryAnswers::DiscoveryAnswers(Shop shop)
    : shop(std::move(shop)) {
    connect(&socket, &QUdpSocket::readyRead, this, [this] {
        while (socket.hasPendingDatagrams()) {
            const auto datagram = socket.receiveDatagram();
            hear(datagram.data(), datagram.senderAddress(), quint16(datagram.senderPort()));
        }
    });
    // Without the port, members still come to the addresses that they know.
    socket.bind(QHostAddress::AnyIPv4, discoveryPort,
                QUdpSocket::ShareAddress | QUdpSocket::ReuseAddressHint);
}

// The question leaves from the bound port, so the answers arrive at hear(). Without the port
// nobody would hear them, and nothing is sent.
void DiscoveryAnswers::ask() {
    if (socket.state() == QUdpSocket::BoundState) shout(socket, whereIs(shop.id));
}

// A code is looked at before the shop's id, because who asks with a code doesn't name the shop.
// Everything else must have this shop's id as its second word, or it is dropped.
void DiscoveryAnswers::hear(const QByteArray& text, const QHostAddress& from, quint16 port) {
    const QStringList words = wordsOf(text);
    const auto answer = [&] {
        socket.writeDatagram(
            QStringLiteral("QM-HERE %1 %2 %3").arg(shop.id).arg(shop.port).arg(shop.instance).toUtf8(), from,
            port);
    };
    if (words.size() == 2 && words[0] == "QM-WHERE-CODE") {
        if (shop.knowsCode(words[1].toUtf8())) answer();
    } else if (words.size() < 2 || words[1] != shop.id)
        return;
    else if (words[0] == "QM-WHERE")
        answer();
    else if (words[0] == "QM-HERE" && words.size() >= 3) {
        // A broadcast also reaches its sender, so this program can answer its own question and
        // must not take itself for another. The fourth word, the instance, settles it. An answer
        // without one counts as own when it came from discoveryPort and from an address of this
        // computer.
        const bool own =
            words.size() > 3
                ? words[3] == shop.instance
                : port == discoveryPort && (from.isLoopback() || ownAddresses().contains(from.toString()));
        if (!own) shop.otherMainHeard();
    }
}
