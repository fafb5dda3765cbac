#include "internet/transfer.h"

#include "util/background.h"

#include <QCoreApplication>
#include <QLibrary>

std::optional<TestServers> testServers;

namespace {

RunTransfer* loaded() {
    static QLibrary library(QCoreApplication::applicationDirPath() + '/' + transferLibrary);
    library.setLoadHints(QLibrary::PreventUnloadHint); // transfers may run until the very end
    const auto run = reinterpret_cast<RunTransfer*>(library.resolve("runTransfer"));
    if (!run) throw InternetError(InternetTrouble::unreachable, library.errorString());
    return run;
}

struct Transfers {
    std::atomic<bool> ending = false;
    Background threads{8}; // a server that is slow holds up no other
    ~Transfers() { ending = true; }

    // They end with the application, before the libraries that they use clean up after themselves.
    static Transfers& all() {
        static std::unique_ptr<Transfers> running;
        if (!running) {
            running = std::make_unique<Transfers>();
            qAddPostRoutine([] { running.reset(); });
        }
        return *running;
    }
};

} // namespace

Task<Reply> carryOut(Transfer transfer) {
    Transfers& transfers = Transfers::all();
    const auto work = [run = loaded(), transfer = std::move(transfer), servers = testServers,
                       &ending = transfers.ending] {
        Reply reply;
        run(transfer, servers, ending, reply);
        return reply;
    };
    co_return co_await transfers.threads.run(work);
}
