#include "data/records.h"
#include "data/secrets.h"
#include "data/store.h"
#include "models/format.h"

// What lies ahead: appointments, customers who checked in by themselves, and notes for the day.

// --- Appointments ---

static Params nameAndTime(const Ref<Customer>& customer, const Appointment& appointment) {
    return {{"name", customer ? customer->name : QString()}, {"time", fmtDateTime(appointment.at)}};
}

Ref<Appointment> AppStore::addAppointment(Time at, const QString& customerId, std::optional<QString> deviceId,
                                          int minutes, const QString& reason) {
    const auto booked = std::make_shared<Appointment>(Appointment{.customerId = customerId,
                                                                  .deviceId = deviceId,
                                                                  .at = at,
                                                                  .minutes = minutes,
                                                                  .reason = reason.trimmed(),
                                                                  .by = actor()});
    appointments.push_back(booked);
    log(tr("Appointment booked for {name} at {time}", nameAndTime(customer(customerId), *booked)));
    changed();
    return booked;
}

void AppStore::cancelAppointment(Ref<Appointment> appointment) {
    appointment = storedOrGiven(appointments, appointment);
    appointment->cancelled = true;
    log(tr("Appointment for {name} at {time} cancelled",
           nameAndTime(customer(appointment->customerId), *appointment)));
    changed();
}

Ref<Job> AppStore::startJobFromAppointment(Ref<Appointment> appointment) {
    appointment = storedOrGiven(appointments, appointment);
    if (appointment->jobId) throw Refusal(tr("This appointment already has a job"));
    const Ref<Device> brought = device(appointment->deviceId.value_or(QString()));
    if (!brought) throw Refusal(tr("Add the device first"));
    const OneOperation whole(*this);
    const Ref<Job> started = createJob(appointment->customerId, brought->id, appointment->reason);
    appointment->jobId = started->id;
    changed();
    return started;
}

Records<Appointment> AppStore::upcomingAppointments(Time now) const {
    Records<Appointment> upcoming = recordsWhere(appointments, [&](const Appointment& appointment) {
        return !appointment.cancelled && appointment.at + std::chrono::minutes(appointment.minutes) > now;
    });
    std::ranges::stable_sort(upcoming, {},
                             [](const Ref<Appointment>& appointment) { return appointment->at; });
    return upcoming;
}

// --- Self check-in on the counter tablet ---

void AppStore::addSelfCheckIn(Ref<SelfCheckIn> checkIn) {
    if (stored(selfCheckIns, checkIn)) return; // the tablet sent it once more
    selfCheckIns.push_back(checkIn);
    log(tr("{name} checked in at the counter tablet", {{"name", checkIn->name}}));
    changed();
}

static bool isWaiting(const SelfCheckIn& checkIn) { return !checkIn.jobId && !checkIn.dismissed; }

Records<SelfCheckIn> AppStore::waitingSelfCheckIns() const { return recordsWhere(selfCheckIns, isWaiting); }

Ref<Job> AppStore::confirmSelfCheckIn(Ref<SelfCheckIn> checkIn) {
    checkIn = storedOrGiven(selfCheckIns, checkIn);
    if (!isWaiting(*checkIn)) throw Refusal(tr("Already handled"));

    const QString phone = phoneKey(checkIn->phone);
    const auto known = std::ranges::find_if(customers, [&](const Ref<Customer>& customer) {
        return !phone.isEmpty() && phoneKey(customer->phone) == phone;
    });
    const Ref<Customer> owner =
        known != customers.end()
            ? *known
            : std::make_shared<Customer>(
                  Customer{.name = checkIn->name, .email = checkIn->email, .phone = checkIn->phone});
    put(customers, owner);
    const OneOperation whole(*this);
    const auto brought = std::make_shared<Device>(Device{
        .customerId = owner->id, .type = checkIn->type, .brand = checkIn->brand, .model = checkIn->model});
    devices.push_back(brought);
    const Ref<Job> started = createJob(owner->id, brought->id, checkIn->problem);
    checkIn->jobId = started->id;
    changed();
    return started;
}

void AppStore::dismissSelfCheckIn(Ref<SelfCheckIn> checkIn) {
    storedOrGiven(selfCheckIns, checkIn)->dismissed = true;
    changed();
}

QString AppStore::ensureDisplayToken() {
    if (settings.displayToken.size() < 16) {
        settings.displayToken = randomSymbols(20).toLower();
        updateSettings();
    }
    return settings.displayToken;
}

// --- Notes for the day ---

Ref<TodayNote> AppStore::addTodayNote(const QString& text, Time at) {
    const auto note = std::make_shared<TodayNote>(TodayNote{.text = text.trimmed(), .at = at, .by = actor()});
    todayNotes.push_back(note);
    changed();
    return note;
}

// Turns what the person saw: two who tick the same note at once don't undo each other.
void AppStore::toggleTodayNote(Ref<TodayNote> note) {
    note->done = !note->done;
    if (const Ref<TodayNote> own = stored(todayNotes, note)) own->done = note->done;
    changed();
}

void AppStore::removeTodayNote(Ref<TodayNote> note) {
    if (erase(todayNotes, note)) changed();
}
