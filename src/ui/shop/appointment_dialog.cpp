#include "ui/shop/appointment_dialog.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/pick_time.h"
#include "ui/shop/allowed.h"
#include "ui/shop/record_dialog.h"

#include <set>

namespace {

class AppointmentDialog : public RecordDialog<Appointment> {
public:
    AppointmentDialog(LeaveWith<QString> leave, const Appointment& opened)
        : RecordDialog(std::move(leave), opened) {}

private:
    Element build() override {
        const Ref<Customer> customer = store->customer(form->customerId);
        const Element when = pairOf(outlinedButton(
                                        fmtDate(form->at), [this] { return chooseDay(); }, "event"),
                                    outlinedButton(
                                        fmtTime(form->at), [this] { return chooseTime(); }, "schedule"),
                                    {.from = 240});
        return dialogPanel(
            {.title = stored() ? tr("Change the appointment") : tr("Book an appointment"),
             .body = column({text(customer ? customer->name : tr("Unknown customer")).weight(theme::semibold),
                             when, form.picker(tr("Length"), &Appointment::minutes, lengths()),
                             form.picker(tr("Device"), &Appointment::deviceId, devices()),
                             form.input(tr("Reason"), &Appointment::reason)})
                         .gap(16),
             .actions = buttons(),
             .width = 420});
    }

    Choices<int> lengths() const {
        std::set<int> all{15, 30, 45, 60, 90, 120};
        all.insert(form->minutes);
        Choices<int> choices;
        for (const int minutes : all) choices.push_back({minutes, tr("{n} min", {{"n", minutes}})});
        return choices;
    }
    Choices<std::optional<QString>> devices() const {
        Choices<std::optional<QString>> choices{{std::nullopt, tr("Not known yet")}};
        for (const Ref<Device>& device : store->devicesOf(form->customerId))
            choices.push_back({device->id, device->title()});
        return choices;
    }

    Task<> chooseDay() {
        const QDate today = Time::now().date();
        const auto day = co_await shown(pickDate({.title = tr("Date"),
                                                  .start = form->at.date(),
                                                  .first = today,
                                                  .last = QDate(today.year() + 2, 1, 1)}));
        if (day) move(*day, QTime(form->at.hour(), form->at.minute()));
    }
    Task<> chooseTime() {
        const auto time = co_await shown(
            pickTime({.title = tr("Time"), .start = QTime(form->at.hour(), form->at.minute())}));
        if (time) move(form->at.date(), *time);
    }
    void move(QDate day, QTime time) {
        form.set(&Appointment::at,
                 Time::local(day.year(), day.month(), day.day(), time.hour(), time.minute()));
    }

    std::shared_ptr<const Appointment> stored() const override { return store->find<Appointment>(id); }

    Task<> save() override {
        if (!form.check()) co_return;
        const Appointment now = edited();
        const QString saved = edit([&](AppStore& shop) {
            if (const auto booked = shop.find<Appointment>(id)) {
                shop.change(booked) = now;
                return id;
            }
            return shop.addAppointment(now.at, now.customerId, now.deviceId, now.minutes, now.reason)->id;
        });
        leave(saved);
    }
};

} // namespace

Task<> showAppointmentDialog(QString customerId, QString appointmentId) {
    if (!mayChangeData()) co_return;
    const Time tomorrow = Time::now().plusDays(1);
    const auto booked = store->find<Appointment>(appointmentId);
    const Appointment opened =
        booked ? *booked
               : Appointment{.customerId = customerId,
                             .at = Time::local(tomorrow.year(), tomorrow.month(), tomorrow.day(), 10)};
    co_await ask<QString>(
        [opened](const LeaveWith<QString>& leave) { return view<AppointmentDialog>(leave, opened); });
}
