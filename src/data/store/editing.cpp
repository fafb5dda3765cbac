#include "data/store.h"
#include "models/fields.h"

// One change of the shop's data: whole or not at all.

static constexpr int saveDelay = 400; // milliseconds after the last change of a burst

AppStore::Edit::Edit(AppStore& shop, EditOptions options)
    : shop(shop)
    , outermost(!shop.editing) {
    shop.refuseWhenReadOnly();
    if (options.byOwner && !shop.isOwner()) throw ShopError(tr("Only an owner can change staff and PINs."));
    if (options.needs && !shop.can(*options.needs))
        throw ShopError(tr("This needs the permission \"{permission}\". Ask the owner.",
                           {{"permission", labelOf(*options.needs)}}));
    if (outermost)
        shop.editing.emplace(Editing{.data = shop,
                                     .lastChange = shop.lastChange,
                                     .signedIn = shop.signedIn,
                                     .lostData = shop.lostData});
    shop.editing->quietly &= options.quietly;
}

AppStore::Edit::~Edit() noexcept(false) {
    const bool thrown = std::uncaught_exceptions() > errorsBefore;
    shop.editing->failed |= thrown;
    if (!outermost) return;
    const bool failed = shop.editing->failed;
    shop.endEdit();
    // Somebody caught the error of a part and went on.
    if (failed && !thrown) throw std::logic_error("a part of this edit has failed");
}

void AppStore::endEdit() {
    Editing done = std::move(*editing);
    editing.reset();
    if (done.failed) {
        static_cast<ShopData&>(*this) = std::move(done.data);
        lastChange = done.lastChange;
        signedIn = done.signedIn;
        lostData = done.lostData;
        return;
    }
    leavingMedia += done.media;
    if (!differsFrom(done.data)) {
        if (done.news) tell();
    } else if (done.quietly) {
        tell();
    } else {
        changed();
    }
}

bool AppStore::differsFrom(const ShopData& before) const {
    bool differs = !sameRecord(settings, before.settings);
    eachList(before, [&]<class T>(const char*, const Records<T>& list) { differs |= list != listOf<T>(); });
    return differs;
}

void AppStore::changed() {
    lastChange = Time::now();
    tell();
}

void AppStore::saveQuietly() { tell(); }

void AppStore::tell() {
    if (editing) {
        editing->news = true;
        return;
    }
    unsaved = true;
    listeners.notify();
    // The longer a burst goes on, the less its end is waited for: three busy computers hardly ever pause.
    if (!readOnly()) saveTimer.start(saveTimer.isActive() ? saveTimer.interval() * 19 / 20 : saveDelay);
}
