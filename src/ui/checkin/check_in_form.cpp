/*
 * Holds the entries of a check-in in editable text fields beside plain choices, and turns them
 * into a CheckInDraft and back. The constructor fills in what is known from the store, and the
 * pick and drop methods keep the ids in step with the flags for a new customer or device. draft()
 * takes a snapshot and restore() lays one over the present state. isDraftable() tells whether
 * there is anything to keep, while isDirty() also counts the passcode, pattern and photos that a
 * draft leaves out.
 */
#include "ui/checkin/check_in_form.h"
#include "data/store.h"
#include "ui/checkin/check_in_draft.h"

#include <QRegularExpression>
#include <algorithm>

CheckInForm::CheckInForm(const QString& wantedCustomer, const QString& wantedDevice) {
    const Ref<Device> device = store->device(wantedDevice);
    // The customer asked for goes before the owner of the device; the owner is used only when no
    // customer id was given.
    const QString owner = !wantedCustomer.isEmpty() ? wantedCustomer
                          : device                  ? device->customerId
                                                    : QString();
    if (store->customer(owner)) customerId = owner;
    if (device) deviceId = device->id, newDevice = false;
    // The next device is mostly of the same sort as the last one.
    if (!store->devices.empty()) type = store->devices.back()->type, os = store->devices.back()->os;
    technician = store->defaultTechnicianNow();
}

// --- Customer and device ---

void CheckInForm::pickCustomer(const QString& id) {
    customerId = id;
    newCustomer = false;
    // A device chosen earlier belonged to somebody else. newDevice then follows from whether this
    // customer has any devices.
    deviceId.clear();
    newDevice = store->devicesOf(id).empty();
}

// Somebody who searches quickly types no capitals.
static QString asName(QString typed) {
    // Any capital in the text leaves all of it as typed. Otherwise only the start and what follows
    // a space are raised: "anna-maria berg" becomes "Anna-maria Berg".
    if (typed != typed.toLower()) return typed;
    for (int i = 0; i < typed.size(); ++i)
        if (i == 0 || typed[i - 1].isSpace()) typed[i] = typed[i].toUpper();
    return typed;
}

void CheckInForm::startNewCustomer() {
    // Needs five characters or more: a plus or digit first, then digits, spaces or dashes.
    // "555-12" passes, "555a12" doesn't.
    static const QRegularExpression phoneNumber(R"(^[+\d][\d\s-]{4,}$)");
    const QString typed = search.text().trimmed();
    const bool isPhone = phoneNumber.match(typed).hasMatch(), isEmail = typed.contains('@');
    // Clears the ids before the flag is set, so that an existing customer and a new one are not
    // both chosen.
    dropCustomer();
    newCustomer = true;
    name.set(isPhone || isEmail ? QString() : asName(typed));
    phone.set(isPhone ? typed : QString());
    email.set(isEmail ? typed : QString());
}

void CheckInForm::dropCustomer() {
    customerId.clear();
    deviceId.clear();
    newDevice = true;
}

void CheckInForm::pickDevice(const QString& id) {
    deviceId = id;
    newDevice = false;
}

void CheckInForm::addProblem(const QString& words) {
    const QString before = problem.text().trimmed();
    // Finds the words inside longer ones as well, in any case; then the text stays untouched.
    if (before.contains(words, Qt::CaseInsensitive)) return;
    // Words added after others continue the sentence in lower case: "Cracked screen" and "No
    // sound" give "Cracked screen, no sound".
    problem.set(before.isEmpty() ? words : before + ", " + words.toLower());
}

void CheckInForm::dropRemoved() {
    // Goes before the device, because dropping the customer clears the device id too and leaves
    // the second check nothing to do.
    if (!customerId.isEmpty() && !store->customer(customerId)) dropCustomer();
    if (!deviceId.isEmpty() && !store->device(deviceId)) deviceId.clear();
}

// --- Draft ---

bool CheckInForm::hasWords() const {
    const auto filled = [](const FieldText* text) { return !text->isBlank(); };
    return std::ranges::any_of(std::initializer_list<const FieldText*>{&name, &phone, &email, &brand, &model,
                                                                       &serial, &assetTag, &osVersion,
                                                                       &problem, &moreAccessories,
                                                                       &moreCondition},
                               filled) ||
           !accessories.isEmpty() || !condition.isEmpty();
}

bool CheckInForm::isDraftable() const { return !customerId.isEmpty() || !deviceId.isEmpty() || hasWords(); }

bool CheckInForm::isDirty(bool withChoices) const {
    // With withChoices, a chosen customer or device is enough. Without it only entries count, so a
    // page opened for a known customer can close unasked until something is filled in.
    return (withChoices && isDraftable()) || hasWords() || !passcode.isBlank() || !photos.isEmpty() ||
           !pattern.isEmpty();
}

// Lets the draft tell "none chosen" apart from an id, which restore() relies on.
static std::optional<QString> unlessEmpty(const QString& id) {
    return id.isEmpty() ? std::nullopt : std::optional(id);
}

CheckInDraft CheckInForm::draft() const {
    return {.customerId = unlessEmpty(customerId),
            .newCustomer = newCustomer,
            .kind = kind,
            .name = name.text(),
            .phone = phone.text(),
            .email = email.text(),
            .deviceId = unlessEmpty(deviceId),
            .type = type,
            .os = os,
            .brand = brand.text(),
            .model = model.text(),
            .serial = serial.text(),
            .assetTag = assetTag.text(),
            .osVersion = osVersion.text(),
            .problem = problem.text(),
            .technician = technician,
            .accessories = accessories,
            .moreAccessories = moreAccessories.text(),
            .condition = condition,
            .moreCondition = moreCondition.text()};
}

void CheckInForm::restore(const CheckInDraft& draft) {
    // Set directly rather than by pickCustomer(), which would reset newCustomer and the device. An
    // id the store no longer knows leaves the present choice standing.
    if (draft.customerId && store->customer(*draft.customerId)) customerId = *draft.customerId;
    newCustomer = draft.newCustomer;
    kind = draft.kind.value_or(kind);
    name.set(draft.name);
    phone.set(draft.phone);
    email.set(draft.email);
    // Goes through pickDevice() so that newDevice turns false along with the id.
    if (draft.deviceId && store->device(*draft.deviceId)) pickDevice(*draft.deviceId);
    // Type and system missing from the draft keep the values the constructor chose, and so does an
    // empty technician below. The texts are overwritten even by empty ones.
    type = draft.type.value_or(type);
    os = draft.os.value_or(os);
    brand.set(draft.brand);
    model.set(draft.model);
    serial.set(draft.serial);
    assetTag.set(draft.assetTag);
    osVersion.set(draft.osVersion);
    problem.set(draft.problem);
    if (!draft.technician.isEmpty()) technician = draft.technician;
    accessories = draft.accessories;
    moreAccessories.set(draft.moreAccessories);
    condition = draft.condition;
    moreCondition.set(draft.moreCondition);
}

// Kind, type, system, technician, way of unlocking, post and print keep their values for the next
// check-in.
void CheckInForm::startFresh() {
    for (FieldText* text : {&search, &name, &phone, &email, &brand, &model, &serial, &assetTag, &osVersion,
                            &problem, &moreAccessories, &moreCondition, &passcode, &tracking, &returnAddress})
        text->clear();
    dropCustomer();
    // dropCustomer() leaves this flag alone, so it has to be reset here.
    newCustomer = false;
    accessories.clear();
    condition.clear();
    photos.clear();
    pattern.clear();
}
