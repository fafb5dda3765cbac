#include "ui/shop/appointment_tile.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/menu.h"
#include "ui/kit/messages.h"
#include "ui/shop/appointment_dialog.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/shop/remind_appointment.h"

namespace {

Task<> customerIsHere(QString appointmentId) {
    const auto appointment = store->find<Appointment>(appointmentId);
    if (!appointment) co_return;
    if (appointment->jobId) {
        if (store->job(*appointment->jobId)) openJob(*appointment->jobId);
        co_return;
    }
    // What they bring isn't known yet: that is asked at the check-in.
    if (!store->device(appointment->deviceId.value_or(QString())))
        co_return co_await startNewJob({.customerId = appointment->customerId});
    openJob(edit([&](AppStore& shop) {
        return shop.startJobFromAppointment(shop.find<Appointment>(appointmentId))->id;
    }));
}

Task<> cancel(QString appointmentId) {
    const bool sure =
        co_await confirm({.title = tr("Cancel the appointment?"), .confirmLabel = tr("Cancel appointment")});
    if (!sure) co_return;
    edit([&](AppStore& shop) {
        if (const auto now = shop.find<Appointment>(appointmentId)) shop.cancelAppointment(now);
    });
}

void showMore(const QString& id, const QString& customerId) {
    MenuItems items;
    if (store->customer(customerId))
        items.push_back({tr("Change"), [=] { return showAppointmentDialog(customerId, id); }, "edit"});
    items.push_back({tr("Cancel appointment"), [id] { return cancel(id); }, "event_busy"});
    showMenu(std::move(items));
}

Element when(const Appointment& appointment, bool withDate) {
    Elements lines;
    if (withDate)
        lines.push_back(
            text(fmtDate(appointment.at)).font(12.5, theme::semibold, -0.2).lineHeight(1.44).cut());
    lines.push_back(text(fmtTime(appointment.at)).weight(theme::semibold));
    return column(std::move(lines)).minWidth(76);
}

} // namespace

Element appointmentTile(const Appointment& appointment, AppointmentTile says) {
    const Ref<Customer> customer = store->customer(appointment.customerId);
    const Ref<Device> device = store->device(appointment.deviceId.value_or(QString()));
    QStringList title{says.customer && customer ? customer->name : QString(),
                      device ? device->title() : QString()},
        detail{appointment.reason, tr("{n} min", {{"n", appointment.minutes}}),
               appointment.remindedAt ? tr("reminded") : QString()};
    title.removeAll({}), detail.removeAll({});

    const QString& id = appointment.id;
    const bool hasJob = appointment.jobId.has_value();
    Elements words;
    if (!title.isEmpty()) words.push_back(nameLine(title.join(" · ")));
    words.push_back(aboutLine(detail.join(" · ")).lines(2));
    return row({when(appointment, says.date), column(std::move(words)).grow(),
                row({iconButton("notifications_none", tr("Send a reminder"),
                                [id] { return remindAppointment(id); }),
                     iconButton(hasJob ? "work_outline" : "login",
                                hasJob ? tr("Open the job") : tr("Customer is here: start the job"),
                                [id] { return customerIsHere(id); }),
                     iconButton("more_vert", tr("More"),
                                [id, customerId = appointment.customerId] { showMore(id, customerId); })
                         .of(title.join(", "))})
                    .gap(0)})
        .padding({0, 8, -10, 8})
        .key(id);
}
