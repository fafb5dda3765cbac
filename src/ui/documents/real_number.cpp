#include "ui/documents/real_number.h"
#include "data/store.h"
#include "ui/kit/messages.h"
#include "util/pause.h"

#include <QCoreApplication>

using namespace std::chrono_literals;

Task<bool> realNumberCame(std::function<QString()> number) {
    if (!AppStore::isTempNumber(number())) co_return true;
    if (!store->memberClient) co_return false; // nobody would give one
    snack(tr("Numbering…"));
    for (auto waited = 0ms; waited < 5s && store && store->canUseMain(); waited += 50ms) {
        co_await pause(50ms, qApp);
        if (store && !AppStore::isTempNumber(number())) co_return true;
    }
    co_return false;
}
