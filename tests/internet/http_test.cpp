/*
 * Checks what http() reports, against a test server that answers as each test tells it. Once a
 * status has come the result is a WebAnswer, with cutOff set if the body ended early; without one
 * an InternetError is thrown. The server keeps the requests, so a test can also check what was
 * sent.
 */
#include "internet/http.h"
#include "support/servers.h"
#include "support/wait.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using Said = TestWebServer::Answer;

// Turns the exception into its reason, for comparing in one line. A request that succeeds ends in
// a runtime_error, so the test cannot pass by chance.
static InternetTrouble troubleOf(WebRequest request) {
    try {
        finished(http(std::move(request)));
    } catch (const InternetError& error) {
        return error.trouble;
    }
    throw std::runtime_error("it got through");
}

TEST(Http, PostsAndReads) {
    TestWebServer server([](const auto&) { return Said{201, "Grüße"}; });
    // A line break in a header value would start a header of its own, so the server must see a
    // single header with a space there. The body of 3 << 20 bytes, 3 MiB, has to arrive whole.
    const WebAnswer answer = finished(http({.url = "https://gatewayapi.com/a?b=1",
                                            .headers = {{"X-Key", "one\r\nX-Other: two"}},
                                            .body = QByteArray(3 << 20, 'x')}));
    EXPECT_EQ(answer.status, 201);
    EXPECT_EQ(answer.body, "Grüße");
    EXPECT_FALSE(answer.cutOff);
    EXPECT_EQ(server.requests[0].line, "POST /a?b=1 HTTP/1.1");
    EXPECT_EQ(server.requests[0].headers["x-key"], "one X-Other: two");
    EXPECT_EQ(server.requests[0].body.size(), 3 << 20);
}

TEST(Http, NeverFollowsARedirect) {
    TestWebServer server([](const auto&) { return Said{302, "", "Location: https://quelmo.example/\r\n"}; });
    EXPECT_EQ(finished(http({.url = "https://gatewayapi.com/"})).status, 302);
    EXPECT_EQ(server.requests.size(), 1);
}

TEST(Http, SaysWhyNothingCame) {
    // No answer is sent, so the limit of 100 ms ends the wait.
    TestWebServer server([](const auto&) { return std::nullopt; });
    EXPECT_EQ(troubleOf({.url = "https://gatewayapi.com/", .answering = 100ms}), InternetTrouble::late);
    // The certificate is for other names.
    EXPECT_EQ(troubleOf({.url = "https://somebody-else.example/"}), InternetTrouble::insecure);
    EXPECT_EQ(troubleOf({.url = "http://gatewayapi.com/"}), InternetTrouble::unreachable);
    // With the server closed, the address that was late above is now unreachable.
    server.close();
    EXPECT_EQ(troubleOf({.url = "https://gatewayapi.com/"}), InternetTrouble::unreachable);
}

TEST(Http, KeepsTheStatusOfAnAnswerThatNeverEnds) {
    TestWebServer server([](const TestWebServer::Request& request) {
        return request.line.contains("/slow") ? Said{200, "a", "", 9} : Said{200, QByteArray(5000, 'x')};
    });
    const WebAnswer slow = finished(http({.url = "https://gatewayapi.com/slow", .reading = 100ms}));
    EXPECT_EQ(slow.status, 200);
    EXPECT_EQ(slow.cutOff, InternetTrouble::late);
    // 5000 bytes come against a limit of 1000.
    const WebAnswer big = finished(http({.url = "https://gatewayapi.com/", .longest = 1000}));
    EXPECT_EQ(big.status, 200);
    EXPECT_EQ(big.cutOff, InternetTrouble::tooLong);
}
