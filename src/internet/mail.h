#pragma once

#include "internet/errors.h"
#include "util/task.h"

#include <QByteArray>
#include <QList>
#include <QString>

struct MailServer {
    QString host;
    int port = 587; // 465 is encrypted from the first byte, every other before the login
    QString user, password;
};

struct MailAttachment {
    QString fileName;
    QByteArray bytes;
    QByteArray mimeType;
};

struct Mail {
    QString from, fromName, to, subject, text;
    QList<MailAttachment> attachments;
};

// Completes when the server has taken the message, else throws InternetError. Without encryption, the server
// gets neither the password nor the message.
Task<> sendMail(MailServer server, Mail mail);

// The message as it travels.
QByteArray mimeText(const Mail& mail);
// One address, without a name, and without anything that could end its line.
bool isMailAddress(const QString& text);
