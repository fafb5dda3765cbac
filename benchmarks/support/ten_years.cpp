/*
 * Turns the big shop into one whose history ends now, and adds what that shop lacks: articles,
 * purchases, orders and second devices. makeTenYears changes one document step by step, and the
 * order counts: addPurchases takes names from the articles, so these must be there first. The
 * first customer and the last job are then made extreme cases, which busiestCustomer and
 * longestJob find again by position alone.
 */
#include "support/ten_years.h"
#include "support/big_shop.h"

// All values follow from the index. Names repeat after 19,940 articles (5 × 4 × 997), so the last
// 60 are named like the first 60, but sku and barcode are unique.
Records<PriceItem> manyArticles() {
    const QStringList kinds{"Screen", "Battery", "Charging port", "Back glass", "Camera"},
        makers{"iPhone", "Galaxy", "Pixel", "Redmi"}, suppliers{"Fjordline Parts", "Nordkomp Supply"};
    Records<PriceItem> all;
    for (int i = 0; i < 20'000; ++i)
        all.push_back(std::make_shared<PriceItem>(
            PriceItem{.name = kinds[i % 5] + " " + makers[i % 4] + " " + QString::number(i % 997),
                      .sku = QString("ART-%1").arg(i, 5, 10, QChar('0')),
                      .barcode = QString::number(5'700'000'000'000 + i),
                      .location = QString("B%1").arg(i % 40),
                      .price = 100.0 + i % 900,
                      .cost = 40.0 + i % 300,
                      .stock = i % 9,
                      .minStock = 3,
                      .supplier = suppliers[i % 2]}));
    return all;
}

namespace {

constexpr int jobsToInvoice = 300;

template <class T> auto shared(T record) { return std::make_shared<T>(std::move(record)); }

// The days of the big shop end in 2024; these are spread over ten years that end now.
class Days {
public:
    // Doubles the distance to the end date, which stretches five years to ten: 100 days before it
    // becomes 200 days before now. A time after the end date comes out later than now.
    Time operator()(Time then) const { return now - 2 * (end - then); }
    void move(std::optional<Time>& then) const {
        if (then) then = (*this)(*then);
    }

private:
    // Taken once, so that all records moved by the same Days share one now.
    const Time now = Time::now(), end = Time::local(2024, 12, 28, 18);
};

void spread(ShopData& shop) {
    const Days days;
    for (Ref<Customer>& one : shop.customers) {
        // Records are shared, so each is copied, changed and put back as a new one. Sales are left
        // to addSales, which moves their dates itself.
        Customer customer = *one;
        customer.createdAt = days(customer.createdAt);
        one = shared(std::move(customer));
    }
    for (Ref<Job>& one : shop.jobs) {
        Job job = *one;
        for (std::optional<Time>* time :
             {&job.readyAt, &job.completedAt, &job.invoiceDate, &job.promisedAt, &job.quoteSentAt})
            days.move(*time);
        job.createdAt = days(job.createdAt), job.updatedAt = days(job.updatedAt);
        for (Payment& payment : job.payments) payment.at = days(payment.at);
        for (NoteEntry& note : job.notes) note.at = days(note.at);
        one = shared(std::move(job));
    }
}

void addSales(ShopData& shop) {
    const Days days;
    // Emptying the list lets the new numbers start at S-000001, while known keeps the originals to
    // copy three times.
    const Records<Sale> known = std::exchange(shop.sales, {});
    for (int round = 0; round < 3; ++round)
        for (const Ref<Sale>& one : known) {
            Sale sale = *one;
            sale.id = newId();
            sale.number = QString("S-%1").arg(shop.sales.size() + 1, 6, 10, QChar('0'));
            // The shift is doubled along with the rest, so the copies lie two and four days before
            // the first.
            sale.at = days(sale.at - std::chrono::hours(24 * round));
            shop.sales.push_back(shared(std::move(sale)));
        }
}

void addPurchases(ShopData& shop) {
    for (int i = 0; i < 5'000; ++i) {
        Purchase purchase;
        // Newest first, 17 hours apart; the last one is about 9.7 years old.
        purchase.date = purchase.createdAt = Time::now() - std::chrono::hours(17 * i);
        purchase.supplier = i % 2 ? "Fjordline Parts" : "Nordkomp Supply";
        purchase.reference = QString("R-%1").arg(i);
        purchase.category = ExpenseCategory(i % 9);
        purchase.taxRate = 25;
        for (const int article : {i, i + 7, i + 30})
            purchase.lines << LineItem{
                .description = shop.items[size_t(article)]->name, .qty = 5, .unitPrice = 40.0 + i % 300};
        shop.purchases.push_back(shared(std::move(purchase)));
    }
    for (int i = 0; i < 1'000; ++i) {
        PurchaseOrder order;
        order.number = QString("PO-%1").arg(i, 4, 10, QChar('0'));
        order.supplier = "Nordkomp Supply";
        // Orders run from oldest to newest, so the 20 still under way are the latest.
        order.status = i < 980 ? OrderStatus::received : OrderStatus::sent;
        order.createdAt = Time::now() - std::chrono::hours(80 * (1'000 - i));
        for (int line = 0; line < 8; ++line)
            order.lines << OrderLine{.description = shop.items[size_t(i + line)]->name, .qty = 10};
        shop.orders.push_back(shared(std::move(order)));
    }
}

void makeBusyCustomer(ShopData& shop) {
    const QString customer = shop.customers.front()->id;
    for (int i = 0; i < jobsToInvoice; ++i) {
        // Starts at the last job but one, because makeLongJob takes the last. With 20,000 jobs
        // these are indices 19,998 down to 19,699.
        Ref<Job>& one = shop.jobs[shop.jobs.size() - 2 - size_t(i)];
        Job job = *one;
        job.customerId = customer;
        job.status = JobStatus::ready;
        job.invoiceNumber.reset(), job.invoiceDate.reset(), job.completedAt.reset();
        job.payments.clear();
        one = shared(std::move(job));
    }
}

void makeLongJob(ShopData& shop) {
    Job job = *shop.jobs.back();
    job.status = JobStatus::repairing;
    job.invoiceNumber.reset(), job.invoiceDate.reset(), job.completedAt.reset();
    job.payments.clear();
    // Copies to append from, as the job's own lists grow. Three lines at a time reach exactly 300;
    // six notes at a time stop at 504.
    const QList<LineItem> lines = job.lineItems;
    const QList<NoteEntry> notes = job.notes;
    const QString story = job.problem + ". ";
    while (job.lineItems.size() < 300) job.lineItems << lines;
    while (job.notes.size() < 500) job.notes << notes;
    while (job.problem.size() < 4'000) job.problem += story;
    shop.jobs.back() = shared(std::move(job));
}

} // namespace

void addSecondDevices(ShopData& shop) {
    // The size is taken before the loop; read anew each time, it would grow with every device
    // added and the loop would not end.
    for (size_t i = 0, last = shop.devices.size(); i < last; ++i) {
        Device second = *shop.devices[i];
        second.id = newId();
        shop.devices.push_back(shared(std::move(second)));
    }
}

ShopDocument makeTenYears() {
    ShopDocument document = makeBigShop();
    ShopData& shop = document.data;
    addSecondDevices(shop);
    spread(shop);
    addSales(shop);
    shop.items = manyArticles();
    addPurchases(shop);
    makeBusyCustomer(shop);
    makeLongJob(shop);
    shop.settings.setupDone = true;
    document.savedAt = Time::now();
    return document;
}

// Relies on makeBusyCustomer choosing the front customer, so the customers must keep their order.
const Customer& busiestCustomer(const ShopData& shop) { return *shop.customers.front(); }
const Job& longestJob(const ShopData& shop) { return *shop.jobs.back(); }
