#include "data/exchange/spreadsheets.h"

#include "data/exchange/csv.h"
#include "data/store.h"
#include "models/format.h"
#include "util/files.h"

#include <QHash>
#include <algorithm>
#include <functional>

namespace {

using Rows = QList<QStringList>;

// A column beside what it says about each record.
template <class T> struct Column {
    QString title;
    std::function<QString(const T&)> value;
};
template <class T> using Columns = QList<Column<T>>;

template <class T> QStringList titlesOf(const Columns<T>& columns) {
    QStringList titles;
    for (const auto& column : columns) titles << column.title;
    return titles;
}

template <class List, class T> QString sheet(const List& records, const Columns<T>& columns) {
    Rows rows{titlesOf(columns)};
    rows.reserve(qsizetype(records.size()) + 1);
    for (const T& record : records) {
        QStringList row;
        row.reserve(columns.size());
        for (const auto& column : columns) row << column.value(record);
        rows << row;
    }
    return toCsv(rows);
}

template <class T, class When> Records<T> oldestFirst(Records<T> records, When when) {
    std::ranges::stable_sort(records, {}, [when](const Ref<T>& record) { return (*record).*when; });
    return records;
}

QString money(double amount) { return csvNum(amount); }
QString rate(double percent) { return csvNum(percent, 1); }
QString count(double quantity) {
    return quantity == std::trunc(quantity) ? QString::number(quantity + 0.0, 'f', 0) : csvNum(quantity);
}
QString date(std::optional<Time> at) { return at ? at->iso().left(10) : QString(); }
QString clockTime(Time at) { return at.iso().mid(11, 5); }

QString listed(const QList<LineItem>& lines) {
    QStringList items;
    for (const LineItem& line : lines)
        items << (line.qty == 1 ? line.description : count(line.qty) + " × " + line.description);
    return items.join(", ");
}

QString taxName() { return Fmt::settings().taxLabel(); }
QString taxRateTitle() { return tr("{tax} rate %", {{"tax", taxName()}}); }

// The shop as the files need it: with names by id.
struct Book {
    explicit Book(const ShopData& shop)
        : shop(shop) {
        for (const auto& customer : shop.customers) names.insert(customer->id, customer->name);
        for (const auto& device : shop.devices) devices.insert(device->id, device->title());
        for (const auto& job : shop.jobs) ++jobs[job->customerId];
    }
    QString nameOf(const QString& customerId) const { return names.value(customerId); }
    template <class T> Column<T> currency() const {
        return {tr("Currency"), [code = shop.settings.currency](const T&) { return code; }};
    }

    const ShopData& shop;
    QHash<QString, QString> names, devices;
    QHash<QString, int> jobs; // of each customer
};

Columns<Ref<Customer>> customerColumns(const Book* book) {
    using Of = const Ref<Customer>&;
    return {{tr("Name"), [](Of c) { return c->name; }},
            {tr("Type"), [](Of c) { return labelOf(c->kind); }},
            {tr("Contact person"), [](Of c) { return c->contactPerson; }},
            {Fmt::settings().registrationTitle(), [](Of c) { return c->registrationNo; }},
            {tr("Email"), [](Of c) { return c->email; }},
            {tr("Phone"), [](Of c) { return c->phone; }},
            {tr("Address"), [](Of c) { return c->address; }},
            {tr("Notes"), [](Of c) { return c->notes; }},
            {tr("Created"), [](Of c) { return date(c->createdAt); }},
            {tr("Jobs"), [book](Of c) { return QString::number(book->jobs.value(c->id)); }}};
}

QString devicesSheet(const Book& book) {
    using Of = const Ref<Device>&;
    return sheet(book.shop.devices,
                 Columns<Ref<Device>>{
                     {tr("Customer"), [&](Of d) { return book.nameOf(d->customerId); }},
                     {tr("Type"), [](Of d) { return labelOf(d->type); }},
                     {tr("Brand"), [](Of d) { return d->brand; }},
                     {tr("Model"), [](Of d) { return d->model; }},
                     {tr("Serial / IMEI"), [](Of d) { return d->serial; }},
                     {tr("Asset tag"), [](Of d) { return d->assetTag; }},
                     {tr("OS"), [](Of d) { return d->os == DeviceOs::none ? QString() : labelOf(d->os); }},
                     {tr("OS version"), [](Of d) { return d->osVersion; }},
                     {tr("Notes"), [](Of d) { return d->notes; }},
                     {tr("Created"), [](Of d) { return date(d->createdAt); }}});
}

QString jobsSheet(const Book& book) {
    using Of = const Ref<Job>&;
    const AppSettings& settings = book.shop.settings;
    return sheet(oldestFirst(book.shop.jobs, &Job::createdAt),
                 Columns<Ref<Job>>{{tr("Job"), [](Of j) { return j->number; }},
                                   {tr("Created"), [](Of j) { return date(j->createdAt); }},
                                   {tr("Completed"), [](Of j) { return date(j->completedAt); }},
                                   {tr("Status"), [](Of j) { return labelOf(j->status); }},
                                   {tr("Customer"), [&](Of j) { return book.nameOf(j->customerId); }},
                                   {tr("Device"), [&](Of j) { return book.devices.value(j->deviceId); }},
                                   {tr("Technician"), [](Of j) { return j->technician; }},
                                   {tr("Repair"), [](Of j) { return j->repairTitle; }},
                                   {tr("Problem"), [](Of j) { return j->problem; }},
                                   {tr("Net"), [&](Of j) { return money(j->totals(settings).net); }},
                                   {taxName(), [&](Of j) { return money(j->totals(settings).tax); }},
                                   {tr("Total"), [&](Of j) { return money(j->totals(settings).gross); }},
                                   {taxRateTitle(), [&](Of j) { return rate(j->totals(settings).rate); }},
                                   {tr("Paid"), [](Of j) { return money(j->netPaid()); }},
                                   {tr("Balance"), [&](Of j) { return money(j->owed(settings)); }},
                                   {tr("Payment"), [&](Of j) { return labelOf(j->payState(settings)); }},
                                   {tr("Invoice"), [](Of j) { return j->invoiceNumber.value_or(QString()); }},
                                   {tr("Invoice date"), [](Of j) { return date(j->invoiceDate); }},
                                   {tr("Due date"), [](Of j) { return date(j->dueDate()); }},
                                   book.currency<Ref<Job>>()});
}

QString paymentsSheet(const Book& book) {
    struct Paid {
        Ref<Job> job;
        const Payment* payment;
    };
    QList<Paid> all;
    for (const Ref<Job>& job : book.shop.jobs)
        for (const Payment& payment : job->payments) all << Paid{job, &payment};
    std::ranges::stable_sort(all, {}, [](const Paid& paid) { return paid.payment->at; });

    using Of = const Paid&;
    return sheet(all,
                 Columns<Paid>{{tr("Date"), [](Of p) { return date(p.payment->at); }},
                               {tr("Job"), [](Of p) { return p.job->number; }},
                               {tr("Invoice"), [](Of p) { return p.job->invoiceNumber.value_or(QString()); }},
                               {tr("Customer"), [&](Of p) { return book.nameOf(p.job->customerId); }},
                               {tr("Amount"), [](Of p) { return money(p.payment->amount); }},
                               {tr("Method"), [](Of p) { return p.payment->method; }},
                               {tr("Note"), [](Of p) { return p.payment->note; }},
                               book.currency<Paid>()});
}

// A sale, or what took back some of it.
struct SaleEvent {
    Time at;
    QString number, type, items;
    Totals totals;
    double sign, rounding, paid;
    QString method, customerId, reason;
};

QList<SaleEvent> eventsOf(const Sale& sale) {
    const QString customer = sale.customerId.value_or(QString());
    const auto whole = [&](Time at, const QString& type, double sign, const QString& reason) {
        return SaleEvent{at,
                         sale.number,
                         type,
                         listed(sale.lines),
                         sale.totals(),
                         sign,
                         sale.rounding,
                         sale.amountPaid(),
                         sale.method,
                         customer,
                         reason};
    };
    QList<SaleEvent> events{whole(sale.at, tr("Sale"), 1, {})};
    if (sale.voidedAt) events << whole(*sale.voidedAt, tr("Refund\4money given back"), -1, sale.voidReason);
    for (const CreditNote& note : sale.creditNotes) {
        QStringList items;
        for (const CreditLine& line : note.lines) items << line.description;
        events << SaleEvent{note.date,         note.number, tr("Credit note"),   items.join(", "),
                            note.totals(),     -1,          note.refundRounding, note.refundAmount,
                            note.refundMethod, customer,    note.reason};
    }
    return events;
}

QString salesSheet(const Book& book, const Records<Sale>& sales) {
    QList<SaleEvent> events;
    for (const Ref<Sale>& sale : sales) events << eventsOf(*sale);

    using Of = const SaleEvent&;
    return sheet(events,
                 Columns<SaleEvent>{{tr("Date"), [](Of e) { return date(e.at); }},
                                    {tr("Time"), [](Of e) { return clockTime(e.at); }},
                                    {tr("Receipt"), [](Of e) { return e.number; }},
                                    {tr("Type"), [](Of e) { return e.type; }},
                                    {tr("Items"), [](Of e) { return e.items; }},
                                    {tr("Net"), [](Of e) { return money(e.sign * e.totals.net); }},
                                    {taxName(), [](Of e) { return money(e.sign * e.totals.tax); }},
                                    {tr("Total"), [](Of e) { return money(e.sign * e.totals.gross); }},
                                    {tr("Cash rounding"), [](Of e) { return money(e.sign * e.rounding); }},
                                    {tr("Paid"), [](Of e) { return money(e.sign * e.paid); }},
                                    {taxRateTitle(), [](Of e) { return rate(e.totals.rate); }},
                                    {tr("Payment"), [](Of e) { return e.method; }},
                                    {tr("Customer"), [&](Of e) { return book.nameOf(e.customerId); }},
                                    {tr("Refund reason"), [](Of e) { return e.reason; }},
                                    book.currency<SaleEvent>()});
}

QString settlementText(Settlement settlement) {
    switch (settlement) {
    case Settlement::credit: return tr("Customer credit");
    case Settlement::refund: return tr("Refunded");
    case Settlement::none: break;
    }
    return tr("Deducted from the amount owed.");
}

QString creditNotesSheet(const Book& book) {
    struct Credit {
        const CreditNote* note;
        QString document, customerId;
    };
    QList<Credit> all;
    for (const Ref<Job>& job : book.shop.jobs)
        for (const CreditNote& note : job->creditNotes) all << Credit{&note, job->number, job->customerId};
    for (const Ref<Sale>& sale : book.shop.sales)
        for (const CreditNote& note : sale->creditNotes)
            all << Credit{&note, sale->number, sale->customerId.value_or(QString())};

    using Of = const Credit&;
    return sheet(all,
                 Columns<Credit>{{tr("Date"), [](Of c) { return date(c.note->date); }},
                                 {tr("Credit note"), [](Of c) { return c.note->number; }},
                                 {tr("Credits"), [](Of c) { return c.note->originalNumber; }},
                                 {tr("Job or receipt"), [](Of c) { return c.document; }},
                                 {tr("Customer"), [&](Of c) { return book.nameOf(c.customerId); }},
                                 {tr("Reason"), [](Of c) { return c.note->reason; }},
                                 {tr("Net"), [](Of c) { return money(-c.note->totals().net); }},
                                 {taxName(), [](Of c) { return money(-c.note->totals().tax); }},
                                 {tr("Total"), [](Of c) { return money(-c.note->totals().gross); }},
                                 {taxRateTitle(), [](Of c) { return rate(c.note->taxRate); }},
                                 {tr("Money"), [](Of c) { return settlementText(c.note->settlement); }},
                                 {tr("Payment"), [](Of c) { return c.note->refundMethod; }},
                                 {tr("Refunded"), [](Of c) { return money(c.note->refundAmount); }},
                                 {tr("Customer credit"), [](Of c) { return money(c.note->movedToCredit); }},
                                 book.currency<Credit>()});
}

QString saleItemsSheet(const Book& book, const Records<Sale>& sales) {
    struct Sold {
        Ref<Sale> sale;
        const LineItem* line;
        double qty() const { return sale->voidedAt ? 0 : line->qty; }
    };
    QList<Sold> all;
    for (const Ref<Sale>& sale : sales)
        for (const LineItem& line : sale->lines) all << Sold{sale, &line};

    using Of = const Sold&;
    const auto net = [](Of s) {
        return money(Totals::of(s.sale->pricesIncludeTax, s.qty() * s.line->unitPrice, s.sale->taxRate).net);
    };
    return sheet(
        all, Columns<Sold>{{tr("Date"), [](Of s) { return date(s.sale->at); }},
                           {tr("Receipt"), [](Of s) { return s.sale->number; }},
                           {tr("Item"), [](Of s) { return s.line->description; }},
                           {tr("Qty"), [](Of s) { return csvNum(s.qty(), 0); }},
                           {tr("Net"), net},
                           {tr("Cost"), [](Of s) { return money(s.qty() * s.line->unitCost); }},
                           {tr("Note"), [](Of s) { return s.sale->voidedAt ? tr("Refunded") : QString(); }},
                           book.currency<Sold>()});
}

Columns<Ref<PriceItem>> itemColumns() {
    using Of = const Ref<PriceItem>&;
    const auto ifStocked = [](int PriceItem::*number) {
        return [number](Of i) { return i->stocked() ? QString::number((*i).*number) : QString(); };
    };
    return {{tr("Type"), [](Of i) { return labelOf(i->kind); }},
            {tr("Name"), [](Of i) { return i->name; }},
            {tr("SKU"), [](Of i) { return i->sku; }},
            {tr("Price"), [](Of i) { return money(i->price); }},
            {tr("Cost"), [](Of i) { return money(i->cost); }},
            {tr("In stock"), ifStocked(&PriceItem::stock)},
            {tr("Minimum stock"), ifStocked(&PriceItem::minStock)},
            {tr("Supplier"), [](Of i) { return i->supplier; }},
            {tr("Notes"), [](Of i) { return i->notes; }},
            {tr("Barcode"), [](Of i) { return i->barcode; }},
            {tr("Location"), [](Of i) { return i->location; }}};
}

QString purchasesSheet(const Book& book) {
    using Of = const Ref<Purchase>&;
    const QString home = book.shop.settings.currency;
    const Params local{{"currency", home}, {"tax", taxName()}};
    return sheet(
        oldestFirst(book.shop.purchases, &Purchase::date),
        Columns<Ref<Purchase>>{
            {tr("Date"), [](Of p) { return date(p->date); }},
            {tr("Supplier"), [](Of p) { return p->supplier; }},
            {tr("Receipt no."), [](Of p) { return p->reference; }},
            {tr("Category"), [](Of p) { return labelOf(p->category); }},
            {tr("Items"), [](Of p) { return listed(p->lines); }},
            {tr("Net"), [](Of p) { return money(p->totals().net); }},
            {taxName(), [](Of p) { return money(p->totals().tax); }},
            {tr("Total"), [](Of p) { return money(p->totals().gross); }},
            {taxRateTitle(), [](Of p) { return rate(p->taxRate); }},
            {tr("Receipt currency"), [home](Of p) { return p->currency.isEmpty() ? home : p->currency; }},
            {tr("Exchange rate"), [](Of p) { return csvNum(p->rate, 4); }},
            {tr("Net ({currency})", local), [](Of p) { return money(p->local().net); }},
            {tr("{tax} ({currency})", local), [](Of p) { return money(p->local().tax); }},
            {tr("Total ({currency})", local), [](Of p) { return money(p->local().gross); }},
            {tr("Paid with"), [](Of p) { return p->method; }},
            {tr("Entered by"), [](Of p) { return p->by; }},
            {tr("Notes"), [](Of p) { return p->notes; }}});
}

} // namespace

QStringList customerTitles() { return titlesOf(customerColumns(nullptr)); }
QStringList priceListTitles() { return titlesOf(itemColumns()); }

ShopData shopForSpreadsheets(const AppStore& store) {
    ShopData shop = store;
    shop.customers = store.customersSorted();
    shop.items = store.itemsSorted();
    return shop;
}

OrderedMap<QString> buildSpreadsheets(const ShopData& shop) {
    return Fmt::with(shop.settings, [&] {
        const Book book(shop);
        const Records<Sale> sales = oldestFirst(shop.sales, &Sale::at);
        return OrderedMap<QString>{{"customers.csv", sheet(shop.customers, customerColumns(&book))},
                                   {"devices.csv", devicesSheet(book)},
                                   {"jobs.csv", jobsSheet(book)},
                                   {"payments.csv", paymentsSheet(book)},
                                   {"counter-sales.csv", salesSheet(book, sales)},
                                   {"credit-notes.csv", creditNotesSheet(book)},
                                   {"counter-sale-items.csv", saleItemsSheet(book, sales)},
                                   {"price-list.csv", sheet(shop.items, itemColumns())},
                                   {"purchases.csv", purchasesSheet(book)}};
    });
}

QStringList writeSpreadsheets(const ShopData& shop, const QString& folder) {
    const QString target = folder + "/Export " + Time::now().toQt().toString("yyyy-MM-dd HHmm");
    makeFolder(target);
    QStringList paths;
    for (const auto& [name, text] : buildSpreadsheets(shop)) {
        paths << target + "/" + name;
        writeFile(paths.last(), text.toUtf8());
    }
    return paths;
}
