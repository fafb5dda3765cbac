#include "util/task.h"

#include <QCoreApplication>

namespace {

class Resumption {
public:
    explicit Resumption(std::shared_ptr<Waiting> who)
        : who(std::move(who)) {}
    Resumption(const Resumption&) = delete;
    // Still waiting: the event loop has ended and dropped what was left to do.
    ~Resumption() {
        if (who->flow) who->over = true;
        go();
    }
    void go() {
        if (const auto flow = std::exchange(who->flow, nullptr)) flow.resume();
    }

private:
    std::shared_ptr<Waiting> who;
};

} // namespace

void resumeLater(std::shared_ptr<Waiting> who) {
    if (!who->flow) return;
    QMetaObject::invokeMethod(
        QCoreApplication::instance(),
        [resumption = std::make_shared<Resumption>(std::move(who))] { resumption->go(); },
        Qt::QueuedConnection);
}
