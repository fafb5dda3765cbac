#include "data/search_index.h"
#include "data/store.h"
#include "models/format.h"

#include <cstring>

namespace {

constexpr char between = '\x1F'; // nobody types it, so nothing is found across two texts

bool same(const QString& a, const QString& b) { return a.constData() == b.constData() || a == b; }

// Looks at sixteen places at once for the first and the last letter of what is wanted.
bool holds(std::string_view text, std::string_view wanted) {
    using Block = char __attribute__((vector_size(16)));
    using Bits = quint64 __attribute__((vector_size(16)));
    const size_t length = wanted.size();
    if (length == 0) return true;
    if (length > text.size()) return false;
    const size_t places = text.size() - length + 1;
    size_t at = 0;
    for (; at + 16 <= places; at += 16) {
        Block first, last;
        std::memcpy(&first, text.data() + at, 16);
        std::memcpy(&last, text.data() + at + length - 1, 16);
        const auto both = Bits((first == wanted.front()) & (last == wanted.back()));
        if (!(both[0] | both[1])) continue;
        if (length <= 2) return true;
        for (size_t i = at; i < at + 16; ++i)
            if (text[i] == wanted.front() && !std::memcmp(text.data() + i, wanted.data(), length))
                return true;
    }
    return text.substr(at).find(wanted) != std::string_view::npos;
}

// Nearly all texts are plain letters, which need no detour.
void addLower(const QString& text, std::string& all) {
    const size_t start = all.size();
    for (const QChar c : text) {
        if (c >= QChar(0x80)) {
            all.resize(start);
            all += text.toLower().toStdString();
            return;
        }
        all += c >= 'A' && c <= 'Z' ? char(c.unicode() + 'a' - 'A') : char(c.unicode());
    }
}

} // namespace

struct SearchIndex::Query {
    explicit Query(const QString& typed)
        : text(typed.trimmed().toLower().toStdString())
        , digits(digitsOf(typed).toStdString()) {}
    std::string text, digits;
};

template <size_t count> void SearchIndex::Texts<count>::renew(const Sources& now, std::string& all) {
    const auto isSame = [](const QString& before, const QString* text) { return same(before, *text); };
    if (ends[count - 1] && std::ranges::equal(sources, now, isSame)) return;
    start = quint32(all.size());
    for (size_t i = 0; i < count; ++i) {
        sources[i] = *now[i];
        addLower(sources[i], all);
        all += between;
        ends[i] = quint32(all.size()) - start;
    }
}

template <size_t count>
bool SearchIndex::Texts<count>::hold(std::string_view wanted, const std::string& all, size_t end,
                                     size_t begin) const {
    const quint32 skipped = begin ? ends[begin - 1] : 0;
    return holds({all.data() + start + skipped, ends[end - 1] - skipped}, wanted);
}

SearchIndex::SearchIndex(AppStore& shop)
    : shop(shop)
    , following(shop.listen([this] { stale = unordered = true; })) {}

void SearchIndex::prepare() {
    const bool sameRecords = customerEntries.size() == shop.customers.size() &&
                             deviceEntries.size() == shop.devices.size() &&
                             jobEntries.size() == shop.jobs.size();
    if (!stale && sameRecords && !shop.isEditing()) return;
    stale = false;
    // Half of it are texts that have changed since: begin anew.
    if (texts.size() > 2 * textsAtStart + 100'000) {
        texts.clear(), customerEntries.clear(), deviceEntries.clear(), jobEntries.clear();
        placesMoved = true;
    }
    const bool fresh = texts.empty();
    const bool newPeople = renewPeople(), newJobs = renewJobs();
    if (newPeople || newJobs) link();
    if (fresh) textsAtStart = texts.size();
}

// Takes over a record's id; true when another one stood there.
static bool replace(QString& id, const QString& now) {
    if (same(id, now)) return false;
    id = now;
    return true;
}

// Takes over a record; false when it is the one that was read. An edit may still write to its own records, so
// that these are read again.
template <class T> bool SearchIndex::take(Ref<T>& known, const Ref<T>& now) const {
    if (known == now) return false;
    known = shop.isEditing() ? Ref<T>() : now;
    return true;
}

bool SearchIndex::renewPeople() {
    const size_t customersBefore = customerEntries.size(), devicesBefore = deviceEntries.size();
    placesMoved |= shop.customers.size() < customersBefore || shop.devices.size() < devicesBefore;
    bool toLink = placesMoved;
    customerEntries.resize(shop.customers.size());
    for (size_t i = 0; i < shop.customers.size(); ++i) {
        CustomerEntry& entry = customerEntries[i];
        if (!take(entry.record, shop.customers[i])) continue;
        const Customer& c = *shop.customers[i];
        if (replace(entry.id, c.id)) toLink = true, placesMoved |= i < customersBefore;
        entry.texts.renew({&c.name, &c.email, &c.contactPerson, &c.registrationNo, &c.phone, &c.address},
                          texts);
        entry.phone = digitsOf(c.phone).toStdString();
    }
    deviceEntries.resize(shop.devices.size());
    for (size_t i = 0; i < shop.devices.size(); ++i) {
        DeviceEntry& entry = deviceEntries[i];
        if (!take(entry.record, shop.devices[i])) continue;
        const Device& d = *shop.devices[i];
        const QString title = d.title();
        if (replace(entry.id, d.id)) toLink = true, placesMoved |= i < devicesBefore;
        if (replace(entry.customerId, d.customerId)) toLink = true, entry.customer = 0;
        entry.isNamed = !d.brand.isEmpty() || !d.model.isEmpty();
        entry.texts.renew({&title, &d.serial, &d.assetTag, &d.osVersion}, texts);
    }
    return toLink;
}

bool SearchIndex::renewJobs() {
    static const QString none;
    bool toLink = false;
    jobEntries.resize(shop.jobs.size());
    for (size_t i = 0; i < shop.jobs.size(); ++i) {
        JobEntry& entry = jobEntries[i];
        if (!take(entry.record, shop.jobs[i])) continue;
        const Job& j = *shop.jobs[i];
        if (replace(entry.customerId, j.customerId)) toLink = true, entry.customer = 0;
        if (replace(entry.deviceId, j.deviceId)) toLink = true, entry.device = 0;
        const QString& invoice = j.invoiceNumber ? *j.invoiceNumber : none;
        entry.texts.renew({&j.number, &j.formerNumber, &invoice, &j.problem, &j.technician}, texts);
    }
    return toLink;
}

// The place of a record's owner. Those that are known stay, unless the owners have moved.
static void findOwner(size_t& place, const QString& id, const QHash<QString, size_t>& places, bool moved) {
    if (moved || !place) place = places.value(id);
}

void SearchIndex::link() {
    const bool moved = std::exchange(placesMoved, false);
    if (moved) customerPlaces.clear(), devicePlaces.clear();
    const auto addNew = [](QHash<QString, size_t>& places, const auto& entries) {
        for (size_t i = size_t(places.size()); i < entries.size(); ++i)
            if (size_t& place = places[entries[i].id]; !place) place = i + 1; // of two alike, the first
    };
    addNew(customerPlaces, customerEntries);
    addNew(devicePlaces, deviceEntries);
    for (DeviceEntry& device : deviceEntries)
        findOwner(device.customer, device.customerId, customerPlaces, moved);
    for (JobEntry& job : jobEntries) {
        findOwner(job.customer, job.customerId, customerPlaces, moved);
        findOwner(job.device, job.deviceId, devicePlaces, moved);
    }
}

void SearchIndex::order() {
    if (!unordered && byUpdated.size() == shop.jobs.size() && !shop.isEditing()) return;
    unordered = false;
    std::erase_if(byUpdated, [&](const auto& job) { return job.second >= shop.jobs.size(); });
    for (size_t place = byUpdated.size(); place < shop.jobs.size(); ++place) byUpdated.push_back({{}, place});
    for (auto& [time, place] : byUpdated) time = shop.jobs[place]->updatedAt;
    // Nearly all follow each other as they did before: only the others are sorted.
    const auto isFirst = [](const auto& a, const auto& b) {
        return a.first != b.first ? a.first > b.first : a.second < b.second;
    };
    std::vector<std::pair<Time, size_t>> settled, moved;
    settled.reserve(byUpdated.size());
    for (const auto& job : byUpdated)
        (settled.empty() || isFirst(settled.back(), job) ? settled : moved).push_back(job);
    std::ranges::sort(moved, isFirst);
    std::ranges::merge(settled, moved, byUpdated.begin(), isFirst);
}

bool SearchIndex::matches(const CustomerEntry& entry, const Query& query, CustomerTexts in) const {
    return entry.texts.hold(query.text, texts, size_t(in)) ||
           (query.digits.size() >= 3 && entry.phone.find(query.digits) != std::string::npos);
}

Records<Job> SearchIndex::jobs(const QString& typed, JobTexts in) {
    order();
    const Query query(typed);
    if (query.text.empty()) { // needs no texts
        Records<Job> every;
        every.reserve(byUpdated.size());
        for (const auto& [time, place] : byUpdated) every.push_back(shop.jobs[place]);
        return every;
    }
    prepare();
    const bool all = in == JobTexts::all;
    const auto customerTexts = all ? CustomerTexts::contactPerson : CustomerTexts::nameAndEmail;
    // Whether each customer and device matches; the first place is that of none.
    std::vector<char> customers(customerEntries.size() + 1), devices(deviceEntries.size() + 1);
    for (size_t i = 0; i < customerEntries.size(); ++i)
        customers[i + 1] = matches(customerEntries[i], query, customerTexts);
    for (size_t i = 0; i < deviceEntries.size(); ++i)
        devices[i + 1] = deviceEntries[i].texts.hold(query.text, texts, 3);

    std::vector<char> wanted(jobEntries.size()); // in the order of memory, which is several times as fast
    for (size_t i = 0; i < jobEntries.size(); ++i) {
        const JobEntry& job = jobEntries[i];
        wanted[i] =
            customers[job.customer] || devices[job.device] || job.texts.hold(query.text, texts, all ? 5 : 3);
    }
    Records<Job> found;
    for (const auto& [time, place] : byUpdated)
        if (wanted[place]) found.push_back(shop.jobs[place]);
    return found;
}

Records<Customer> SearchIndex::customers(const QString& typed, CustomerTexts in) {
    const Query query(typed);
    if (query.text.empty()) return shop.customers;
    prepare();
    Records<Customer> found;
    for (size_t i = 0; i < customerEntries.size(); ++i)
        if (matches(customerEntries[i], query, in)) found.push_back(shop.customers[i]);
    return found;
}

template <class T, class Key>
template <class KeyOf>
void SearchIndex::Order<T, Key>::follow(const Records<T>& list, bool isEditing, KeyOf keyOf) {
    if (known == list && places.size() == list.size()) return;
    known = isEditing ? Records<T>() : list; // an edit may still write to its own records
    places.clear();
    for (const Ref<T>& record : list) places.emplace_back(keyOf(*record), places.size());
    std::ranges::sort(places);
}

Records<Customer> SearchIndex::customersByName(const QString& typed) {
    byName.follow(shop.customers, shop.isEditing(),
                  [](const Customer& customer) { return customer.name.toLower(); });
    const Query query(typed);
    if (!query.text.empty()) prepare();
    Records<Customer> found;
    for (const auto& [name, place] : byName.places)
        if (query.text.empty() || matches(customerEntries[place], query, CustomerTexts::all))
            found.push_back(shop.customers[place]);
    return found;
}

Records<Device> SearchIndex::devices(const QString& typed) {
    const Time now = Time::now();
    byAge.follow(shop.devices, shop.isEditing(),
                 [&](const Device& device) { return now - device.createdAt; });
    const Query query(typed);
    std::vector<char> wanted(shop.devices.size(), query.text.empty());
    if (!query.text.empty()) {
        prepare();
        std::vector<char> owners(customerEntries.size() + 1); // the first place is that of none
        for (size_t i = 0; i < customerEntries.size(); ++i)
            owners[i + 1] = customerEntries[i].texts.hold(query.text, texts, 1);
        for (size_t i = 0; i < deviceEntries.size(); ++i) {
            const DeviceEntry& device = deviceEntries[i];
            wanted[i] =
                owners[device.customer] || device.texts.hold(query.text, texts, 4, device.isNamed ? 0 : 1);
        }
    }
    Records<Device> found;
    for (const auto& [age, place] : byAge.places)
        if (wanted[place]) found.push_back(shop.devices[place]);
    return found;
}

Records<Device> SearchIndex::devicesOf(const QString& customerId) {
    return devicesByCustomer.recordsOf(customerId, shop.devices, shop.isEditing());
}

Records<Job> SearchIndex::jobsOfCustomer(const QString& customerId) {
    return jobsByCustomer.recordsOf(customerId, shop.jobs, shop.isEditing());
}

Records<Job> SearchIndex::jobsOfDevice(const QString& deviceId) {
    return jobsByDevice.recordsOf(deviceId, shop.jobs, shop.isEditing());
}
