#include "data/assistant/requests.h"

#include "internet/http.h"
#include "models/json_value.h"
#include "util/background.h"

#include <nlohmann/json.hpp>

using namespace std::chrono_literals;
using Json = nlohmann::ordered_json;

namespace {

Json contentOf(const AiMessage& message) {
    const std::string text = message.text.toStdString();
    if (!message.file) return text;
    const auto& [bytes, mediaType] = *message.file;
    const Json source{{"type", "base64"},
                      {"media_type", mediaType.toStdString()},
                      {"data", bytes.toBase64().toStdString()}};
    const char* kind = mediaType == "application/pdf" ? "document" : "image";
    return Json::array({{{"type", kind}, {"source", source}}, {{"type", "text"}, {"text", text}}});
}

QByteArray bodyOf(const AiRequest& request) {
    Json messages = Json::array();
    for (const AiMessage& message : request.messages)
        messages.push_back({{"role", message.role == AiMessage::user ? "user" : "assistant"},
                            {"content", contentOf(message)}});
    return QByteArray::fromStdString(Json{
        {"model", request.model.toStdString()},
        {"max_tokens", request.maxTokens},
        {"system", request.system.toStdString()},
        {"messages",
         std::move(messages)}}.dump());
}

// Photos of receipts are big: nobody at the screen waits until they are written out.
Task<QByteArray> written(AiRequest request) {
    static Background writing(1);
    co_return co_await writing.run([request = std::move(request)] { return bodyOf(request); });
}

AiException unreadable() { return AiException(tr("The AI service sent an answer the app could not read.")); }

AiException failed(InternetTrouble trouble) {
    if (trouble == InternetTrouble::tooLong) return unreadable();
    if (trouble == InternetTrouble::late)
        return AiException(tr("The AI service did not answer in time. Try again."));
    return AiException(tr("No internet connection."));
}

std::optional<JsonText> readJson(const QByteArray& text) {
    try {
        return JsonText(std::string_view(text.constData(), size_t(text.size())));
    } catch (const UnreadableData&) {
        return {};
    }
}

AiException refused(const WebAnswer& answer) {
    switch (answer.status) {
    case 401:
    case 403: return AiException(tr("The AI key was not accepted. Check it in Settings."));
    case 429: return AiException(tr("Too many requests. Wait a moment and try again."));
    case 503:
    case 529: return AiException(tr("The AI service is busy. Try again in a moment."));
    }
    const auto body = readJson(answer.body);
    const QString reason = body ? (*body)["error"]["message"].text() : QString();
    return AiException(reason.isEmpty() ? tr("The AI request failed ({status}).", {{"status", answer.status}})
                                        : tr("The AI request failed ({status}): {message}",
                                             {{"status", answer.status}, {"message", reason}}));
}

QString textIn(const QByteArray& answer) {
    const auto body = readJson(answer);
    if (!body || !(*body)["content"].isList()) throw unreadable();
    QStringList texts;
    for (const JsonValue part : (*body)["content"].list())
        if (part["type"].text() == "text") texts.append(part["text"].text());
    return texts.join('\n').trimmed();
}

} // namespace

Task<QString> aiRequest(AiRequest request) {
    const QByteArray key = request.key.trimmed().toUtf8();
    if (key.isEmpty()) throw AiException(tr("Add an AI key in Settings first."));
    const QByteArray body = co_await written(std::move(request));
    WebAnswer answer;
    try {
        answer = co_await http({.url = "https://api.anthropic.com/v1/messages",
                                .headers = {{"x-api-key", key},
                                            {"anthropic-version", "2023-06-01"},
                                            {"Content-Type", "application/json; charset=utf-8"}},
                                .body = body,
                                .connecting = 15s,
                                .answering = 120s,
                                .reading = 120s,
                                .longest = 128 << 10}); // many times what was asked for
    } catch (const InternetError& error) {
        throw failed(error.trouble);
    }
    if (answer.status != 200) throw refused(answer);
    if (answer.cutOff) throw failed(*answer.cutOff);
    co_return textIn(answer.body);
}

bool aiEnabled(const AppSettings& settings) { return !settings.aiKey.trimmed().isEmpty(); }

Task<QString> testAiKey(QString key, QString model) {
    return aiRequest({.maxTokens = 5,
                      .system = "Reply with OK.",
                      .messages = {{.text = "OK?"}},
                      .key = key,
                      .model = model});
}

QList<AiModel> aiModels() {
    return {{"claude-haiku-5-5", "Claude Haiku 5.5", tr("Fast and low cost")},
            {"claude-sonnet-5-5", "Claude Sonnet 5.5", tr("More accurate, costs more")}};
}
