#pragma once

#include "util/errors.h"

// Why something didn't get through to a server elsewhere, or back.
enum class InternetTrouble {
    unreachable,
    late,     // reached, but it didn't answer in time
    insecure, // no encryption, or a certificate that isn't the server's
    tooLong,  // more than was asked for
    login,    // a mail server doesn't know the name or the password
    refused,  // a mail server doesn't take the message
};

class InternetError : public ConnectionError {
public:
    InternetError(InternetTrouble trouble, const QString& detail)
        : ConnectionError(detail)
        , trouble(trouble) {}
    const InternetTrouble trouble;
};
