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
    const Edit edit(*this);
    const Ref<Appointment> booked = add(Appointment{.customerId = customerId,
                                                    .deviceId = deviceId,
                                                    .at = at,
                                                    .minutes = minutes,
                                                    .reason = reason.trimmed(),
                                                    .by = actor()});
    log(tr("Appointment booked for {name} at {time}", nameAndTime(customer(customerId), *booked)));
    return booked;
}

void AppStore::cancelAppointment(Ref<Appointment> appointment) {
    const Edit edit(*this);
    Appointment& own = change(appointment);
    own.cancelled = true;
    log(tr("Appointment for {name} at {time} cancelled", nameAndTime(customer(own.customerId), own)));
}

Ref<Job> AppStore::startJobFromAppointment(Ref<Appointment> appointment) {
    const Edit edit(*this);
    appointment = storedOrGiven(appointment);
    if (appointment->jobId) throw Refusal(tr("This appointment already has a job"));
    const Ref<Device> brought = device(appointment->deviceId.value_or(QString()));
    if (!brought) throw Refusal(tr("Add the device first"));
    Appointment& own = change(appointment);
    const Ref<Job> started = createJob(own.customerId, brought->id, own.reason);
    own.jobId = started->id;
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

Ref<SelfCheckIn> AppStore::addSelfCheckIn(SelfCheckIn checkIn) {
    if (const auto sent = find<SelfCheckIn>(checkIn.id)) return sent; // the tablet sent it once more
    const Edit edit(*this);
    log(tr("{name} checked in at the counter tablet", {{"name", checkIn.name}}));
    return add(std::move(checkIn));
}

static bool isWaiting(const SelfCheckIn& checkIn) { return !checkIn.jobId && !checkIn.dismissed; }

Records<SelfCheckIn> AppStore::waitingSelfCheckIns() const { return recordsWhere(selfCheckIns, isWaiting); }

Ref<Job> AppStore::confirmSelfCheckIn(Ref<SelfCheckIn> checkIn) {
    const Edit edit(*this);
    checkIn = storedOrGiven(checkIn);
    if (!isWaiting(*checkIn)) throw Refusal(tr("Already handled"));
    SelfCheckIn& own = change(checkIn);

    const QString phone = phoneKey(own.phone);
    const auto known = std::ranges::find_if(customers, [&](const Ref<Customer>& customer) {
        return !phone.isEmpty() && phoneKey(customer->phone) == phone;
    });
    const Ref<Customer> owner = known != customers.end()
                                    ? *known
                                    : add(Customer{.name = own.name, .email = own.email, .phone = own.phone});
    const Ref<Device> brought =
        add(Device{.customerId = owner->id, .type = own.type, .brand = own.brand, .model = own.model});
    const Ref<Job> started = createJob(owner->id, brought->id, own.problem);
    own.jobId = started->id;
    return started;
}

void AppStore::dismissSelfCheckIn(Ref<SelfCheckIn> checkIn) {
    const Edit edit(*this);
    change(checkIn).dismissed = true;
}

QString AppStore::ensureDisplayToken() {
    if (settings.displayToken.size() < 16) {
        const Edit edit(*this);
        settings.displayToken = randomSymbols(20).toLower();
    }
    return settings.displayToken;
}

// --- Notes for the day ---

Ref<TodayNote> AppStore::addTodayNote(const QString& text, Time at) {
    const Edit edit(*this);
    return add(TodayNote{.text = text.trimmed(), .at = at, .by = actor()});
}

// Turns what the person saw: two who tick the same note at once don't undo each other.
void AppStore::toggleTodayNote(Ref<TodayNote> note) {
    const Edit edit(*this);
    const bool done = !note->done;
    change(note).done = done;
}

void AppStore::removeTodayNote(Ref<TodayNote> note) {
    const Edit edit(*this);
    erase(note);
}
