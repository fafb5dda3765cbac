#include "data/messages/sms.h"

#include "data/messages/links.h"
#include "internet/http.h"
#include "models/json_value.h"

#include <QUrl>
#include <nlohmann/json.hpp>

namespace {

QByteArray formText(const QString& text) {
    return QUrl::toPercentEncoding(text, " *", "~").replace(' ', '+');
}

WebRequest toTwilio(const AppSettings& settings, const QString& digits, const QString& text) {
    const QString account = settings.smsAccount.trimmed();
    const QString login = account + ":" + settings.smsKey.trimmed();
    return {.url = "https://api.twilio.com/2010-04-01/Accounts/" + QUrl::toPercentEncoding(account) +
                   "/Messages.json",
            .headers = {{"Authorization", "Basic " + login.toUtf8().toBase64()},
                        {"Content-Type", "application/x-www-form-urlencoded"}},
            .body = "To=" + formText("+" + digits) + "&From=" + formText(settings.smsSender.trimmed()) +
                    "&Body=" + formText(text)};
}

WebRequest toGatewayApi(const AppSettings& settings, const QString& digits, const QString& text) {
    bool fits = false;
    const qint64 number = digits.toLongLong(&fits);
    nlohmann::ordered_json message;
    if (const QString sender = settings.smsSender.trimmed(); !sender.isEmpty())
        message["sender"] = sender.toStdString();
    message["message"] = text.toStdString();
    auto& recipient = message["recipients"][0]["msisdn"];
    fits ? recipient = number : recipient = digits.toStdString();
    const QByteArray host = settings.smsProvider == "gatewayapi-eu" ? "gatewayapi.eu" : "gatewayapi.com";
    return {.url = "https://" + host + "/rest/mtsms",
            .headers = {{"Authorization", "Token " + settings.smsKey.trimmed().toUtf8()},
                        {"Content-Type", "application/json"}},
            .body = QByteArray::fromStdString(message.dump())};
}

QString reasonIn(const WebAnswer& answer) {
    QString reason;
    try {
        reason =
            JsonText(std::string_view(answer.body.constData(), size_t(answer.body.size())))["message"].text();
    } catch (const UnreadableData&) {
    }
    return reason.isEmpty() ? QString::number(answer.status) : reason;
}

Task<WebAnswer> asked(WebRequest request) {
    try {
        co_return co_await http(std::move(request));
    } catch (const InternetError& error) {
        if (error.trouble == InternetTrouble::insecure) throw;
        throw SmsException(tr("Could not reach the SMS provider. Check the internet connection."));
    }
}

} // namespace

Task<> sendSms(AppSettings settings, QString phone, QString text) {
    if (!settings.smsReady()) throw SmsException(tr("Set up an SMS provider in Settings first."));
    const QString digits = internationalDigits(phone, settings.countryCode);
    if (digits.isEmpty()) throw SmsException(tr("The customer has no usable phone number."));

    const bool twilio = settings.smsProvider == "twilio";
    const WebAnswer answer = co_await asked((twilio ? toTwilio : toGatewayApi)(settings, digits, text));
    if (answer.status / 100 == 2) co_return;
    if (answer.status == 401 || answer.status == 403)
        throw SmsException(tr("The SMS provider did not accept the key. Check it in Settings."));
    throw SmsException(tr("The SMS provider refused the message: {error}", {{"error", reasonIn(answer)}}));
}

bool sendsAutomatically(const AppSettings& settings, MessageKind kind) {
    return settings.smsReady() && settings.smsAuto.contains(QString::fromUtf8(nameOf(kind)));
}
