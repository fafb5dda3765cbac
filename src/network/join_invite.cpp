#include "network/join_invite.h"

#include <QHash>
#include <QUrl>

namespace {

const QString start = QStringLiteral("quelmo://join?");

QString encoded(const QString& value) {
    return QString::fromLatin1(QUrl::toPercentEncoding(value, " ")).replace(' ', '+');
}

std::optional<QString> decoded(const QString& value) {
    for (qsizetype i = 0; i < value.size(); ++i) {
        if (value[i] != '%') continue;
        bool isByte = i + 2 < value.size();
        if (isByte) value.mid(i + 1, 2).toUInt(&isByte, 16);
        if (!isByte) return {};
    }
    return QUrl::fromPercentEncoding(QString(value).replace('+', ' ').toUtf8());
}

} // namespace

JoinInvite JoinInvite::typed(const QString& code) { return {.code = code.trimmed()}; }

QString JoinInvite::toQr() const {
    return start + "s=" + encoded(shopId) + "&n=" + encoded(shopName) + "&a=" + encoded(addresses.join(',')) +
           "&p=" + QString::number(port) + "&c=" + encoded(code) + "&f=" + encoded(fingerprint);
}

std::optional<JoinInvite> JoinInvite::fromQr(const QString& text) {
    const QString trimmed = text.trimmed();
    if (!trimmed.startsWith(start)) return {};
    QHash<QString, QString> values;
    for (const QString& part : trimmed.mid(start.size()).split('&')) {
        const auto equals = part.indexOf('=');
        const auto key = decoded(part.left(equals)),
                   value = decoded(equals < 0 ? QString() : part.mid(equals + 1));
        if (!key || !value) return {};
        if (!key->isEmpty()) values[*key] = *value;
    }
    for (const char* key : {"s", "n", "a", "p", "c", "f"})
        if (!values.contains(key)) return {};
    bool isNumber = false;
    const int port = values["p"].toInt(&isNumber);
    if (!isNumber) return {};
    return JoinInvite{.shopId = values["s"],
                      .shopName = values["n"],
                      .addresses = values["a"].isEmpty() ? QStringList() : values["a"].split(','),
                      .port = port,
                      .code = values["c"],
                      .fingerprint = values["f"]};
}
