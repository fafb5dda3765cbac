#include "util/background.h"

Background::Background(int threads) { pool.setMaxThreadCount(threads); }

Background::~Background() {
    closing = true;
    pool.waitForDone();
    while (!waiting.empty()) {
        const auto flow = waiting.front()->flow;
        waiting.pop_front();
        flow.resume();
    }
}

void Background::start(Waiter* waiter, std::function<void()> work) {
    waiting.push_back(waiter);
    pool.start([this, waiter, work = std::move(work)] {
        work();
        QMetaObject::invokeMethod(
            &home, [this, waiter] { finish(waiter); }, Qt::QueuedConnection);
    });
}

void Background::finish(Waiter* waiter) {
    waiting.remove(waiter);
    waiter->done = true;
    waiter->flow.resume();
}
