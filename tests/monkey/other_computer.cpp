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
    const bool goes = !store->readOnly() && play.chance(50);
    play.say("news: " + record->id + (goes ? " is deleted" : " comes again"));
    if (goes)
        remove(record);
    else
        *std::find(list.begin(), list.end(), record) = std::make_shared<T>(*record);
    shopKeeper().changed();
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
    startFlow([]() -> Task<> { co_await shopKeeper().signIn("Anna", "1234"); }());
}

void news() {
    AppStore& shop = shopKeeper();
    AppSettings& settings = shop.settings;
    if (shop.jobs.size() < 4 && !shop.readOnly()) play.say("news: the sample again"), loadDemoData(shop);
    switch (play.below(12)) {
    case 0: return replaceOrDelete<Job>(shop.jobs, [](const Ref<Job>& r) { shopKeeper().deleteJob(r); });
    case 1:
        return replaceOrDelete<Customer>(shop.customers,
                                         [](const Ref<Customer>& r) { shopKeeper().deleteCustomer(r); });
    case 2:
        return replaceOrDelete<Device>(shop.devices,
                                       [](const Ref<Device>& r) { shopKeeper().deleteDevice(r); });
    case 3: // in any order, so that others may still name it
        play.say("news: records vanish");
        if (play.chance(50) && !shop.customers.empty()) shop.customers.erase(shop.customers.begin());
        if (play.chance(50) && !shop.devices.empty()) shop.devices.pop_back();
        if (play.chance(50) && !shop.jobs.empty()) shop.jobs.erase(shop.jobs.begin());
        return shop.changed();
    case 4:
    case 5:
        play.say("news: every record comes again");
        ShopData::eachList(shop, [](const char*, auto& list) {
            for (auto& record : list) record = std::make_shared<std::decay_t<decltype(*record)>>(*record);
        });
        return shop.changed();
    case 6:
        settings.language = play.oneOf(appLanguages()).code;
        play.say("language " + settings.language);
        return shop.changed();
    case 7:
        settings.largeText = !settings.largeText;
        play.say("text size");
        return shop.changed();
    case 8:
        play.say("settings come again");
        settings = AppSettings(settings);
        settings.technicians =
            play.chance(50) ? QStringList{"Anna", "Bo"} : QStringList{"Bo", "Carl", "Anna"};
        return shop.changed();
    case 9:
        settings.staffLock = !settings.staffLock;
        play.say(settings.staffLock ? "PIN lock on" : "PIN lock off");
        return shop.changed();
    case 10:
        if (!shop.signedIn) return signIn();
        play.say("signs out");
        return shop.signOut();
    case 11:
        play.say(shop.readOnly() ? "the other computer lets go" : "open on another computer");
        openElsewhere(!shop.readOnly());
        return startFlow(shop.checkLock());
    }
}

void prepareShop() {
    if (!shopAtRest.isEmpty()) return;
    AppStore& shop = shopKeeper();
    shop.settings.applyPreset(*presetFor("DK"));
    shop.settings.technicians = {"Anna", "Bo"};
    shop.settings.setupDone = true, shop.settings.staffLock = false;
    loadDemoData(shop);
    finished(shop.setPin("Anna", "1234"));
    finished(shop.setPin("Bo", "5678"));
    shop.settings.staff["Anna"].owner = true;
    shop.changed();
    shopAtRest = QByteArray::fromStdString(shop.toJson({.secrets = true}));
}

void restoreShop() { finished(shopKeeper().importJson(shopAtRest)); }
