#include "data/messages/sms.h"
#include "ui/settings/panels.h"
#include "ui/settings/service_panel.h"

namespace {

class SmsPanel : public ServicePanel {
    Element build() override {
        const Choices<QString> providers{{"", tr("None: open the phone's SMS app")},
                                         {"gatewayapi", "GatewayAPI"},
                                         {"gatewayapi-eu", "GatewayAPI (EU platform)"},
                                         {"twilio", "Twilio"}};
        const auto choose = [this](const QString& provider) {
            form.set(&AppSettings::smsProvider, provider);
            forget();
        };
        Elements all{
            note(tr("Optional. With your own account at an SMS provider the app sends text messages itself, "
                    "and can tell customers by itself when their device is ready. You pay the provider for "
                    "each message. Replies are not shown in the app yet.")),
            picker(tr("SMS provider"), form->smsProvider, providers, choose)};
        if (!form->smsProvider.isEmpty()) {
            const bool possible = store->settings.smsReady() && !store->settings.phone.trimmed().isEmpty();
            const auto test = [this] { return sendTest(); };
            all.insert(
                all.end(),
                {account(), byItself(),
                 column({row({testButton(tr("Send a test SMS to the shop phone"), "sms", possible, test)}),
                         outcome()})
                     .gap(8),
                 note(tr("The token is left out of backups."))});
        }
        return settingsPanel(tr("Sending SMS"), std::move(all));
    }

    Element account() {
        const bool twilio = form->smsProvider == "twilio";
        const Element token =
            tested(form.input(twilio ? tr("Auth token") : tr("API token"), &AppSettings::smsKey)).secret();
        if (!twilio)
            return pairOf(token, form.input(tr("Sender name"), &AppSettings::smsSender)
                                     .help(tr("Up to 11 letters, e.g. your shop name")));
        return column({pairOf(token, tested(form.input(tr("Account SID"), &AppSettings::smsAccount))),
                       form.input(tr("Sender number"), &AppSettings::smsSender)
                           .help(tr("Your Twilio number, e.g. +4512345678"))})
            .gap(16);
    }

    Element byItself() {
        Elements all{text(tr("Send by itself")).weight(theme::semibold)};
        for (const MessageKind kind : {MessageKind::ready, MessageKind::quote}) {
            const QString name = QString::fromUtf8(nameOf(kind));
            const auto turn = [name](bool on) {
                changeSettings([&](AppSettings& s) {
                    s.smsAuto.removeAll(name);
                    if (on) s.smsAuto << name;
                    s.smsAuto.sort();
                });
            };
            all.push_back(checkBox(labelOf(kind), store->settings.smsAuto.contains(name), turn));
        }
        return column(std::move(all));
    }

    Task<> sendTest() {
        const QString phone = store->settings.phone;
        return tryOut(sendSms(store->settings, phone,
                              tr("SMS sending works. Messages can now go straight from the app.")),
                      tr("Test SMS sent to {phone}.", {{"phone", phone}}));
    }
};

} // namespace

Element smsPanel() { return view<SmsPanel>(); }
