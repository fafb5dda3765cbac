#include "data/demo_data.h"

#include "data/repair_templates.h"
#include "data/store.h"

#include <algorithm>
#include <cmath>

namespace {

using std::chrono::hours;
constexpr hours day{24};

// --- Prices ---

struct Worth {
    const char* currency;
    double perEuro;
};
constexpr Worth worths[] = {
    {"DKK", 7.5},  {"SEK", 11.0}, {"NOK", 11.5}, {"ISK", 145.0}, {"GBP", 0.85}, {"USD", 1.15}, {"CAD", 1.6},
    {"AUD", 1.75}, {"NZD", 1.95}, {"CHF", 0.95}, {"PLN", 4.3},   {"CZK", 25.0}, {"HUF", 400},  {"RON", 5.0},
    {"JPY", 170},  {"INR", 100},  {"SGD", 1.5},  {"AED", 4.2},   {"SAR", 4.3},  {"ZAR", 20.0}, {"TRY", 45.0},
    {"UAH", 48.0}, {"ALL", 100},  {"RSD", 117},  {"MKD", 61.0},  {"BAM", 1.96}, {"MXN", 21.0}, {"BRL", 6.3},
    {"CNY", 8.2},  {"KRW", 1600}, {"HKD", 9.0},  {"ILS", 4.2},   {"MYR", 4.9},  {"THB", 38.0}, {"PHP", 65.0},
    {"PKR", 320},  {"EGP", 56.0}, {"NGN", 1750}, {"KES", 150},   {"MAD", 10.7}, {"QAR", 4.2},
};

// What something of this worth would cost in a shop with this currency: a believable round price.
double priceIn(const QString& currency, double euros) {
    const auto worth =
        std::ranges::find_if(worths, [&](const Worth& w) { return currency == QLatin1String(w.currency); });
    const double value = euros * (worth == std::end(worths) ? 1 : worth->perEuro);
    const double step = value >= 10000 ? 500 : value >= 1000 ? 50 : value >= 100 ? 5 : 1;
    return step * std::round(value / step);
}

// --- Filling in jobs ---

// Answers the first check whose label begins like this.
void mark(Job& job, const QString& label, CheckStatus status, const QString& detail = {}) {
    for (CheckResult& check : job.checks) {
        if (!check.label.startsWith(label, Qt::CaseInsensitive)) continue;
        check.status = status;
        if (!detail.isEmpty()) check.detail = detail;
        return;
    }
}

void passAll(Job& job) {
    for (CheckResult& check : job.checks) check.status = CheckStatus::pass;
}

QList<RepairStep> steps(const QString& templateName, int done = 0) {
    QList<RepairStep> made;
    for (const RepairTemplate& repair : repairTemplates())
        if (repair.name == templateName)
            for (const QString& step : repair.steps)
                made.append({.label = tr(step), .done = made.size() < done});
    return made;
}

class Sample {
public:
    explicit Sample(AppStore& shop)
        : shop(shop) {}

    void addCustomers();
    void addPriceList();
    void addJobs();
    void addSales();
    void addPurchases();
    void addOrder();
    void addNotes();
    double price(double euros) const { return priceIn(shop.settings.currency, euros); }

private:
    Ref<Device> addDevice(const Ref<Customer>& owner, Device device);
    Job& addJob(const Ref<Device>& device, const QString& problem, Time created);
    void addLines(Job& job, const QList<LineItem>& inEuros);
    void addHealthCheck();
    void addSlowLaptop();
    void addPhoneBattery();
    void addAmplifier();
    void addCrossfader();
    Ref<PriceItem> itemBySku(const QString& sku) const;
    void addExpense(const QString& description, double euros, Purchase purchase);
    Time today(int hour, int minute = 0) const {
        return Time::local(now.year(), now.month(), now.day(), hour, minute);
    }

    static inline const QString wholesaler = "Partshaven Wholesale";

    AppStore& shop;
    const Time now = Time::now();
    Ref<Customer> caller; // waits for a call back
    Ref<Device> phone, laptop, controller, amplifier;
};

// --- Customers and devices ---

Ref<Device> Sample::addDevice(const Ref<Customer>& owner, Device device) {
    device.customerId = owner->id;
    return shop.add(std::move(device));
}

void Sample::addCustomers() {
    const auto add = [&](Customer customer) { return shop.add(std::move(customer)); };
    const auto mia = add({.name = "Mia Sommer", .email = "mia.sommer@example.com", .phone = "555 0114"});
    const auto studio = add({.kind = CustomerKind::business,
                             .name = "Northlight Studio",
                             .contactPerson = "Jonas Weller",
                             .registrationNo = "10203040",
                             .email = "office@northlight.example",
                             .phone = "555 0127",
                             .address = "Harbour Street 12\n1000 Sampleton"});
    const auto club = add({.kind = CustomerKind::business,
                           .name = "Club Parallel",
                           .contactPerson = "Sara Quint",
                           .registrationNo = "50607080",
                           .email = "booth@parallel.example"});
    caller = add({.name = "Oskar Lindell", .phone = "555 0139"});

    phone = addDevice(mia, {.type = DeviceType::phone,
                            .brand = "Apple",
                            .model = "iPhone 14 Pro",
                            .serial = "DEMO-IP14P-001",
                            .os = DeviceOs::ios,
                            .osVersion = "iOS 26"});
    laptop = addDevice(studio, {.type = DeviceType::laptop,
                                .brand = "Dell",
                                .model = "Latitude 5420",
                                .serial = "DEMO-DL5420",
                                .assetTag = "NL-0042",
                                .os = DeviceOs::windows,
                                .osVersion = "Windows 11 Pro"});
    controller = addDevice(club, {.type = DeviceType::djGear,
                                  .brand = "Pioneer DJ",
                                  .model = "DDJ-400",
                                  .serial = "DEMO-DDJ400",
                                  .os = DeviceOs::other});
    amplifier = addDevice(caller, {.type = DeviceType::audio,
                                   .brand = "Pioneer",
                                   .model = "SA-9500",
                                   .serial = "DEMO-SA9500",
                                   .notes = "Vintage integrated amplifier, 1970s"});
}

// --- Price list ---

void Sample::addPriceList() {
    if (!shop.items.empty()) return;
    using enum DeviceType;
    constexpr auto service = ItemKind::service;
    struct Entry {
        const char *name, *sku;
        std::optional<DeviceType> type;
        double price, cost;
        int stock, minStock;
        const char* supplier;
    };
    const PriceItem services[] = {
        {.kind = service, .name = "Diagnostics fee", .price = 40},
        {.kind = service, .name = "Labour per hour", .price = 60},
        {.kind = service, .name = "Battery replacement (labour)", .deviceType = phone, .price = 47},
        {.kind = service, .name = "Thermal service", .deviceType = laptop, .price = 60},
        {.kind = service, .name = "Pot and switch cleaning", .deviceType = audio, .price = 35},
    };
    const Entry parts[] = {
        {"iPhone 14 Pro battery", "BAT-IP14P", phone, 70, 35, 3, 2, "Parts wholesaler"},
        {"Samsung 990 EVO 1 TB NVMe SSD", "SSD-990E-1T", laptop, 86, 65, 2, 1, "IT distributor"},
        {"Thermal paste and pads", "TP-KIT", {}, 12, 4, 10, 3, ""},
        {"Capacitor kit (PSU + signal)", "CAP-SA9500", audio, 64, 30, 1, 2, "Electronics supplier"},
        {"Protection relay", "RLY-24V", audio, 16, 7, 4, 2, ""},
        {"Crossfader", "XF-DDJ", djGear, 45, 22, 0, 1, "DJ parts shop"},
        {"USB-C cable 1 m", "CBL-USBC-1", {}, 15, 3, 25, 5, ""},
        {"Tempered glass screen protector", "GLS-UNI", {}, 20, 2, 30, 10, ""},
        {"20 W USB-C charger", "CHG-20W", {}, 25, 9, 8, 3, ""},
    };
    const auto add = [&](PriceItem item) {
        item.price = price(item.price);
        item.cost = price(item.cost);
        shop.add(std::move(item));
    };
    for (const PriceItem& item : services) add(item);
    for (const Entry& part : parts)
        add({.name = part.name,
             .sku = part.sku,
             .deviceType = part.type,
             .price = part.price,
             .cost = part.cost,
             .stock = part.stock,
             .minStock = part.minStock,
             .supplier = part.supplier});
}

// --- Jobs ---

LineItem part(const char* name, double price, double cost = 0) {
    return {.description = name, .qty = 1, .unitPrice = price, .unitCost = cost};
}
LineItem work(const char* name, double price, double qty = 1) {
    return {.description = name, .qty = qty, .unitPrice = price, .isPart = false};
}

Job& Sample::addJob(const Ref<Device>& device, const QString& problem, Time created) {
    Job& job = shop.change(shop.createJob(device->customerId, device->id, problem));
    job.createdAt = created;
    return job;
}

void Sample::addLines(Job& job, const QList<LineItem>& inEuros) {
    for (LineItem line : inEuros) {
        line.unitPrice = price(line.unitPrice);
        line.unitCost = price(line.unitCost);
        job.lineItems.append(line);
    }
}

void Sample::addJobs() {
    addHealthCheck();
    addSlowLaptop();
    addPhoneBattery();
    addAmplifier();
    addCrossfader();
}

void Sample::addHealthCheck() {
    const Time done = now - 148 * day;
    Job& job = addJob(laptop, "Annual health check", now - 150 * day);
    job.status = JobStatus::collected;
    job.approved = true;
    job.repairTitle = tr("Diagnostics only");
    job.findings = "Healthy machine. Battery beginning to wear.";
    job.completedAt = done;
    passAll(job);
    mark(job, "Battery holds", CheckStatus::warn, "Holds about 3 h");
    addLines(job, {work("Health check", 53)});
    shop.issueInvoice(shop.job(job.id));
    job.invoiceDate = done;
    job.payments.append({.at = done, .amount = job.totals(shop.settings).gross, .method = "Card"});
}

void Sample::addSlowLaptop() {
    Job& job = addJob(laptop, "Very slow, fan loud all the time", now - 4 * day);
    job.status = JobStatus::ready;
    job.approved = true;
    job.repairTitle = "Thermal service + SSD upgrade";
    job.findings = "Cooling system clogged with dust, thermal paste dried out. Original SSD showing early "
                   "wear; replaced and data migrated.";
    job.pickupAt = today(16, 30);
    passAll(job);
    mark(job, "Storage health", CheckStatus::warn, "SMART: reallocated sectors rising");
    mark(job, "Fans and temp", CheckStatus::fail, "CPU 98 °C under load, throttling");
    mark(job, "Battery holds", CheckStatus::warn, "About 2 h runtime");
    job.steps = steps("Thermal service (clean and repaste)", 6) + steps("SSD upgrade and data migration", 6);
    addLines(job, {part("Samsung 990 EVO 1 TB NVMe SSD", 86, 65), part("Thermal paste and pads", 12, 4),
                   work("Labour: thermal service", 60), work("Labour: SSD clone and migration", 54)});
    shop.issueInvoice(shop.job(job.id));
    job.invoiceDate = now - hours(5);
}

void Sample::addPhoneBattery() {
    Job& job = addJob(phone, "Battery drains fast and phone gets warm", now - day);
    job.status = JobStatus::repairing;
    job.approved = true;
    job.repairTitle = tr("Battery replacement");
    job.accessories = "Charging cable, clear case";
    job.condition = "Light scratches on the frame. Screen intact. No dents.";
    for (const char* works : {"Powers on", "Display", "Touchscreen", "Charging via", "Rear camera",
                              "Front camera", "Loudspeaker", "Microphone", "Face ID", "Wi-Fi"})
        mark(job, works, CheckStatus::pass);
    mark(job, "Battery health", CheckStatus::fail, "71% maximum capacity, service message shown");
    mark(job, "Liquid damage", CheckStatus::pass, "Indicator white");
    job.steps = steps("Battery replacement", 3);
    addLines(job, {part("iPhone 14 Pro battery", 70, 35), work("Labour: battery replacement", 47)});
    job.notes.append({.author = job.technician,
                      .text = "Customer informed that a non-genuine battery message may appear in Settings.",
                      .internal = false});
    job.updatedAt = now - hours(2);
}

void Sample::addAmplifier() {
    Job& job = addJob(amplifier, "Left channel crackles, relay clicks on and off", now - 2 * day);
    job.status = JobStatus::awaitingApproval;
    job.repairTitle = tr("Amplifier service (recap and bias)");
    job.findings = "Protection relay worn. Left channel DC offset high. Recommend full service with new "
                   "relay, recap of PSU and driver stages, pot cleaning and bias adjustment.";
    for (const char* works : {"Powers on", "Fuses and mains", "Right channel"})
        mark(job, works, CheckStatus::pass);
    mark(job, "Protection relay", CheckStatus::fail, "Relay contacts pitted, drops out when warm");
    mark(job, "Left channel", CheckStatus::warn, "Intermittent crackle");
    mark(job, "DC offset", CheckStatus::warn, "L 48 mV / R 12 mV");
    mark(job, "Volume pot", CheckStatus::warn, "Scratchy");
    job.steps = steps("Amplifier service (recap and bias)");
    addLines(job, {part("Protection relay", 16), part("Capacitor kit (PSU + signal)", 64),
                   work("Labour: amplifier service", 60, 3)});
    job.updatedAt = now - day;
}

void Sample::addCrossfader() {
    Job& job = addJob(controller, "Crossfader cuts out on the left side", now - hours(6));
    job.status = JobStatus::diagnosing;
    mark(job, "Powers on", CheckStatus::pass);
    mark(job, "USB", CheckStatus::pass);
    mark(job, "Crossfader", CheckStatus::fail, "Dead spot at 20% travel");
    job.updatedAt = now - hours(1);
}

// --- The counter and the stock ---

Ref<PriceItem> Sample::itemBySku(const QString& sku) const {
    const auto found = std::ranges::find_if(shop.items, [&](const auto& item) { return item->sku == sku; });
    return found == shop.items.end() ? Ref<PriceItem>() : *found;
}

void Sample::addSales() {
    const Ref<PriceItem> cable = itemBySku("CBL-USBC-1"), glass = itemBySku("GLS-UNI"),
                         charger = itemBySku("CHG-20W");
    if (!cable || !glass || !charger) return;
    const auto line = [](const PriceItem& item, double qty) {
        return LineItem{.description = item.name,
                        .qty = qty,
                        .unitPrice = item.price,
                        .isPart = item.kind == ItemKind::part,
                        .itemId = item.id,
                        .unitCost = item.cost};
    };
    shop.createSale({line(*glass, 1), line(*cable, 2)}, "Card");
    shop.createSale({line(*charger, 1)}, shop.settings.cashMethod, {.tendered = charger->price + price(5)});
}

void Sample::addExpense(const QString& description, double euros, Purchase purchase) {
    purchase.lines = {{.description = description, .qty = 1, .unitPrice = price(euros), .isPart = false}};
    shop.savePurchase(std::move(purchase));
}

void Sample::addPurchases() {
    const double tax = shop.settings.taxRate;
    const Ref<PriceItem> battery = itemBySku("BAT-IP14P"), cable = itemBySku("CBL-USBC-1");
    if (battery && cable) {
        const auto line = [](const PriceItem& item, double qty) {
            return LineItem{.description = item.name, .qty = qty, .unitPrice = item.cost, .itemId = item.id};
        };
        shop.savePurchase({.date = now - 2 * day,
                           .supplier = wholesaler,
                           .reference = "PH-48213",
                           .lines = {line(*battery, 2), line(*cable, 10)},
                           .taxRate = tax,
                           .amountsIncludeTax = false,
                           .method = "Bank transfer"});
    }
    addExpense("Workshop rent", 650,
               {.date = Time::local(now.year(), now.month(), 1),
                .supplier = "Harbour Street Properties",
                .reference = QString("Rent %1/%2").arg(now.month()).arg(now.year()),
                .category = ExpenseCategory::premises,
                .method = "Bank transfer"});
    addExpense("Return parcel", 9,
               {.supplier = "Swift Parcel",
                .category = ExpenseCategory::shipping,
                .taxRate = tax,
                .method = shop.settings.cashMethod});
    addExpense("Backup and email plan", 29,
               {.date = Time::local(now.year(), now.month() - 1, 12),
                .supplier = "Cloudtop Software",
                .reference = "CT-2201",
                .category = ExpenseCategory::software,
                .taxRate = tax,
                .method = "Card"});
}

void Sample::addOrder() {
    PurchaseOrder order = shop.newOrder(wholesaler);
    order.status = OrderStatus::sent;
    order.sentAt = now - day;
    order.expectedAt = today(11);
    OrderLine line{.description = "iPhone 14 Pro battery", .qty = 3, .unitCost = price(28)};
    if (const Ref<PriceItem> battery = itemBySku("BAT-IP14P")) {
        line.itemId = battery->id;
        line.description = battery->name;
        line.sku = battery->sku;
        line.unitCost = battery->cost;
    }
    order.lines = {line};
    shop.add(std::move(order));
}

void Sample::addNotes() {
    shop.addTodayNote("Call Oskar back about the speaker quote", today(10));
    shop.toggleTodayNote(shop.addTodayNote("Back up the workshop laptop", today(17)));
}

QSet<QString> idsIn(const AppStore& shop) {
    QSet<QString> ids;
    const auto add = [&](const auto&... lists) {
        (std::ranges::for_each(lists, [&](const auto& record) { ids << record->id; }), ...);
    };
    add(shop.customers, shop.devices, shop.jobs, shop.sales, shop.purchases, shop.orders, shop.todayNotes);
    return ids;
}

} // namespace

void loadDemoData(AppStore& store) {
    const AppStore::Edit edit(store);
    const auto logged = store.activity; // the log is about what people did
    const QSet<QString> before = idsIn(store);
    Sample sample(store);
    if (store.settings.monthlyGoal <= 0) store.settings.monthlyGoal = sample.price(1500);
    sample.addCustomers();
    sample.addPriceList();
    sample.addJobs();
    sample.addSales();
    sample.addPurchases();
    sample.addOrder();
    sample.addNotes();
    store.activity = logged;
    store.settings.demoIds += (idsIn(store) - before).values();
}
