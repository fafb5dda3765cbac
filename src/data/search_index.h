#pragma once

#include "data/owner_index.h"
#include "data/shop_data.h"
#include "util/notifier.h"

#include <QHash>
#include <array>
#include <string>

class AppStore;

// Finds jobs and customers by what somebody types, while they type, also in a shop of many years. It keeps
// the lower-case texts of all records; after a change of the store it renews those of the records that were
// replaced.
class SearchIndex {
public:
    explicit SearchIndex(AppStore& shop);

    // What is looked at; each also looks at what those before it do. Phone numbers always count, from three
    // digits on.
    enum class JobTexts { numbersAndNames, all };
    enum class CustomerTexts { nameAndEmail = 2, contactPerson, registrationNo, all = 6 };

    // Those last changed first. An empty text finds all.
    Records<Job> jobs(const QString& typed, JobTexts in);
    // In the store's order.
    Records<Customer> customers(const QString& typed, CustomerTexts in);
    // By name; all their texts are looked at.
    Records<Customer> customersByName(const QString& typed);
    // By their own texts and their owner's name; the newest first.
    Records<Device> devices(const QString& typed);

    // What belongs to a customer or a device, in the store's order.
    Records<Device> devicesOf(const QString& customerId);
    Records<Job> jobsOfCustomer(const QString& customerId);
    Records<Job> jobsOfDevice(const QString& deviceId);

    // Does now what the first search after a change would do.
    void prepare();

private:
    // Several texts of one record in a row, in lower case. A search looks at the first so many.
    template <size_t count> class Texts {
    public:
        using Sources = std::array<const QString*, count>;
        void renew(const Sources& now, std::string& all);
        // Looks at those from one place up to another.
        bool hold(std::string_view wanted, const std::string& all, size_t end = count,
                  size_t begin = 0) const;

    private:
        std::array<QString, count>
            sources; // share the record's own texts: comparing them costs next to nothing
        quint32 start = 0;
        std::array<quint32, count> ends{};
    };
    struct CustomerEntry {
        Ref<Customer> record; // as it was read
        QString id;
        Texts<6> texts;
        std::string phone; // its digits
    };
    struct DeviceEntry {
        Ref<Device> record;
        QString id, customerId;
        size_t customer = 0;  // its place, as in a job
        bool isNamed = false; // by brand or model; its title is its type otherwise
        Texts<4> texts;
    };
    struct JobEntry {
        Ref<Job> record;
        QString customerId, deviceId;
        size_t customer = 0, device = 0; // their places, counted from 1; 0 when there is none
        Texts<5> texts;
    };
    // The places of a list's records in the order of their keys, worked out again when a record is another
    // object.
    template <class T, class Key> struct Order {
        Records<T> known;
        std::vector<std::pair<Key, size_t>> places;
        template <class KeyOf> void follow(const Records<T>& list, bool isEditing, KeyOf keyOf);
    };
    struct Query;
    bool matches(const CustomerEntry& entry, const Query& query, CustomerTexts in) const;
    template <class T> bool take(Ref<T>& known, const Ref<T>& now) const;
    bool renewPeople();
    bool renewJobs();
    void link();
    void order();

    AppStore& shop;
    // All lower-case texts in a row; a changed one is added at the end.
    std::string texts;
    size_t textsAtStart = 0;
    std::vector<CustomerEntry> customerEntries; // all in the order of the store's lists
    std::vector<DeviceEntry> deviceEntries;
    std::vector<JobEntry> jobEntries;
    QHash<QString, size_t> customerPlaces, devicePlaces; // by id, counted from 1
    bool placesMoved = false;                            // others than those of new records
    std::vector<std::pair<Time, size_t>> byUpdated;      // the jobs' times and places
    Order<Customer, QString> byName;                     // in lower case
    Order<Device, Time::Span> byAge;
    OwnerIndex<Device> devicesByCustomer{&Device::customerId};
    OwnerIndex<Job> jobsByCustomer{&Job::customerId}, jobsByDevice{&Job::deviceId};
    bool stale = true, unordered = true;
    Notifier::Subscription following;
};
