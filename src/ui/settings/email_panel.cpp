/*
 * Lets the shop enter its mail server details and try them with a real message. The inputs are
 * bound to fields of the app settings, and the test reads those same settings from the store, so
 * it tries what is stored and not a separate draft. The test button depends on emailReady(), and
 * outcome() sits right below it in the same column.
 */
#include "data/messages/email.h"
#include "ui/settings/panels.h"
#include "ui/settings/service_panel.h"

namespace {

// toUShort accepts whole numbers up to 65535. So "465" is kept as typed, while an empty field,
// "smtp" and "70000" all become "587".
QString portOrUsual(const QString& typed) {
    bool isPort = false;
    typed.toUShort(&isPort);
    return isPort ? typed : QStringLiteral("587");
}

class EmailPanel : public ServicePanel {
    Element build() override {
        const auto test = [this] { return sendTest(); };
        return settingsPanel(
            tr("Sending email"),
            {note(tr("Optional. With your own mail account the app sends messages, invoices and reports "
                     "itself, with the PDF attached, instead of opening your mail app. Mail goes straight "
                     "from this device to your mail server.")),
             pairOf(tested(form.input(tr("Mail server (SMTP)"), &AppSettings::smtpHost))
                        .help("smtp.gmail.com, smtp.office365.com…"),
                    tested(form.input(tr("Port"), &AppSettings::smtpPort, portOrUsual))
                        .help(tr("587, or 465 for SSL"))),
             pairOf(tested(form.input(tr("User name"), &AppSettings::smtpUser)),
                    tested(exactInput(tr("Password or app password"), &AppSettings::smtpPassword)).secret(),
                    longLabels),
             form.input(tr("Send as (optional)"), &AppSettings::smtpFrom)
                 .help(tr("The sender address, when it is not the user name.")),
             column({row({testButton(tr("Send a test email"), "send", store->settings.emailReady(), test)}),
                     outcome()})
                 .gap(8),
             note(tr("The password is left out of backups."))});
    }

    // The test goes to the shop's own address, or to the SMTP user name when that address is blank
    // after trimming. The same value fills {email} in the success text, so the user reads which
    // mailbox to look in.
    Task<> sendTest() {
        const AppSettings& settings = store->settings;
        const QString shop = settings.email.trimmed();
        const QString to = shop.isEmpty() ? settings.smtpUser.trimmed() : shop;
        const QString words =
            tr("Email sending works. Messages and documents can now be sent straight from the app.");
        return tryOut(sendShopEmail(settings, words, tr("Test email from Quelmo"), to),
                      tr("Test email sent to {email}.", {{"email", to}}));
    }
};

} // namespace

Element emailPanel() { return view<EmailPanel>(); }
