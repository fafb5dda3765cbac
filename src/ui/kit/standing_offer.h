#pragma once

#include "ui/kit/layer.h"

// As offer() in ui/kit/messages.h, for what may come to nothing before anybody takes it: leave it then.
Leave standingOffer(const QString& text, const QString& actionLabel, std::function<void()> action);
