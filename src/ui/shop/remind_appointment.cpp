#include "ui/shop/remind_appointment.h"
#include "data/edit.h"
#include "data/messages/email.h"
#include "data/messages/links.h"
#include "data/messages/templates.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/selectable.h"
#include "ui/shop/open_link.h"
#include "ui/shop/quitting.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

enum class Way { copy, email, sms };

struct Reminder {
    QString text, email, phone;
};

Task<std::optional<Way>> chooseWay(Reminder reminder) {
    const auto content = [reminder](const LeaveWith<Way>& leave) {
        Elements ways{textButton(tr("Cancel"), [leave] { leave(); }),
                      textButton(tr("Copy"), [leave] { leave(Way::copy); })};
        if (!reminder.email.isEmpty())
            ways.push_back(textButton(tr("Email"), [leave] { leave(Way::email); }));
        if (!reminder.phone.isEmpty())
            ways.push_back(filledButton(QStringLiteral("SMS"), [leave] { leave(Way::sms); }));
        return dialogPanel({.title = tr("Appointment reminder"),
                            .body = selectable(reminder.text),
                            .actions = std::move(ways),
                            .width = 420});
    };
    co_return co_await ask<Way>(content);
}

void copy(const QString& text) { QGuiApplication::clipboard()->setText(text); }

// Whether it is on its way.
Task<bool> send(Reminder reminder, Way way) {
    if (way == Way::copy) co_return copy(reminder.text), true;
    const QString subject = tr("Appointment reminder") + " · " + store->settings.businessName;
    if (way == Way::email && store->settings.emailReady()) {
        co_await sendShopEmail(store->settings, reminder.text, subject, reminder.email);
        co_return true;
    }
    const QString address = way == Way::email ? emailUri(reminder.email, subject, reminder.text)
                                              : smsUri(reminder.phone, reminder.text);
    if (tryToOpen(address)) co_return true;
    copy(reminder.text);
    snack(tr("Could not open the app. The message is copied; paste it there."));
    co_return false;
}

} // namespace

Task<> remindAppointment(QString appointmentId) {
    const auto appointment = store->find<Appointment>(appointmentId);
    if (!appointment) co_return;
    // A mail server may take a minute, and nobody is reminded twice.
    if (Unfinished::has(appointmentId)) co_return snack(tr("Sending email"));
    const Ref<Customer> customer = store->customer(appointment->customerId);
    const Reminder reminder{appointmentReminder(*appointment, *store),
                            customer ? customer->email.trimmed() : QString(),
                            customer ? customer->phone.trimmed() : QString()};
    const auto way = co_await chooseWay(reminder);
    if (!way) co_return;
    const Unfinished sending(appointmentId);
    const bool sent = co_await send(reminder, *way);
    if (!sent) co_return;
    edit([&](AppStore& shop) {
        if (const auto now = shop.find<Appointment>(appointmentId)) shop.change(now).remindedAt = Time::now();
    });
}
