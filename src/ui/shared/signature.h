#pragma once

#include "util/task.h"

#include <QByteArray>
#include <QString>
#include <optional>

struct SignatureRequest {
    QString title;
    QString statement; // what the person agrees to
};
// Opens a page to sign on. The ink alone, as a PNG image; none when the page was left without signing.
Task<std::optional<QByteArray>> captureSignature(SignatureRequest request);
