/*
 * Holds the entries of a check-in as plain values and keeps them in the shop's settings, so that
 * an interrupted one can go on. The pick, start and drop methods change customer and device
 * together, because a chosen device makes sense only beside its customer. keepDraft() stamps a
 * copy with time and computer before writing it as JSON; keptDraft() reads it back and checks both
 * stamps. startedFor() then joins what was read with what the store knows now.
 */
#include "ui/checkin/check_in_draft.h"
#include "data/edit.h"
#include "l10n/in_sentence.h"
#include "l10n/names.h"
#include "models/fields.h"

#include <QRegularExpression>

// Only what is visited here gets written, so adding the pattern would put an unlock secret among
// the settings. The quoted names are the keys in the JSON: a draft kept under an old key loses
// that value when the key is renamed.
template <class V> void CheckInDraft::fields(V& v) {
    v("at", at);
    v("computer", computer);
    v("customerId", customerId, writtenWhenSet);
    v("newCustomer", newCustomer);
    v("kind", kind);
    v("custName", name);
    v("custPhone", phone);
    v("custEmail", email);
    v("deviceId", deviceId, writtenWhenSet);
    v("type", type);
    v("os", os);
    v("brand", brand);
    v("model", model);
    v("serial", serial);
    v("asset", assetTag);
    v("osVersion", osVersion);
    v("problem", problem);
    v("technician", technician);
    v("accessories", accessories);
    v("accessoriesMore", moreAccessories);
    v("condition", condition);
    v("conditionMore", moreCondition);
}
QUELMO_FIELDS(CheckInDraft)

CheckInDraft CheckInDraft::startedFor(const QString& wantedCustomer, const QString& wantedDevice,
                                      const std::optional<CheckInDraft>& kept) {
    // A customer asked for by id goes before the owner of the wanted device. Ids the store doesn't
    // know are passed over, which leaves the draft without a customer or device.
    CheckInDraft draft;
    const auto device = store->device(wantedDevice);
    const QString owner = !wantedCustomer.isEmpty() ? wantedCustomer
                          : device                  ? device->customerId
                                                    : QString();
    if (store->customer(owner)) draft.customerId = owner;
    if (device) draft.pickDevice(device->id);
    // The next device is mostly of the same sort as the last one.
    if (!store->devices.empty())
        draft.type = store->devices.back()->type, draft.os = store->devices.back()->os;
    draft.technician = store->defaultTechnicianNow();
    if (!kept) return draft;

    // A kept draft replaces the fresh one altogether, except that an empty technician is filled
    // from it. Customer or device may have been removed since, so both ids are looked up again.
    CheckInDraft again = *kept;
    if (!store->customer(again.customerId)) again.customerId.clear();
    // newDevice isn't written with the draft and has to be worked out from whether the device
    // still exists.
    again.newDevice = !store->device(again.deviceId);
    if (again.newDevice) again.deviceId.clear();
    if (again.technician.isEmpty()) again.technician = draft.technician;
    return again;
}

// The device goes, since it belonged to the customer before. Someone without devices gets straight
// to entering a new one.
void CheckInDraft::pickCustomer(const QString& id) {
    customerId = id;
    newCustomer = false;
    deviceId.clear();
    newDevice = store->devicesOf(id).empty();
}

// Somebody who searches quickly types no capitals.
static QString asName(QString typed) {
    // A single capital means that the case was typed on purpose, so "McKay" stays as it is.
    if (typed != typed.toLower()) return typed;
    for (int i = 0; i < typed.size(); ++i) {
        if (i > 0 && !typed[i - 1].isSpace()) continue;
        const auto end = typed.indexOf(u' ', i);
        // A small word keeps its lower case only when another word follows; the last word has no
        // space after it and gets its capital in any case.
        if (end < 0 || !endsInSmallWord(typed.left(end))) typed[i] = typed[i].toUpper();
    }
    return typed;
}

void CheckInDraft::startNewCustomer(const QString& searched) {
    // A plus or digit, then at least four digits, spaces or dashes: "+49 30 12" counts as a phone
    // number, while "1234" is one character short and becomes the name.
    static const QRegularExpression phoneNumber(R"(^[+\d][\d\s-]{4,}$)");
    const QString typed = searched.trimmed();
    const bool isPhone = phoneNumber.match(typed).hasMatch(), isEmail = typed.contains('@');
    dropCustomer();
    newCustomer = true;
    name = isPhone || isEmail ? QString() : asName(typed);
    phone = isPhone ? typed : QString();
    email = isEmail ? typed : QString();
}

void CheckInDraft::dropCustomer() {
    customerId.clear();
    deviceId.clear();
    newDevice = true;
}

void CheckInDraft::pickDevice(const QString& id) {
    deviceId = id;
    newDevice = false;
}

void CheckInDraft::addProblem(const QString& words) {
    // Looks for the words anywhere in the text, so "Screen" isn't added to "Cracked screen".
    if (problem.contains(words, Qt::CaseInsensitive)) return;
    problem = problem.isEmpty() ? words : problem + ", " + inSentence(words);
}

// Who will work on it, and whether papers are printed, stays as chosen.
void CheckInDraft::startFresh() {
    *this = {.kind = kind,
             .type = type,
             .os = os,
             .technician = technician,
             .byPost = byPost,
             .print = print,
             .unlockKind = unlockKind};
}

bool CheckInDraft::hasWords() const {
    // Kind, type, system and technician don't count, as they have values before anybody enters
    // something.
    const QStringList words{name,     phone,     email,   brand,           model,        serial,
                            assetTag, osVersion, problem, moreAccessories, moreCondition};
    return !words.join(QString()).isEmpty() || !accessories.isEmpty() || !condition.isEmpty();
}

// The shop's computers share one place for a draft. What another one keeps there is left alone.
static std::optional<CheckInDraft> ownDraft() {
    const JsonObjectText& kept = store->settings.checkInDraft;
    if (kept.isEmpty()) return {};
    const auto draft = readRecord<CheckInDraft>(kept.json);
    const bool own = draft.computer.isEmpty() || draft.computer == store->deviceId();
    return own ? std::optional(draft) : std::nullopt;
}

std::optional<CheckInDraft> keptDraft() {
    const auto draft = ownDraft();
    // A draft without a time can't be too old and is returned. At exactly 24 hours it still
    // counts.
    if (!draft || !draft->at || Time::now() - *draft->at <= std::chrono::hours(24)) return draft;
    forgetDraft();
    return {};
}

static void keep(const std::string& json) {
    if (store->readOnly()) return;
    edit([&](AppStore& shop) { shop.settings.checkInDraft.json = json; }, {.quietly = true});
}

void keepDraft(CheckInDraft draft) {
    draft.at = Time::now();
    draft.computer = store->deviceId();
    keep(writeRecord(draft));
}

void forgetDraft() {
    // Looks first whose draft it is, so that one from another computer isn't wiped.
    if (ownDraft()) keep({});
}
