#include "data/customer_jobs.h"
#include "data/records.h"
#include "data/search_index.h"
#include "data/store.h"
#include "models/format.h"
#include "models/health_score.h"
#include "util/money.h"

#include <QSet>

// Finding, saving and removing customers and their devices.

// --- Lists ---

Records<Device> AppStore::devicesOf(const QString& customerId) const {
    return newestFirst(searchIndex->devicesOf(customerId), &Device::createdAt);
}

Records<Job> AppStore::jobsOfCustomer(const QString& customerId) const {
    return newestFirst(searchIndex->jobsOfCustomer(customerId), &Job::createdAt);
}

Records<Job> AppStore::jobsOfDevice(const QString& deviceId) const {
    return newestFirst(searchIndex->jobsOfDevice(deviceId), &Job::createdAt);
}

Records<Job> AppStore::jobsByUpdated() const { return searchIndex->jobs({}, SearchIndex::JobTexts::all); }

Records<Customer> AppStore::customersSorted() const { return searchIndex->customersByName({}); }

std::optional<int> AppStore::latestScore(const QString& deviceId) const {
    for (const Ref<Job>& job : jobsOfDevice(deviceId))
        if (const auto score = HealthScore::evaluate(job->checks).score) return score;
    return {};
}

// --- Saving ---

QString AppStore::phoneKey(const QString& phone) {
    const QString digits = digitsOf(phone);
    return digits.size() >= 9 ? digits.right(8) : digits; // with or without the country's code
}

Records<Customer> AppStore::similarCustomers(const Customer& customer) const {
    const auto emailKey = [](const Customer& c) { return c.email.trimmed().toLower(); };
    const auto nameKey = [](const Customer& c) { return c.name.simplified().toLower(); };
    const QString email = emailKey(customer), phone = phoneKey(customer.phone), name = nameKey(customer);
    return recordsWhere(customers, [&](const Customer& other) {
        if (other.id == customer.id) return false;
        return (!email.isEmpty() && emailKey(other) == email) ||
               (phone.size() >= 6 && phoneKey(other.phone) == phone) ||
               (!name.isEmpty() && nameKey(other) == name);
    });
}

Ref<Customer> AppStore::upsertCustomer(Customer edited) {
    const Edit edit(*this);
    if (const Ref<Customer> own = customer(edited.id)) { // what the store itself counts is newer there
        edited.credit = own->credit;
        edited.points = own->points;
        edited.anonymised = own->anonymised;
    }
    return put(std::move(edited));
}

Ref<Device> AppStore::upsertDevice(Device device) {
    const Edit edit(*this);
    return put(std::move(device));
}

void AppStore::addCustomers(const Records<Customer>& added) {
    const Edit edit(*this);
    customers.insert(customers.end(), added.begin(), added.end());
}

// --- Removing ---

Records<Job> jobsConcerning(const ShopData& shop, const QString& customerId) {
    QSet<QString> owned;
    for (const Ref<Device>& device : shop.devices)
        if (device->customerId == customerId) owned << device->id;
    return recordsWhere(shop.jobs, [&](const Job& job) {
        return job.customerId == customerId || owned.contains(job.deviceId);
    });
}

bool AppStore::deleteCustomer(Ref<Customer> customer) {
    const Edit edit(*this);
    customer = stored(customer);
    if (!customer) return false;
    const QString id = customer->id;
    const Records<Job> concerned = jobsConcerning(*this, id);
    const bool stays =
        customer->credit > moneyTolerance ||
        anyRecord(concerned, [](const Job& job) { return job.keepForBooks(); }) ||
        anyRecord(sales,
                  [&](const Sale& sale) { return sale.customerId == id && !sale.creditNotes.isEmpty(); }) ||
        anyRecord(usedDevices, [&](const UsedDevice& used) {
            const Ref<Device> bought = device(used.deviceId);
            return used.sellerId == id || (bought && bought->customerId == id);
        });
    if (stays) return false;

    log(tr("Customer {name} deleted", {{"name", customer->name}}));
    QSet<const Job*> leaving;
    for (const Ref<Job>& job : concerned) leaving << job.get();
    removeJobs([&](const Job& job) { return leaving.contains(&job); });
    std::erase_if(devices, [&](const auto& device) { return device->customerId == id; });
    erase(customer);
    return true;
}

// What stays is named here, so that a new field goes with the rest.
static Customer withoutPersonalData(const Customer& of) {
    const bool isCompany = of.kind == CustomerKind::business;
    return {.id = of.id,
            .kind = of.kind,
            .language = of.language,
            .name = tr("Deleted customer"),
            .registrationNo = isCompany ? of.registrationNo : QString(),
            .ean = isCompany ? of.ean : QString(),
            .anonymised = true,
            .credit = of.credit,
            .points = of.points,
            .createdAt = of.createdAt};
}

static void removePersonalParts(Job& job) {
    job.photos.clear();
    job.intakeSignature.reset();
    job.collectionSignature.reset();
    job.unlockCode.clear();
    job.unlockPattern.clear();
    job.returnAddress.clear();
}

void AppStore::anonymiseCustomer(Ref<Customer> customer) {
    const Edit edit(*this);
    Customer& own = change(customer);
    log(tr("Customer {name} anonymised", {{"name", own.name}}));
    own = withoutPersonalData(own);
    QSet<QString> jobIds;
    for (const Ref<Job>& job : jobsConcerning(*this, own.id)) {
        deleteMedia(job->mediaFiles());
        removePersonalParts(change(job));
        jobIds << job->id;
    }
    const auto isOfTheirs = [&](const SelfCheckIn& one) { return one.jobId && jobIds.contains(*one.jobId); };
    for (const Ref<SelfCheckIn>& one : recordsWhere(selfCheckIns, isOfTheirs)) {
        SelfCheckIn& checkIn = change(one);
        for (QString* text : {&checkIn.name, &checkIn.phone, &checkIn.email}) text->clear();
    }
}

bool AppStore::deleteDevice(Ref<Device> device) {
    const Edit edit(*this);
    device = stored(device);
    if (!device) return false;
    const QString id = device->id;
    const auto repaired = [&](const Job& job) { return job.deviceId == id; };
    if (anyRecord(jobs, [&](const Job& job) { return repaired(job) && job.keepForBooks(); }) ||
        anyRecord(usedDevices, [&](const UsedDevice& used) { return used.deviceId == id; }))
        return false;

    log(tr("Device {name} deleted", {{"name", device->title()}}));
    removeJobs(repaired);
    erase(device);
    return true;
}
