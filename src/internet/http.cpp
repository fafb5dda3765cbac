#include "internet/http.h"

#include "internet/transfer.h"

Task<WebAnswer> http(WebRequest request) {
    Transfer transfer{.url = request.url,
                      .body = request.body,
                      .connecting = request.connecting,
                      .answering = request.answering,
                      .reading = request.reading,
                      .longest = request.longest};
    // On one line each, however a key was pasted: the next line would be a header of its own.
    for (const auto& [name, value] : request.headers)
        transfer.headers.append(name + ": " + value.simplified());
    Reply reply = co_await carryOut(std::move(transfer));
    if (!reply.status)
        throw InternetError(reply.trouble.value_or(InternetTrouble::unreachable),
                            QString::fromUtf8(reply.detail));
    co_return WebAnswer{reply.status, std::move(reply.body), reply.trouble};
}
