#include "ui/documents/real_number.h"
#include "data/store.h"
#include "ui/kit/messages.h"

#include <QTimer>

using namespace std::chrono_literals;

static Task<> pause(std::chrono::milliseconds time) {
    const Answer<bool> over;
    QTimer::singleShot(time, [over] { over.give(true); });
    co_await over;
}

Task<bool> realNumberCame(std::function<QString()> number) {
    if (!AppStore::isTempNumber(number())) co_return true;
    snack(tr("Numbering…"));
    for (auto waited = 0ms; waited < 5s && store && store->canUseMain(); waited += 50ms) {
        co_await pause(50ms);
        if (store && !AppStore::isTempNumber(number())) co_return true;
    }
    co_return false;
}
