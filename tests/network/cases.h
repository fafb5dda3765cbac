#pragma once

#include "network/json.h"
#include "util/files.h"

// The cases of one file: what every program of a shop must answer alike.
inline Json casesOf(const char* name) {
    const QByteArray text = readFile(QStringLiteral(QUELMO_CASES "/%1.json").arg(name));
    return readJson({text.constData(), size_t(text.size())});
}
