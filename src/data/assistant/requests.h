#pragma once

#include "models/settings.h"
#include "util/errors.h"
#include "util/task.h"

// Requests to the AI service, with the shop's own key. Keys and what is asked are never logged.

class AiException : public ShownError {
    using ShownError::ShownError;
};

struct AiFile {
    QByteArray bytes;
    QString mediaType; // application/pdf, or that of a picture
};
struct AiMessage {
    enum Role { user, assistant } role = user;
    QString text;
    std::optional<AiFile> file = {};
};
struct AiRequest {
    int maxTokens = 0; // of the answer
    QString system;
    QList<AiMessage> messages;
    QString key, model;
};
// The answer's text. Throws AiException for whatever can go wrong.
Task<QString> aiRequest(AiRequest request);

bool aiEnabled(const AppSettings& settings);
// Tries a key: returns the answer to a question of a word.
Task<QString> testAiKey(QString key, QString model);

struct AiModel {
    QString id, name, note;
};
QList<AiModel> aiModels();
