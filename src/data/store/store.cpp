#include "data/store.h"

#include "data/auto_backup.h"
#include "data/search_index.h"
#include "models/format.h"

AppStore* store = nullptr;

static constexpr size_t longestActivity = 3000;

AppStore::AppStore(const QString& folder)
    : home(folder)
    , searchIndex(std::make_unique<SearchIndex>(*this)) {
    Fmt::use({std::shared_ptr<void>(), &settings});
    saveTimer.setSingleShot(true);
    saveTimer.setInterval(400);
    saveTimer.callOnTimeout([this] { writeNow(); });
    lockTimer.setInterval(60 * 1000);
    lockTimer.callOnTimeout([this] { checkLock(); });
}

AppStore::~AppStore() {
    if (&Fmt::settings() == &settings) Fmt::use(std::make_shared<AppSettings>(settings));
}

Ref<Job> AppStore::job(const QString& id) const { return jobIndex.find(jobs, id); }
Ref<Customer> AppStore::customer(const QString& id) const { return customerIndex.find(customers, id); }
Ref<Device> AppStore::device(const QString& id) const { return deviceIndex.find(devices, id); }
Ref<PriceItem> AppStore::item(const std::optional<QString>& id) const {
    return id ? itemIndex.find(items, *id) : Ref<PriceItem>();
}

Notifier::Subscription AppStore::listen(std::function<void()> action) {
    return listeners.listen(std::move(action));
}

void AppStore::changed() {
    lastChange = Time::now();
    tell();
}

void AppStore::saveQuietly() { tell(); }

void AppStore::tell() {
    unsaved = true;
    newsWaits = operationsRunning > 0;
    if (newsWaits) return;
    listeners.notify();
    if (!readOnly()) saveTimer.start();
}

AppStore::OneOperation::OneOperation(AppStore& store)
    : store(store) {
    ++store.operationsRunning;
}
AppStore::OneOperation::~OneOperation() {
    if (!--store.operationsRunning && store.newsWaits) store.tell();
}

void AppStore::touch(Ref<Job> job) {
    live(job)->updatedAt = Time::now();
    changed();
}

void AppStore::updateSettings() { changed(); }

void AppStore::log(const QString& text) {
    activity.push_back(std::make_shared<ActivityEntry>(ActivityEntry{.user = actor(), .text = text}));
    if (activity.size() > longestActivity)
        activity.erase(activity.begin(), activity.end() - ptrdiff_t(longestActivity));
}

void AppStore::logMessage(Ref<Job> job, const QString& what, const QString& channel) {
    job = live(job);
    systemNote(*job, tr("Message to customer ({channel}): {what}", {{"channel", channel}, {"what", what}}));
    touch(job);
}

QString AppStore::actor() const { return signedIn.value_or(settings.defaultTechnician); }

Ref<Job> AppStore::live(const Ref<Job>& job) const {
    const Ref<Job> own = jobIndex.find(jobs, job->id);
    return own ? own : job;
}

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
