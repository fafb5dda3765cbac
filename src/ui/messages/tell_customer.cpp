#include "ui/messages/tell_customer.h"
#include "data/messages/sms.h"
#include "data/messages/templates.h"
#include "ui/kit/box.h"
#include "ui/kit/messages.h"
#include "ui/kit/standing_offer.h"
#include "ui/messages/composer.h"
#include "ui/messages/outgoing.h"
#include "ui/shop/quitting.h"

static Ref<Customer> customerOf(const QString& jobId) {
    const Ref<Job> job = store->job(jobId);
    return job ? store->customer(job->customerId) : nullptr;
}

Task<> tellTheCustomer(QString jobId, MessageKind kind) {
    const Ref<Customer> customer = customerOf(jobId);
    const QString phone = customer ? customer->phone.trimmed() : QString();
    QString problem;
    if (!phone.isEmpty() && sendsAutomatically(store->settings, kind)) {
        const QString name = jobId + ' ' + QString::number(int(kind));
        if (Unfinished::has(name)) co_return; // a double click tells nobody twice
        const Unfinished sending(name);
        const OutgoingMessage message{jobId, kind, messageFor(kind, *store->job(jobId), *store)};
        try {
            co_await sendSms(store->settings, phone, message.text);
            co_return message.delivered("SMS",
                                        tr("{message}: SMS sent to {customer}",
                                           {{"message", labelOf(kind)}, {"customer", customer->name}}));
        } catch (const std::exception&) {
            problem = friendlyError(std::current_exception());
        }
    }
    offerToWrite(jobId, kind, problem);
}

void offerToWrite(const QString& jobId, MessageKind kind, const QString& problem) {
    const Ref<Customer> customer = customerOf(jobId);
    if (!customer || (customer->phone.trimmed().isEmpty() && customer->email.trimmed().isEmpty())) return;
    const QString question =
        tr("{message}: tell {customer}?", {{"message", labelOf(kind)}, {"customer", customer->name}});
    const Leave offered = standingOffer(QString(problem + ' ' + question).trimmed(), tr("Message\4write one"),
                                        [=] { startFlow(showComposer(jobId, kind)); });
    // Nobody is asked about a quote that was answered meanwhile.
    static Notifier::Subscription watch;
    watch = store->listen([offered, jobId, status = store->job(jobId)->status] {
        const Ref<Job> now = store ? store->job(jobId) : nullptr;
        if (!now || now->status != status) offered();
    });
}
