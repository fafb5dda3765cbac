#include "data/today_prefs.h"
#include "data/release_notes.h"
#include "data/store.h"
#include "models/fields.h"

#include <QFile>

namespace {

// This computer's choices, in a file beside the shop's data.
struct TodayPrefs {
    std::optional<TodayView> view;
    QString seenVersion;

    template <class V> void fields(V& v) {
        v("view", view, writtenWhenSet);
        v("seenVersion", seenVersion);
    }
};

QString fileFor(const AppStore& shop) {
    const QString id = shop.deviceId();
    return shop.folder() + (id.isEmpty() ? "/today.json" : "/today-" + id + ".json");
}

// Read once for each shop that is opened. What can't be read counts as not chosen.
TodayPrefs& prefsOf(const AppStore& shop) {
    static QString file;
    static TodayPrefs prefs;
    if (file == fileFor(shop)) return prefs;
    file = fileFor(shop);
    prefs = {};
    QFile saved(file);
    if (!saved.open(QFile::ReadOnly)) return prefs;
    try {
        prefs = readRecord<TodayPrefs>(saved.readAll().toStdString());
    } catch (const std::exception&) {
    }
    return prefs;
}

// A choice that can't be written holds until the program ends.
void save(AppStore& shop) {
    QFile file(fileFor(shop));
    if (file.open(QFile::WriteOnly)) file.write(QByteArray::fromStdString(writeRecord(prefsOf(shop))));
    shop.saveQuietly();
}

const StaffProfile* person(const AppStore& shop) {
    return shop.lockEnabled() ? shop.profileOf(shop.signedIn) : nullptr;
}

template <class Change> void changePerson(AppStore& shop, Change change) {
    const AppStore::Edit edit(shop);
    change(shop.settings.staff[*shop.signedIn]);
}

} // namespace

TodayView resolveTodayView(const AppStore& shop) {
    TodayView view = prefsOf(shop).view.value_or(TodayView::owner);
    if (shop.lockEnabled()) {
        const StaffProfile* profile = person(shop);
        view = profile ? profile->todayView.value_or(profile->owner ? TodayView::owner : TodayView::bench)
                       : TodayView::bench;
    }
    return view == TodayView::owner && !shop.can(Permission::reports) ? TodayView::bench : view;
}

void setTodayView(AppStore& shop, TodayView view) {
    if (person(shop)) return changePerson(shop, [=](StaffProfile& profile) { profile.todayView = view; });
    prefsOf(shop).view = view;
    save(shop);
}

bool whatsNewDue(const AppStore& shop) {
    const StaffProfile* profile = person(shop);
    if (shop.lockEnabled() && !profile) return false;
    return (profile ? profile->seenVersion : prefsOf(shop).seenVersion) != releaseNotes().first().version;
}

void markWhatsNewSeen(AppStore& shop) {
    const QString version = releaseNotes().first().version;
    if (person(shop))
        return changePerson(shop, [=](StaffProfile& profile) { profile.seenVersion = version; });
    if (shop.lockEnabled()) return;
    prefsOf(shop).seenVersion = version;
    save(shop);
}
