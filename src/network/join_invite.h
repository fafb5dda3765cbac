#pragma once

#include <QString>
#include <QStringList>
#include <optional>

// What a computer needs in order to find and trust the main computer of a shop that it wants to join.
struct JoinInvite {
    QString shopId, shopName;
    QStringList addresses;
    int port = 0;
    QString code;
    QString fingerprint; // of the main computer's key; empty when it isn't known

    static JoinInvite typed(const QString& code); // the rest has to be asked for
    bool isTyped() const { return addresses.isEmpty(); }

    QString toQr() const;
    static std::optional<JoinInvite> fromQr(const QString& text);
    bool operator==(const JoinInvite&) const = default;
};
