#include "monkey/other_computer.h"
#include "data/demo_data.h"
#include "data/store.h"
#include "monkey/play.h"
#include "support/wait.h"
#include "ui/kit/view.h"

#include <QFile>

static QByteArray shopAtRest;

template <class T> void replaceOrDelete(Records<T>& list, void (*remove)(const Ref<T>&)) {
    const Ref<T> record = play.oneOf(list);
    if (!record) return;
    const bool goes = play.chance(50);
    play.say("news: " + record->id + (goes ? " is deleted" : " comes again"));
    if (goes)
        remove(record);
    else
        *std::find(list.begin(), list.end(), record) = std::make_shared<T>(*record);
    store->changed();
}

void openElsewhere(bool open) {
    QFile lock(store->folder() + "/quelmo.lock");
    lock.remove();
    if (open && lock.open(QFile::WriteOnly))
        lock.write(QString(R"({"session":"x","device":"Bench","since":"%1","at":"%1"})")
                       .arg(play.now.iso())
                       .toUtf8());
}

void signIn() {
    play.say("Anna signs in");
    startFlow([]() -> Task<> { co_await store->signIn("Anna", "1234"); }());
}

void news() {
    AppSettings& settings = store->settings;
    if (store->jobs.size() < 4) play.say("news: the sample again"), loadDemoData(*store);
    switch (play.below(12)) {
    case 0: return replaceOrDelete<Job>(store->jobs, [](const Ref<Job>& r) { store->deleteJob(r); });
    case 1:
        return replaceOrDelete<Customer>(store->customers,
                                         [](const Ref<Customer>& r) { store->deleteCustomer(r); });
    case 2:
        return replaceOrDelete<Device>(store->devices, [](const Ref<Device>& r) { store->deleteDevice(r); });
    case 3: // in any order, so that others may still name it
        play.say("news: records vanish");
        if (play.chance(50) && !store->customers.empty()) store->customers.erase(store->customers.begin());
        if (play.chance(50) && !store->devices.empty()) store->devices.pop_back();
        if (play.chance(50) && !store->jobs.empty()) store->jobs.erase(store->jobs.begin());
        return store->changed();
    case 4:
    case 5:
        play.say("news: every record comes again");
        ShopData::eachList(*store, [](const char*, auto& list) {
            for (auto& record : list) record = std::make_shared<std::decay_t<decltype(*record)>>(*record);
        });
        return store->changed();
    case 6:
        settings.language = play.oneOf(appLanguages()).code;
        play.say("language " + settings.language);
        return store->updateSettings();
    case 7:
        settings.largeText = !settings.largeText;
        play.say("text size");
        return store->updateSettings();
    case 8:
        play.say("settings come again");
        settings = AppSettings(settings);
        settings.technicians =
            play.chance(50) ? QStringList{"Anna", "Bo"} : QStringList{"Bo", "Carl", "Anna"};
        return store->updateSettings();
    case 9:
        settings.staffLock = !settings.staffLock;
        play.say(settings.staffLock ? "PIN lock on" : "PIN lock off");
        return store->updateSettings();
    case 10:
        if (!store->signedIn) return signIn();
        play.say("signs out");
        return store->signOut();
    case 11:
        play.say(store->readOnly() ? "the other computer lets go" : "open on another computer");
        openElsewhere(!store->readOnly());
        return startFlow(store->checkLock());
    }
}

void prepareShop() {
    if (!shopAtRest.isEmpty()) return;
    store->settings.applyPreset(*presetFor("DK"));
    store->settings.technicians = {"Anna", "Bo"};
    store->settings.setupDone = true, store->settings.staffLock = false;
    loadDemoData(*store);
    finished(store->setPin("Anna", "1234"));
    finished(store->setPin("Bo", "5678"));
    store->settings.staff["Anna"].owner = true;
    store->updateSettings();
    shopAtRest = QByteArray::fromStdString(store->toJson({.secrets = true}));
}

void restoreShop() { finished(store->importJson(shopAtRest)); }
