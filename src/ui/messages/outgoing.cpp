#include "ui/messages/outgoing.h"
#include "data/edit.h"
#include "ui/kit/messages.h"

void OutgoingMessage::delivered(const QString& channel, const QString& told) const {
    QString problem;
    try {
        edit([&](AppStore& shop) {
            if (const Ref<Job> job = shop.job(jobId)) shop.logMessage(job, labelOf(kind), channel);
        });
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    const QString all = QString(told + ' ' + problem).trimmed();
    if (!all.isEmpty()) snack(all);
}
