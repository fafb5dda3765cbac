#include "ui/customers/customer_page.h"
#include "data/customer_jobs.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/customers/combined_invoice_dialog.h"
#include "ui/customers/combined_invoices.h"
#include "ui/customers/record_page.h"
#include "ui/kit/controls.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shared/looks.h"
#include "ui/shop/allowed.h"
#include "ui/shop/appointment_tile.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"
#include "util/money.h"

#include <cmath>

namespace {

Task<> editDetails(QString customerId) { co_await editCustomer(customerId); }
Task<> registerDevice(QString customerId) { co_await editDevice({.customerId = customerId}); }

class CustomerPage : public View {
public:
    CustomerPage(const QString& id, Action leave)
        : id(id)
        , leave(std::move(leave)) {
        follow(*store);
    }

private:
    Element build() override;
    Element contact(const Customer& customer, const Records<Job>& jobs);
    Element pills(const Customer& customer);
    Element devices();
    Element appointments();
    Element history(const Records<Job>& jobs);
    void turnPointsIntoCredit();
    Task<> remove();
    Task<> anonymise(QString name);

    const QString id;
    const Action leave;
    EachMinute minute{[this] { refresh(); }};
};

Element CustomerPage::build() {
    const Ref<Customer> customer = store->customer(id);
    if (!customer) return deletedRecord(tr("This customer was deleted."), leave);
    const Records<Job> jobs = store->jobsOfCustomer(id);
    return recordPage({.title = customer->name,
                       .leave = leave,
                       .edit = action([id = id] { return editDetails(id); }),
                       .remove = [this] { start(remove()); },
                       .about = {contact(*customer, jobs)},
                       .history = {devices(), appointments(), history(jobs), combinedInvoices(id)},
                       .checkIn = action([id = id] { return startNewJob({.customerId = id}); }),
                       .isWide = isWide(),
                       .padding = pagePadding()});
}

// --- Who it is ---

Element CustomerPage::contact(const Customer& customer, const Records<Job>& jobs) {
    const AppSettings& settings = store->settings;
    double sum = 0;
    for (const Ref<Job>& job : jobs)
        if (job->status != JobStatus::cancelled) sum += job->totals(settings).gross;
    const QString worth =
        tr("{amount} incl. {tax}", {{"amount", fmtMoney(sum)}, {"tax", settings.taxLabel()}});
    const bool business = customer.kind == CustomerKind::business;
    const Element head =
        row({iconBadge(customerIcon(customer.kind), business ? theme::gold : theme::lavender, 48),
             column({heading(customer.name).font(22, theme::bold, -0.4).lineHeight(1.27), space(8),
                     pills(customer)})
                 .grow()})
            .gap(14)
            .across(Across::start);
    return panel(column({head, space(22), infoRow(tr("Contact"), customer.contactPerson),
                         infoRow(settings.registrationTitle(), customer.registrationNo),
                         infoRow(tr("Phone"), customer.phone), infoRow(tr("Email"), customer.email),
                         infoRow(tr("Address"), customer.address), infoRow(tr("Notes"), customer.notes),
                         infoRow(tr("Customer since"), fmtDate(customer.createdAt)),
                         infoRow(tr("Jobs"), QString::number(jobs.size()) + " · " + worth)}),
                 0)
        .padding({22, 22, 22, 16});
}

Element CustomerPage::pills(const Customer& customer) {
    const bool business = customer.kind == CustomerKind::business;
    Elements all{row({business ? pill(labelOf(customer.kind), theme::gold, theme::notice)
                               : pill(labelOf(customer.kind), theme::lavender, theme::paleLavender)})};
    if (customer.credit > moneyTolerance)
        all.push_back(row({pill(tr("Credit: {amount}", {{"amount", fmtMoney(customer.credit)}}), theme::good,
                                theme::paleMint)}));
    const double points = std::floor(customer.points);
    if (store->settings.loyaltyEvery > 0 && store->settings.pointValue > 0 && points >= 1)
        all.push_back(row({pill(trn(points, "1 point", "{n} points"), theme::lavender, theme::paleLavender),
                           textButton(tr("Turn into credit"), [this] { turnPointsIntoCredit(); })
                               .padding(0, 0)
                               .height(24)
                               .reach(10)
                               .room(8)}));
    return column(std::move(all)).gap(8);
}

void CustomerPage::turnPointsIntoCredit() {
    const double amount = edit([&](AppStore& shop) { return shop.redeemPoints(shop.customer(id)); });
    if (amount > 0) snack(tr("{amount} added as credit", {{"amount", fmtMoney(amount)}}));
}

// --- What the shop has done for them ---

Element CustomerPage::devices() {
    const Records<Device> devices = store->devicesOf(id);
    const auto add = action([id = id] { return registerDevice(id); });
    const auto row = [devices](int i) {
        const Device& device = *devices[size_t(i)];
        return inSection(deviceTile(device, false)).key(device.id);
    };
    return section(tr("Devices"), sectionAction(tr("Register"), "add", add),
                   devices.empty() ? emptyState("devices", tr("No devices"),
                                                tr("Register the first device for this customer."))
                                   : list(int(devices.size()), row).gap(6).usualHeight(56));
}

Element CustomerPage::appointments() {
    Elements rows;
    for (const Ref<Appointment>& one : store->upcomingAppointments())
        if (one->customerId == id)
            rows.push_back(panel(appointmentTile(*one, {.customer = false, .date = true})).padding(12, 0));
    const Element book =
        sectionAction(tr("Book"), "event", action([id = id] { return bookAppointment(id); }));
    return section(tr("Appointments"), book,
                   rows.empty() ? greyLine(tr("No appointments booked.")) : column(std::move(rows)).gap(6));
}

Element CustomerPage::history(const Records<Job>& jobs) {
    const int billable = int(store->invoiceableJobs(id).size());
    const Element bill = when(billable >= 2, [&] {
        return sectionAction(tr("One invoice for {count} jobs", {{"count", billable}}), "receipt_long",
                             action([id = id] { return billTogether(id); }));
    });
    return section(tr("Job history"), bill, jobsInSection(jobs, tr("Jobs appear here once created.")));
}

// --- Removing ---

Task<> CustomerPage::remove() {
    const Ref<Customer> customer = store->customer(id);
    if (!customer || !allowed(Permission::remove)) co_return;
    const Records<Job> jobs = jobsConcerning(*store, id);
    if (std::ranges::any_of(jobs, [](const auto& job) { return job->keepForBooks(); })) {
        if (customer->anonymised)
            co_return snack(tr("This customer is already anonymised and stays for the books."));
        co_return co_await anonymise(customer->name);
    }
    const int devices = int(store->devicesOf(id).size());
    const QString message = jobs.empty() && !devices
                                ? tr("This cannot be undone.")
                                : tr("This also deletes {devices} and {jobs}. This cannot be undone.",
                                     {{"devices", trn(devices, "1 device", "{n} devices")},
                                      {"jobs", trn(double(jobs.size()), "1 job", "{n} jobs")}});
    const bool sure = co_await shown(confirm({.title = tr("Delete {name}?", {{"name", customer->name}}),
                                              .message = message,
                                              .confirmLabel = tr("Delete"),
                                              .destructive = true}));
    if (!sure || !allowed(Permission::remove)) co_return;
    if (edit([&](AppStore& shop) { return shop.deleteCustomer(shop.customer(id)); }))
        leave();
    else if (store->customer(id))
        snack(tr("This customer has credit or refunds and stays for the books."));
}

Task<> CustomerPage::anonymise(QString name) {
    const bool sure = co_await shown(confirm(
        {.title = tr("Keep for the books?"),
         .message = tr("{name} has invoiced or paid jobs, which must stay for the books. Anonymise the "
                       "customer instead: name and contact details are removed, the jobs stay.",
                       {{"name", name}}),
         .confirmLabel = tr("Anonymise"),
         .destructive = true}));
    if (!sure || !store->customer(id) || !allowed(Permission::remove)) co_return;
    edit([&](AppStore& shop) { shop.anonymiseCustomer(shop.customer(id)); });
}

} // namespace

Task<> showCustomerPage(QString customerId) {
    const auto page = [customerId](LeaveWith<bool> leave) {
        return view<CustomerPage>(customerId, Action([leave] { leave(); }));
    };
    co_await ask<bool>(page, {.kind = LayerKind::page});
}
