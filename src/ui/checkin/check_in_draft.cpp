#include "ui/checkin/check_in_draft.h"
#include "data/edit.h"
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
    if (ownDraft()) keep({});
}
