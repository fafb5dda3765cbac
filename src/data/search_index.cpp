#include "data/search_index.h"
#include "data/store.h"
#include "models/format.h"

#include <QHash>

namespace {

constexpr char between = '\x1F'; // nobody types it, so nothing is found across two texts

bool same(const QString& a, const QString& b) { return a.constData() == b.constData() || a == b; }

} // namespace

struct SearchIndex::Query {
    explicit Query(const QString& typed)
        : text(typed.trimmed().toLower().toStdString())
        , digits(digitsOf(typed).toStdString()) {}
    std::string text, digits;
};

template <size_t count> void SearchIndex::Texts<count>::renew(const Sources& now) {
    const auto isSame = [](const QString& before, const QString* text) { return same(before, *text); };
    if (!lower.empty() && std::ranges::equal(sources, now, isSame)) return;
    lower.clear();
    for (size_t i = 0; i < count; ++i) {
        sources[i] = *now[i];
        lower += sources[i].toLower().toStdString();
        lower += between;
        ends[i] = quint32(lower.size());
    }
}

template <size_t count> bool SearchIndex::Texts<count>::hold(std::string_view wanted, size_t first) const {
    return std::string_view(lower).substr(0, ends[first - 1]).find(wanted) != std::string_view::npos;
}

SearchIndex::SearchIndex(AppStore& shop)
    : shop(shop)
    , following(shop.listen([this] { stale = true; })) {}

void SearchIndex::prepare() {
    const bool sameRecords = customerEntries.size() == shop.customers.size() &&
                             deviceEntries.size() == shop.devices.size() &&
                             jobEntries.size() == shop.jobs.size();
    if (!stale && sameRecords) return;
    stale = false;
    const bool peopleMoved = renewPeople(), jobsMoved = renewJobs();
    if (peopleMoved || jobsMoved) link();
    order();
}

// Takes over a record's id; true when another one stood there.
static bool replace(QString& id, const QString& now) {
    if (same(id, now)) return false;
    id = now;
    return true;
}

bool SearchIndex::renewPeople() {
    bool moved = false;
    customerEntries.resize(shop.customers.size());
    for (size_t i = 0; i < shop.customers.size(); ++i) {
        const Customer& c = *shop.customers[i];
        CustomerEntry& entry = customerEntries[i];
        moved |= replace(entry.id, c.id);
        entry.texts.renew({&c.name, &c.email, &c.contactPerson, &c.registrationNo, &c.phone, &c.address});
        entry.phone = digitsOf(c.phone).toStdString();
    }
    deviceEntries.resize(shop.devices.size());
    for (size_t i = 0; i < shop.devices.size(); ++i) {
        const Device& d = *shop.devices[i];
        const QString title = d.title();
        moved |= replace(deviceEntries[i].id, d.id);
        deviceEntries[i].texts.renew({&title, &d.serial, &d.assetTag});
    }
    return moved;
}

bool SearchIndex::renewJobs() {
    static const QString none;
    bool moved = false;
    jobEntries.resize(shop.jobs.size());
    for (size_t i = 0; i < shop.jobs.size(); ++i) {
        const Job& j = *shop.jobs[i];
        JobEntry& entry = jobEntries[i];
        moved |= replace(entry.customerId, j.customerId);
        moved |= replace(entry.deviceId, j.deviceId);
        const QString& invoice = j.invoiceNumber ? *j.invoiceNumber : none;
        entry.texts.renew({&j.number, &j.formerNumber, &invoice, &j.problem, &j.technician});
    }
    return moved;
}

void SearchIndex::link() {
    QHash<QString, size_t> customers, devices;
    for (size_t i = customerEntries.size(); i > 0; --i) customers[customerEntries[i - 1].id] = i;
    for (size_t i = deviceEntries.size(); i > 0; --i) devices[deviceEntries[i - 1].id] = i;
    for (JobEntry& job : jobEntries) {
        job.customer = customers.value(job.customerId);
        job.device = devices.value(job.deviceId);
    }
}

void SearchIndex::order() {
    std::vector<std::pair<Time, size_t>> times; // side by side: sorting looks at them again and again
    times.reserve(shop.jobs.size());
    for (size_t i = 0; i < shop.jobs.size(); ++i) times.emplace_back(shop.jobs[i]->updatedAt, i);
    std::ranges::sort(times, [](const auto& a, const auto& b) {
        return a.first != b.first ? a.first > b.first : a.second < b.second;
    });
    byUpdated.clear();
    for (const auto& [time, place] : times) byUpdated.push_back(place);
}

bool SearchIndex::matches(const CustomerEntry& entry, const Query& query, CustomerTexts in) const {
    return entry.texts.hold(query.text, size_t(in)) ||
           (query.digits.size() >= 3 && entry.phone.find(query.digits) != std::string::npos);
}

Records<Job> SearchIndex::jobs(const QString& typed, JobTexts in) {
    prepare();
    const Query query(typed);
    const bool all = in == JobTexts::all;
    const auto customerTexts = all ? CustomerTexts::contactPerson : CustomerTexts::nameAndEmail;
    // Whether each customer and device matches; the first place is that of none.
    std::vector<char> customers(customerEntries.size() + 1), devices(deviceEntries.size() + 1);
    for (size_t i = 0; i < customerEntries.size(); ++i)
        customers[i + 1] = matches(customerEntries[i], query, customerTexts);
    for (size_t i = 0; i < deviceEntries.size(); ++i)
        devices[i + 1] = deviceEntries[i].texts.hold(query.text);

    Records<Job> found;
    for (const size_t place : byUpdated) {
        const JobEntry& job = jobEntries[place];
        if (customers[job.customer] || devices[job.device] || job.texts.hold(query.text, all ? 5 : 3))
            found.push_back(shop.jobs[place]);
    }
    return found;
}

Records<Customer> SearchIndex::customers(const QString& typed, CustomerTexts in) {
    prepare();
    const Query query(typed);
    Records<Customer> found;
    for (size_t i = 0; i < customerEntries.size(); ++i)
        if (matches(customerEntries[i], query, in)) found.push_back(shop.customers[i]);
    return found;
}
