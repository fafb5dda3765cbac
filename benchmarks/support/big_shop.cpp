/*
 * Makes up a shop from random numbers with a fixed seed. makeBigShop first creates customers with
 * one device each, then jobs that refer to those devices, then sales. A single Maker serves them
 * all and its generator moves on with every draw, so one more draw or another order of calls
 * changes all the records after it.
 */
#include "support/big_shop.h"

#include <random>

using namespace std::chrono_literals;

namespace {

// The literals are joined before the split, so each line but the last needs its closing space, or
// two words would merge.
const QStringList words =
    QString("screen battery charging port does not turn on after a fall water damage customer says it was "
            "working yesterday replaced cleaned tested measured voltage line short capacitor found near "
            "connector called and left message will collect on Friday parts ordered from supplier arrived "
            "data backup wanted original cover scratched left corner speaker crackles microphone silent "
            "Wi-Fi drops hinge loose keyboard sticky key missing fan noisy thermal paste renewed update "
            "installed reset refused quote accepted by phone waiting for approval blåbær übergeben café")
        .split(' ');
const QStringList firstNames =
    QString("Anna Bo Clara David Emma Freja Gustav Hanne Ida Jonas Karla Lars Mia Niels "
            "Olivia Peter Rosa Søren Thea Viggo")
        .split(' ');
const QStringList lastNames =
    QString("Andersen Berg Christensen Dahl Eriksen Fischer Gram Holm Iversen Jensen Krogh "
            "Lund Møller Nielsen Olsen Poulsen Rask Schmidt Thomsen Winther")
        .split(' ');
const QStringList people{"Maja", "Oskar", "Viktor"};
// Split at commas because several names contain spaces.
const QStringList checkNames =
    QString("Power on,Charging,Battery health,Display,Touch,Front camera,Rear camera,"
            "Microphone,Loudspeaker,Earpiece,Vibration,Wi-Fi,Bluetooth,Mobile network,"
            "Location,Buttons,Face or fingerprint unlock,Water indicator,Storage,Housing")
        .split(',');

class Maker {
public:
    Customer customer() {
        Customer c;
        c.id = id();
        c.name = pick(firstNames) + " " + pick(lastNames);
        c.email = c.name.toLower().replace(' ', '.') + QString::number(upTo(1000)) + "@example.com";
        // From 20,000,000 to 99,999,998, so the number has eight digits.
        c.phone = QString::number(20'000'000 + upTo(79'999'999));
        c.address = pick(lastNames) + "vej " + QString::number(1 + upTo(200)) + "\n" +
                    QString::number(1000 + upTo(8999)) + " " + pick(lastNames) + "by";
        c.createdAt = moment();
        return c;
    }

    Device device(const Customer& owner) {
        Device d;
        d.id = id();
        d.customerId = owner.id;
        d.type = DeviceType(upTo(4));
        d.brand = pick({"Nordic", "Volta", "Kite", "Aurora"});
        d.model = d.brand.left(1) + QString::number(10 + upTo(90));
        // Setting bit 49 keeps the number at 2^49 or more, which makes the serial ten to thirteen
        // characters long in base 36.
        d.serial = QString::number(random() | 1ull << 49, 36).toUpper();
        d.createdAt = owner.createdAt;
        return d;
    }

    Job job(int number, const Device& device) {
        Job j;
        j.id = id();
        j.number = "J-2024-" + QString::number(number).rightJustified(4, '0');
        // Both ids come from the device, so a job's customer is the owner of its device.
        j.customerId = device.customerId;
        j.deviceId = device.id;
        j.technician = pick(people);
        // 49 of 50 jobs are collected; the rest get one of the four lowest status values.
        j.status = upTo(50) ? JobStatus::collected : JobStatus(upTo(4));
        j.problem = sentence(12);
        j.findings = sentence(16);
        j.repairTitle = sentence(4);
        j.approved = true;
        j.taxRate = 25, j.pricesIncludeTax = true;
        j.accessories = sentence(3);
        j.condition = sentence(6);
        j.createdAt = moment();
        // emplace returns the new value, so updatedAt and promisedAt are both three days after
        // createdAt.
        j.updatedAt = j.promisedAt.emplace(j.createdAt + 72h);
        j.photos = {{id() + ".jpg", sentence(3), false, j.createdAt}};
        for (const QString& name : checkNames) j.checks << check(name);
        for (const char* step : {"Open", "Replace", "Clean", "Close", "Test"})
            j.steps << RepairStep{step, true};
        for (int i = 0; i < 3; ++i) j.lineItems << line();
        for (int i = 0; i < 6; ++i)
            j.notes << NoteEntry{j.createdAt + i * 5h, pick(people), sentence(10), i % 3 > 0, i % 2 > 0};
        // Comes last because settle copies updatedAt and adds up the line items.
        if (!isOpen(j.status)) settle(j, number);
        return j;
    }

    Sale sale(int number) {
        Sale s;
        s.id = id();
        s.number = "S-2024-" + QString::number(number).rightJustified(5, '0');
        s.at = moment();
        s.lines = {line(), line()};
        s.method = "Card";
        s.seller = pick(people);
        s.taxRate = 25;
        return s;
    }

private:
    quint64 random() { return chance(); }
    // From 0 to below - 1; below must be greater than zero.
    int upTo(int below) { return int(chance() % quint64(below)); }
    QString pick(const QStringList& from) { return from[upTo(int(from.size()))]; }
    QString id() {
        // The counter in front makes the id unique: it stays ten characters long in base 36, so
        // the random tail can't make two ids alike.
        return QString::number(1'700'000'000'000'000 + ++made, 36) + QString::number(upTo(2'000'000'000), 36);
    }
    Time moment() {
        // Days stop at 28 so that the date exists in every month. Years run from 2020 to 2024 and
        // hours from 8 to 17.
        return Time::local(2020 + upTo(5), 1 + upTo(12), 1 + upTo(28), 8 + upTo(10), upTo(60), upTo(60),
                           upTo(1'000'000));
    }

    QString sentence(int length) {
        QStringList chosen;
        for (int i = 0; i < length; ++i) chosen << pick(words);
        return chosen.join(' ');
    }

    CheckResult check(const QString& name) {
        QString slug = name.toLower().replace(' ', '_');
        // About one check in three gets a note of two words; the others have an empty one.
        return {"m.basics." + slug, "Basics", name, CheckStatus(upTo(4)), upTo(3) ? QString() : sentence(2),
                1 + upTo(5)};
    }

    LineItem line() {
        LineItem l;
        l.description = sentence(4);
        l.qty = 1 + upTo(2);
        l.unitPrice = upTo(200'000) / 100.0;
        l.isPart = upTo(2);
        if (l.isPart) l.itemId = id();
        l.unitCost = upTo(50'000) / 100.0;
        return l;
    }

    // Closes the books on a job: all its closing dates equal updatedAt, and a single payment
    // covers lineSum().
    void settle(Job& j, int number) {
        j.invoiceNumber = "2024-" + QString::number(number).rightJustified(4, '0');
        j.invoiceDate = j.completedAt = j.readyAt = j.updatedAt;
        j.payments = {{id(), j.updatedAt, j.lineSum(), pick({"Card", "Cash", "Transfer"})}};
    }

    // The fixed seed is what makes the shop repeatable.
    std::mt19937_64 chance{20'240'501};
    qint64 made = 0;
};

template <class T> auto shared(T record) { return std::make_shared<T>(std::move(record)); }

} // namespace

ShopDocument makeBigShop(int jobs, int customers) {
    Maker make;
    ShopDocument document{.savedAt = Time::local(2024, 12, 31, 18), .device = "Counter", .deviceId = "d1"};
    ShopData& shop = document.data;
    for (int i = 0; i < customers; ++i) {
        shop.customers.push_back(shared(make.customer()));
        shop.devices.push_back(shared(make.device(*shop.customers.back())));
    }
    // Jobs go round the devices: by default jobs 1 and 10,001 both belong to the first one. There
    // must be at least one customer if there are jobs.
    for (int i = 0; i < jobs; ++i) shop.jobs.push_back(shared(make.job(i + 1, *shop.devices[i % customers])));
    for (int i = 0; i < jobs / 2; ++i) shop.sales.push_back(shared(make.sale(i + 1)));
    return document;
}
