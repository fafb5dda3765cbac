#include "data/store.h"

#include "data/auto_backup.h"
#include "data/search_index.h"
#include "data/sign_of_life.h"
#include "models/format.h"

const AppStore* store = nullptr;
AppStore& shopKeeper() { return const_cast<AppStore&>(*store); }

static constexpr size_t longestActivity = 3000;

AppStore::AppStore(const QString& folder)
    : home(folder)
    , life(std::make_shared<SignOfLife>())
    , searchIndex(std::make_unique<SearchIndex>(*this)) {
    Fmt::use({std::shared_ptr<void>(), &settings});
    saveTimer.setSingleShot(true);
    saveTimer.callOnTimeout([this] { writeNow(); });
    lockTimer.setInterval(60 * 1000);
    lockTimer.callOnTimeout([this] { lookAfter(); });
}

AppStore::~AppStore() {
    if (&Fmt::settings() == &settings) Fmt::use(std::make_shared<AppSettings>(settings));
}

Ref<Job> AppStore::job(const QString& id) const { return find<Job>(id); }
Ref<Customer> AppStore::customer(const QString& id) const { return find<Customer>(id); }
Ref<Device> AppStore::device(const QString& id) const { return find<Device>(id); }
Ref<PriceItem> AppStore::item(const std::optional<QString>& id) const {
    return id ? find<PriceItem>(*id) : Ref<PriceItem>();
}

Notifier::Subscription AppStore::listen(std::function<void()> action) const {
    return listeners.listen(std::move(action));
}

void AppStore::log(const QString& text) {
    activity.push_back(std::make_shared<ActivityEntry>(ActivityEntry{.user = actor(), .text = text}));
    if (activity.size() > longestActivity)
        activity.erase(activity.begin(), activity.end() - ptrdiff_t(longestActivity));
}

void AppStore::logMessage(Ref<Job> job, const QString& what, const QString& channel) {
    const Edit edit(*this);
    Job& own = change(job);
    systemNote(own, tr("Message to customer ({channel}): {what}", {{"channel", channel}, {"what", what}}));
    touch(own);
}

QString AppStore::actor() const { return signedIn.value_or(settings.defaultTechnician); }

QString AppStore::authorFor(const Job& job) const { return signedIn.value_or(job.technician); }

void AppStore::systemNote(Job& job, const QString& text) const {
    job.notes.append({.author = authorFor(job), .text = text, .internal = true, .system = true});
}

QString AppStore::plainCode(const QString& typed) {
    QString code = typed.toUpper();
    code.removeIf([](QChar c) { return !(c >= 'A' && c <= 'Z') && !(c >= '0' && c <= '9'); });
    return code;
}

void AppStore::refuseWhenReadOnly() const {
    if (readOnly()) throw ShopError(tr("The data is open on another computer. Nothing can be changed here."));
}
