#include "internet/transfer.h"

#include <curl/curl.h>
#include <openssl/crypto.h>
#include <sys/socket.h>

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

namespace {

class Running {
public:
    Running(const Transfer& transfer, const std::optional<TestServers>& servers,
            const std::atomic<bool>& ending)
        : transfer(transfer)
        , ending(ending) {
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_ERRORBUFFER, problem);
        set(CURLOPT_URL, transfer.url.constData());
        set(CURLOPT_PROTOCOLS_STR, transfer.envelope ? "smtp,smtps" : "https");
        set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
        set(CURLOPT_CONNECTTIMEOUT_MS, long(transfer.connecting.count()));
        listen();
        transfer.envelope ? setUpMail(*transfer.envelope) : setUpRequest();
        if (servers) useInstead(*servers);
    }
    ~Running() {
        // The library says goodbye to a mail server, and would wait minutes for one that doesn't answer that.
        curl_socket_t connection = CURL_SOCKET_BAD;
        curl_easy_getinfo(curl, CURLINFO_ACTIVESOCKET, &connection);
        if (connection != CURL_SOCKET_BAD) shutdown(connection, SHUT_RD);
        if (ending) set(CURLOPT_QUICK_EXIT, 1L); // else it waits for names that are still looked up
        curl_easy_cleanup(curl);
        for (curl_slist* list : {headers, recipients, instead}) curl_slist_free_all(list);
    }
    Running(const Running&) = delete;

    Reply run() {
        const CURLcode end = curl_easy_perform(curl);
        if (end != CURLE_OK) {
            reply.trouble = troubleOf(end);
            reply.detail =
                refusal.isEmpty() ? QByteArray(*problem ? problem : curl_easy_strerror(end)) : refusal;
        }
        if (!transfer.envelope) {
            long status = 0;
            curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
            reply.status = int(status);
        }
        return std::move(reply);
    }

private:
    template <class Value> void set(CURLoption option, Value value) { curl_easy_setopt(curl, option, value); }

    void setUpRequest() {
        // Without it, longer texts wait for a permission that many servers never give.
        headers = curl_slist_append(headers, "Expect:");
        for (const QByteArray& header : transfer.headers)
            headers = curl_slist_append(headers, header.constData());
        set(CURLOPT_HTTPHEADER, headers);
        if (!transfer.body) return;
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer.body->size()));
        set(CURLOPT_POSTFIELDS, transfer.body->constData());
    }

    void setUpMail(const Transfer::Envelope& envelope) {
        set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
        set(CURLOPT_USERNAME, envelope.user.constData());
        set(CURLOPT_PASSWORD, envelope.password.constData());
        set(CURLOPT_LOGIN_OPTIONS, "AUTH=PLAIN;AUTH=LOGIN;AUTH=CRAM-MD5");
        set(CURLOPT_MAIL_FROM, envelope.sender.constData());
        recipients = curl_slist_append(recipients, envelope.recipient.constData());
        set(CURLOPT_MAIL_RCPT, recipients);
        set(CURLOPT_SERVER_RESPONSE_TIMEOUT, long(transfer.answering / 1s));
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, long(transfer.answering / 1s));
        set(CURLOPT_UPLOAD, 1L);
        set(CURLOPT_INFILESIZE_LARGE, curl_off_t(transfer.body->size()));
        set(CURLOPT_READDATA, this);
        set(
            CURLOPT_READFUNCTION, +[](char* to, size_t size, size_t count, Running* self) {
                const QByteArray& text = *self->transfer.body;
                const size_t length = std::min(size * count, size_t(text.size() - self->sent));
                std::copy_n(text.constData() + self->sent, length, to);
                self->sent += qsizetype(length);
                return length;
            });
    }

    void useInstead(const TestServers& servers) {
        for (const auto& [port, own] : servers.ports.toStdMap()) {
            const auto way = QString(":%1:127.0.0.1:%2").arg(port).arg(own).toLatin1();
            instead = curl_slist_append(instead, way.constData());
        }
        set(CURLOPT_CONNECT_TO, instead);
        curl_blob certificate{const_cast<char*>(servers.certificate.constData()),
                              size_t(servers.certificate.size()), CURL_BLOB_COPY};
        set(CURLOPT_CAINFO_BLOB, &certificate);
    }

    void listen() {
        set(CURLOPT_HEADERDATA, this);
        set(
            CURLOPT_HEADERFUNCTION, +[](char* text, size_t size, size_t count, Running* self) {
                self->hear(QByteArray(text, qsizetype(size * count)));
                return size * count;
            });
        set(CURLOPT_WRITEDATA, this);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* text, size_t size, size_t count, Running* self) {
                if (self->reply.body.size() + qsizetype(size * count) > self->transfer.longest)
                    return size_t(0);
                self->reply.body.append(text, qsizetype(size * count));
                return size * count;
            });
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFODATA, this);
        set(
            CURLOPT_XFERINFOFUNCTION, +[](Running* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
                return int(self->ending || self->isLate());
            });
    }

    void hear(const QByteArray& line) {
        if (!transfer.envelope) return enter(Step::reading);
        if (!line.startsWith('4') && !line.startsWith('5')) return;
        refusal = line.trimmed(); // says best what is wrong
        since = Clock::now();
    }

    // A mail's steps have the limits of the library itself: its server and the program take turns.
    enum class Step { connecting, answering, reading };
    void enter(Step next) {
        if (next <= step) return;
        step = next;
        since = Clock::now();
    }
    bool isLate() {
        // After a refusal a mail server has only its goodbye left to say, and some never do.
        if (transfer.envelope) return !refusal.isEmpty() && Clock::now() - since > 1s;
        curl_off_t connected = 0;
        curl_easy_getinfo(curl, CURLINFO_PRETRANSFER_TIME_T, &connected);
        if (connected) enter(Step::answering);
        const auto spent = Clock::now() - since;
        return (step == Step::answering && spent > transfer.answering) ||
               (step == Step::reading && spent > transfer.reading);
    }

    InternetTrouble troubleOf(CURLcode end) const {
        switch (end) {
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_USE_SSL_FAILED:
        case CURLE_REMOTE_ACCESS_DENIED: // a mail server that knows no encryption at all
            return InternetTrouble::insecure;
        case CURLE_ABORTED_BY_CALLBACK: return InternetTrouble::late;
        case CURLE_WRITE_ERROR: return InternetTrouble::tooLong;
        case CURLE_LOGIN_DENIED: return InternetTrouble::login;
        case CURLE_SEND_ERROR: // also a recipient that a mail server doesn't take
            return refusal.isEmpty() ? InternetTrouble::unreachable : InternetTrouble::refused;
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_OPERATION_TIMEDOUT:
        case CURLE_RECV_ERROR:
        case CURLE_GOT_NOTHING: return InternetTrouble::unreachable;
        default: return transfer.envelope ? InternetTrouble::refused : InternetTrouble::unreachable;
        }
    }

    const Transfer& transfer;
    const std::atomic<bool>& ending;
    CURL* curl = curl_easy_init();
    curl_slist *headers = nullptr, *recipients = nullptr, *instead = nullptr;
    char problem[CURL_ERROR_SIZE] = "";
    QByteArray refusal;
    qsizetype sent = 0;
    Step step = Step::connecting;
    Clock::time_point since = Clock::now();
    Reply reply;
};

} // namespace

void runTransfer(const Transfer& transfer, const std::optional<TestServers>& servers,
                 const std::atomic<bool>& ending, Reply& reply) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready == CURLE_OK)
        reply = Running(transfer, servers, ending).run();
    else
        reply = {.trouble = InternetTrouble::unreachable, .detail = curl_easy_strerror(ready)};
    OPENSSL_thread_stop(); // left to the end of the thread, it may come after that of the program
}
