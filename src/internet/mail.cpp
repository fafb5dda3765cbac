#include "internet/mail.h"

#include "internet/transfer.h"

#include <QDateTime>
#include <QLocale>
#include <QRegularExpression>
#include <QUrl>
#include <QUuid>

using namespace std::chrono_literals;

namespace {

// Headers carry plain letters only: other texts go in encoded words, each short and of whole characters.
QByteArray headerText(const QString& text) {
    static const QRegularExpression plain("^[A-Za-z0-9 .,:-]{0,60}$");
    const QString line = text.simplified();
    const QByteArray utf8 = line.toUtf8();
    if (utf8.size() == line.size() && plain.match(line).hasMatch()) return utf8;

    QByteArrayList words;
    for (qsizetype from = 0; from < utf8.size();) {
        qsizetype to = std::min(from + 42, utf8.size());
        while (to < utf8.size() && (utf8[to] & 0xC0) == 0x80) --to;
        words.append("=?UTF-8?B?" + utf8.mid(from, to - from).toBase64() + "?=");
        from = to;
    }
    return words.join("\r\n ");
}

QByteArray nameBefore(const QString& name) {
    if (name.trimmed().isEmpty()) return {};
    const QByteArray text = headerText(name);
    return (text.startsWith("=?") ? text : '"' + text + '"') + ' ';
}

QByteArray inLines(const QByteArray& bytes) {
    const QByteArray letters = bytes.toBase64();
    QByteArray lines;
    for (qsizetype from = 0; from < letters.size(); from += 76) lines += letters.mid(from, 76) + "\r\n";
    return lines;
}

QByteArray textPart(const QString& text) {
    return "Content-Type: text/plain; charset=UTF-8\r\nContent-Transfer-Encoding: base64\r\n\r\n" +
           inLines(QString(text).replace("\r\n", "\n").replace('\n', "\r\n").toUtf8());
}

QByteArray filePart(const MailAttachment& file) {
    QByteArray name;
    const QByteArray encoded = QUrl::toPercentEncoding(file.fileName);
    for (qsizetype from = 0, piece = 0; from < encoded.size(); from += 60, ++piece)
        name += ";\r\n filename*" + QByteArray::number(piece) + "*=" + (piece ? "" : "UTF-8''") +
                encoded.mid(from, 60);
    return "Content-Type: " + file.mimeType + "\r\nContent-Transfer-Encoding: base64\r\n" +
           "Content-Disposition: attachment" + name + "\r\n\r\n" + inLines(file.bytes);
}

// The domain in plain letters, as servers know it.
QByteArray plainAddress(const QString& address) {
    const qsizetype at = address.lastIndexOf('@');
    return address.left(at + 1).toUtf8() + QUrl::toAce(address.mid(at + 1));
}

} // namespace

bool isMailAddress(const QString& text) {
    static const QRegularExpression address("\\A[^\\s\\p{C}<>,;:\"()]+@[^\\s\\p{C}<>,;:\"()@]+\\z");
    return address.match(text).hasMatch() && !QUrl::toAce(text.section('@', -1)).isEmpty();
}

QByteArray mimeText(const Mail& mail) {
    const QByteArray from = plainAddress(mail.from),
                     id = QUuid::createUuid().toByteArray(QUuid::WithoutBraces);
    const QString date = QLocale::c().toString(QDateTime::currentDateTimeUtc(), "ddd, dd MMM yyyy hh:mm:ss");
    QByteArray text = "Date: " + date.toLatin1() + " +0000\r\nFrom: " + nameBefore(mail.fromName) + '<' +
                      from + ">\r\nTo: <" + plainAddress(mail.to) +
                      ">\r\nSubject: " + headerText(mail.subject) + "\r\nMessage-ID: <" + id +
                      from.mid(from.lastIndexOf('@')) + ">\r\nMIME-Version: 1.0\r\n";
    if (mail.attachments.isEmpty()) return text + textPart(mail.text);

    const QByteArray border = "--" + id + "\r\n";
    text += "Content-Type: multipart/mixed; boundary=\"" + id + "\"\r\n\r\n" + border + textPart(mail.text);
    for (const MailAttachment& file : mail.attachments) text += border + filePart(file);
    return text + "--" + id + "--\r\n";
}

Task<> sendMail(MailServer server, Mail mail) {
    for (const QString& address : {mail.from, mail.to})
        if (!isMailAddress(address))
            throw InternetError(InternetTrouble::refused, '"' + address.simplified() + '"');
    QUrl url;
    url.setScheme(server.port == 465 ? "smtps" : "smtp");
    url.setHost(server.host);
    url.setPort(server.port);
    if (url.host().isEmpty()) throw InternetError(InternetTrouble::unreachable, "no such server name");

    const Reply reply =
        co_await carryOut({.url = url.toEncoded(),
                           .body = mimeText(mail),
                           .envelope = Transfer::Envelope{plainAddress(mail.from), plainAddress(mail.to),
                                                          server.user.toUtf8(), server.password.toUtf8()},
                           .connecting = 30s,
                           .answering = 60s,
                           .reading = 60s,
                           .longest = 1 << 20});
    if (reply.trouble) throw InternetError(*reply.trouble, QString::fromUtf8(reply.detail));
}
