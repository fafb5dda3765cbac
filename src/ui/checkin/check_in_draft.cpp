#include "ui/checkin/check_in_draft.h"
#include "data/store.h"
#include "models/fields.h"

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
    if (!draft || !draft->at || Time::now() - *draft->at <= std::chrono::hours(24)) return draft;
    store->settings.checkInDraft = {}; // written with the next save
    return {};
}

void keepDraft(CheckInDraft draft) {
    draft.at = Time::now();
    draft.computer = store->deviceId();
    store->settings.checkInDraft.json = writeRecord(draft);
    store->saveQuietly();
}

void forgetDraft() {
    if (!ownDraft()) return;
    store->settings.checkInDraft = {};
    store->saveQuietly();
}
