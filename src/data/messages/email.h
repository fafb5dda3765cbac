#pragma once

#include "internet/mail.h"
#include "models/settings.h"

// E-mail through the shop's own mail server.

class EmailException : public ShownError {
    using ShownError::ShownError;
};

// Completes when the server has accepted the message, else throws EmailException.
Task<> sendShopEmail(AppSettings settings, QString text, QString subject, QString to,
                     QList<MailAttachment> attachments = {});
