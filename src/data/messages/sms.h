#pragma once

#include "models/settings.h"
#include "util/errors.h"
#include "util/task.h"

// Text messages through the shop's own account at a gateway.

class SmsException : public ShownError {
    using ShownError::ShownError;
};

// Completes when the gateway has accepted the message; throws SmsException, or ConnectionError when the
// gateway can't be trusted.
Task<> sendSms(AppSettings settings, QString phone, QString text);

// Whether messages of this kind go out by themselves.
bool sendsAutomatically(const AppSettings& settings, MessageKind kind);
