#include "data/messages/email.h"

namespace {

QString reasonOf(const InternetError& error) {
    switch (error.trouble) {
    case InternetTrouble::login:
        return tr(
            "The mail server did not accept the user name or password. Many providers need an app password "
            "here.");
    case InternetTrouble::insecure:
        return tr("The mail server does not offer a secure connection on this port. Try port 465 or 587.");
    case InternetTrouble::unreachable:
    case InternetTrouble::late:
        return tr(
            "Could not reach the mail server. Check the server name, the port and the internet connection.");
    case InternetTrouble::refused:
    case InternetTrouble::tooLong: break;
    }
    return tr("The mail server refused the message: {error}", {{"error", QString::fromUtf8(error.what())}});
}

} // namespace

Task<> sendShopEmail(AppSettings settings, QString text, QString subject, QString to,
                     QList<MailAttachment> attachments) {
    if (!settings.emailReady()) throw EmailException(tr("Set up email sending in Settings first."));
    const QString user = settings.smtpUser.trimmed(), from = settings.smtpFrom.trimmed();
    const Mail mail{.from = from.isEmpty() ? user : from,
                    .fromName = settings.businessName.trimmed(),
                    .to = to.trimmed(),
                    .subject = subject,
                    .text = text,
                    .attachments = attachments};
    try {
        co_await sendMail({settings.smtpHost.trimmed(), settings.smtpPort, user, settings.smtpPassword},
                          mail);
    } catch (const InternetError& error) {
        throw EmailException(reasonOf(error));
    }
}
