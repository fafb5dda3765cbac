/*
 * Takes the walk through the program: the setup, then pages, settings, frame, jobs and dialogs. A
 * step is either an attempt() that clicks its own way and calls look() under a name, or an
 * opened() that is handed a function returning the dialog's task. The records come from the store,
 * so fillShop() must run between meetSetup() and meetScreens(). The steps share one window and one
 * shop, and some leave both changed for those after them, so their order matters.
 */
#include "data/edit.h"
#include "data/today_prefs.h"
#include "support/wait.h"
#include "ui/counter/choose_customer.h"
#include "ui/counter/close_of_day.h"
#include "ui/counter/credit_note.h"
#include "ui/counter/gift_cards.h"
#include "ui/customers/combined_invoice_dialog.h"
#include "ui/documents/sale_papers.h"
#include "ui/exchange/import_wizard.h"
#include "ui/hours/time_entry_dialog.h"
#include "ui/job/binding_quote.h"
#include "ui/job/callout_dialog.h"
#include "ui/job/job_actions.h"
#include "ui/job/screen_tests.h"
#include "ui/kit/window.h"
#include "ui/network/add_device.h"
#include "ui/network/customer_screens.h"
#include "ui/network/join_page.h"
#include "ui/purchases/line_dialog.h"
#include "ui/purchases/order_dialog.h"
#include "ui/purchases/purchase_dialog.h"
#include "ui/purchases/receive_dialog.h"
#include "ui/settings/notices.h"
#include "ui/settings/restore_backup.h"
#include "ui/settings/staff.h"
#include "ui/shared/signature.h"
#include "ui/shared/unlock_pattern.h"
#include "ui/shop/country_picker.h"
#include "ui/shop/open.h"
#include "ui/shop/photo_viewer.h"
#include "ui/shop/pickup_time.h"
#include "ui/shop/promised_date.h"
#include "ui/shop/quote_answer.h"
#include "ui/stock/buy_in.h"
#include "ui/stock/stocktake.h"
#include "ui/today/add_note.h"
#include "ui/today/goal_dialog.h"
#include "ui/today/whats_new.h"
#include "walk/walk.h"

// What opens by a plain function, as a flow.
template <class F> static std::function<Task<>()> flow(F open) {
    // The co_return makes the lambda a coroutine, so it can return a Task although open() gives
    // nothing to wait for. It holds open by copy, because the parameter is gone once flow() has
    // returned.
    return [open]() -> Task<> {
        open();
        co_return;
    };
}

// Gives the first job that fits both conditions. It throws when there is none, so a change to the
// demo data shows up here and not as a step on the wrong job.
static QString jobIn(JobStatus status, bool invoiced) {
    for (const Ref<Job>& job : store->jobs)
        if (job->status == status && job->invoiceNumber.has_value() == invoiced) return job->id;
    throw std::logic_error("no such job");
}

void Walk::meetSetup() {
    english.readData();
    look("setup");
}

void Walk::meetScreens() {
    // fillShop() has run since meetSetup() read the data, and the names and texts it put in must
    // not count as English.
    english.readData();
    QTest::qWait(300); // the window changes to the main frame
    meetPages();
    meetSettings();
    meetFrame();
    meetJobs();
    meetJobDialogs();
    meetCounterDialogs();
    meetStockDialogs();
    meetCustomerDialogs();
    // Goes last, as it makes this computer one of several and turns the staff lock on and off; the
    // steps before it see the shop without that.
    meetTheRest();
}

// --- Pages ---

void Walk::meetPages() {
    // The tabs are those to be clicked after the page has been looked at as it opens.
    struct View {
        PageIndex page;
        QString name;
        QStringList tabs = {};
    };
    // Tabs are clicked by the text they show, hence tr(). The text of the orders tab has a number
    // in it, so this one is found only while it shows 1.
    const View views[]{{todayPage, "today"},
                       {jobsPage, "jobs", {tr("Board"), tr("Schedule"), tr("List")}},
                       {counterPage, "counter"},
                       {customersPage, "customers"},
                       {devicesPage, "devices"},
                       {purchasesPage, "purchases", {tr("Orders ({n})", {{"n", 1}}), tr("Used devices")}},
                       {priceListPage, "price list"},
                       {reportsPage, "reports"},
                       {usbPage, "usb verification"}};
    for (const View& view : views)
        attempt(view.name, [&] {
            openPage(view.page);
            look(view.name);
            // Goes up before it is used, so the first tab clicked on the jobs page is "jobs, tab
            // 2"; the page as it opened stands for the first.
            int number = 1;
            for (const QString& tab : view.tabs) {
                user.click(tab);
                look(QString("%1, tab %2").arg(view.name).arg(++number));
            }
        });
    // The owner view comes last and is set without a look of its own. That leaves it in force for
    // later steps, such as meetFrame() opening the today page.
    for (const TodayView view : {TodayView::bench, TodayView::counter, TodayView::owner}) {
        setTodayView(shopKeeper(), view);
        if (view != TodayView::owner)
            attempt("today", [&] { openPage(todayPage), look("today, " + QString::number(int(view))); });
    }
    attempt("counter, selling", [&] {
        openPage(counterPage);
        // The items are picked by sku, which does not hang on their names, and clicked by the name
        // the counter shows.
        for (const Ref<PriceItem>& item : store->items)
            if (item->sku == "GLS-UNI" || item->sku == "CBL-USBC-1") user.click(item->name);
        look("counter, selling");
    });
}

void Walk::meetSettings() {
    // The first pair spells out its type and the bare braces after it follow. It also turns the
    // name into a plain const char*, so names of different lengths fit in one list.
    for (const auto& [topic, name] : {std::pair{SettingsTopic::shop, "shop"},
                                      {SettingsTopic::money, "money"},
                                      {SettingsTopic::documents, "documents"},
                                      {SettingsTopic::team, "team"},
                                      {SettingsTopic::repairs, "repairs"},
                                      {SettingsTopic::backup, "backup"},
                                      {SettingsTopic::advanced, "advanced"}})
        attempt(name, [&, topic = topic, name = name] {
            openSettings(topic);
            look(QString("settings, ") + name);
        });
    attempt("settings", [&] {
        // Relies on the loop above having left a topic open: Escape leaves that one for the
        // settings themselves.
        user.press(Qt::Key_Escape);
        look("settings");
    });
}

void Walk::meetFrame() {
    openPage(todayPage);
    // The width is judged by what the window shows and not by a number: without the toolbar it is
    // in its narrow form.
    const bool narrow = !user.find("shell-toolbar");
    if (narrow)
        attempt("more pages", [this] {
            // Goes by place and not by name: in a window of 400x800 this is the point (360, 770),
            // near the right end of the bottom edge.
            user.clickAt({window.width() * 9 / 10, window.height() - 30});
            look("more pages");
        });
    // Each is looked for first, since one that the window does not show now is simply passed over.
    for (const char* button : {"attention-bell", "person-menu", "status-dot"})
        if (user.find(button)) clicked(button, button);
    opened("search", [] { return searchEverywhere(); });
    attempt("search, found", [&] {
        // Started by hand because something has to be typed while the search is open. The single
        // letter finds much, and the wait gives the results time to appear.
        startFlow(searchEverywhere());
        settle();
        user.type("a");
        QTest::qWait(200);
        look("search, found");
    });
}

// --- Repairs ---

void Walk::meetJobs() {
    const std::pair<JobTab, const char*> tabs[]{{JobTab::overview, "overview"},
                                                {JobTab::checkIn, "check-in"},
                                                {JobTab::diagnose, "diagnose"},
                                                {JobTab::repair, "repair"},
                                                {JobTab::money, "money"}};
    // The flag says whether the job has an invoice, so jobIn() can tell a ready job that is billed
    // from one that is not. The shop needs a job for each of these pairs.
    const std::pair<JobStatus, bool> kinds[]{
        {JobStatus::intake, false}, {JobStatus::awaitingApproval, false}, {JobStatus::repairing, false},
        {JobStatus::ready, true},   {JobStatus::collected, true},         {JobStatus::cancelled, false}};
    for (const auto& [status, invoiced] : kinds)
        for (const auto& [tab, name] : tabs) {
            // A cancelled job is shown in its overview alone, which makes 5 x 5 + 1 = 26 looks in
            // all.
            if (status == JobStatus::cancelled && tab != JobTab::overview) continue;
            const QString title = QString("job %1, %2").arg(QString::fromUtf8(nameOf(status)), name);
            attempt(title, [&, status = status, invoiced = invoiced, tab = tab] {
                openJob(jobIn(status, invoiced), tab);
                look(title);
            });
        }
    for (const Ref<Job>& job : Records<Job>(store->jobs))
        if (!job->creditNotes.isEmpty())
            attempt("job credited, money",
                    [&] { openJob(job->id, JobTab::money), look("job credited, money"); });
    attempt("job menus", [&] {
        openJob(jobIn(JobStatus::repairing, false));
        user.click("job-status");
        look("job, status menu");
        // The status menu has to be closed before the next button can be clicked.
        user.press(Qt::Key_Escape);
        user.click(tr("More"));
        look("job, menu");
    });
}

void Walk::meetJobDialogs() {
    // These are looked up outside attempt(), so if one of the three jobs is not there, the
    // exception ends this method before a dialog is opened.
    const QString open = jobIn(JobStatus::awaitingApproval, false),
                  working = jobIn(JobStatus::repairing, false), ready = jobIn(JobStatus::ready, true);
    const Ref<Job> job = store->job(working);
    opened("check-in", [] { return startNewJob({}); });
    opened("check-in, known", [=] { return startNewJob({job->customerId, job->deviceId}); });
    opened("collect", [=] { return collectJob(ready); });
    opened("payment", [=] { return takePayment(ready, {}); });
    opened("pay with a gift card", [=] { return payJobWithGiftCard(ready); });
    for (const MessageKind kind : allOf<MessageKind>())
        opened("message, " + QString::fromUtf8(nameOf(kind)), [=] { return writeMessage(ready, kind); });
    // The wrapper waits for the dialog and drops its answer, which leaves a plain Task<> such as
    // flow() gives. The other co_await lambdas do the same.
    opened("line", []() -> Task<> { co_await editLine({}); });
    opened("price item, pick", []() -> Task<> { co_await pickPriceItem(DeviceType::phone); });
    opened("call-out", flow([=] { showCalloutDialog(working); }));
    opened("binding quote", [=] { return giveBindingQuote(open); });
    opened("quote accepted", [=] { return customerSaidYes(open); });
    // The same job as for the accepted quote, so neither dialog may be carried through, or the
    // other would meet a job in the wrong state.
    opened("quote declined", [=] { return customerSaidNo(open); });
    opened("credit a job", [=] { return creditAJob(ready); });
    opened("promised date", [=] { return pickPromisedDate(working); });
    opened("pick-up time", [=] { return pickPickupTime(ready); });
    // This and the next step must stop at their question: the screen tests, the bench and the
    // board below still need the same job.
    opened("cancel job", [=] { return cancelJob(working); });
    opened("delete job", [=] { return deleteJob(working, {}); });
    opened("screen test, colours", [=] { return testColors(working); });
    opened("screen test, touch", [=] { return testTouch(working); });
    opened("unlock pattern", []() -> Task<> { co_await capturePattern(); });
    opened("signature", []() -> Task<> { co_await captureSignature({tr("Customer signature"), "Xyzzy"}); });
    opened("bench", [=] { return openBench(working); });
    opened("board", [=] { return openSampleBoard({job->deviceId, working}); });
    opened("add manual, link", [=] { return addManual(job->deviceId, ManualKind::link); });
    opened("add manual, file", [=] { return addManual(job->deviceId, ManualKind::file); });
    // The id and the list entry are read when the step runs, through the job captured by copy. The
    // first photo is enough for the viewer.
    for (const Ref<Job>& one : Records<Job>(store->jobs))
        if (!one->photos.isEmpty()) opened("photo", flow([=] { showPhoto(one->id, one->photos[0].file); }));
}

// --- Counter, stock and purchases ---

void Walk::meetCounterDialogs() {
    const QString sale = store->sales.back()->id;
    opened("close of day", [] { return showCloseDay(); });
    opened("sell a gift card", [] { return sellGiftCard(); });
    opened("credit a sale", [=] { return creditASale(sale); });
    opened("sale done", [=] { return showSaleDone(sale); });
    opened(
        "receipt, preview", [=] { return printSaleReceipt(sale); }, 1500);
    opened("receipt, share", [=] { return shareSaleReceipt(sale); });
    opened("customer of a sale", []() -> Task<> { co_await chooseCustomer(); });
}

void Walk::meetStockDialogs() {
    const QString item = store->items.back()->id, purchase = store->purchases.front()->id,
                  order = store->orders.back()->id;
    opened("price item, new", []() -> Task<> { co_await editPriceItem({}); });
    opened("price item", [=]() -> Task<> { co_await editPriceItem(item); });
    opened("stocktake", [] { return showStocktake(); });
    opened("buy in a used device", [] { return buyInDevice(); });
    opened("purchase, new", [] { return showPurchaseDialog(); });
    opened("purchase", [=] { return showPurchaseDialog(purchase); });
    opened("purchase line", []() -> Task<> { co_await editPurchaseLine({}, true); });
    opened("order, new", [] { return showOrderDialog(); });
    opened("order", [=] { return showOrderDialog(order); });
    opened("receive goods", [=]() -> Task<> { co_await receiveGoods(order); });
}

// --- Customers ---

void Walk::meetCustomerDialogs() {
    // Counts on the order of the list: the last customer should be the business that fillShop()
    // adds after the demo data. Its two ThinkPads, ready and without an invoice, are what the
    // combined invoice below can bill.
    const QString private_ = store->customers.front()->id, company = store->customers.back()->id,
                  device = store->devices.front()->id;
    opened("customer, new", []() -> Task<> { co_await editCustomer({}); });
    opened("customer", [=]() -> Task<> { co_await editCustomer(company); });
    opened("device, new", []() -> Task<> { co_await editDevice({}); });
    opened("device", [=]() -> Task<> { co_await editDevice({.deviceId = device}); });
    opened("customer page", [=] { return openCustomer(private_); });
    opened("customer page, company", [=] { return openCustomer(company); });
    opened("device page", [=] { return openDevice(device); });
    opened("combined invoice", [=] { return billTogether(company); });
    opened("combined invoice, payment",
           [id = store->invoices.front()->id] { return takeInvoicePayment(id); });
    opened("appointment", [=] { return bookAppointment(private_); });
    for (const ImportTarget target : {ImportTarget::customers, ImportTarget::stock})
        attempt("import", [&] {
            const bool stock = target == ImportTarget::stock;
            // Started by hand, as the import is looked at twice: when it opens, and again with the
            // columns of the pasted cells.
            startFlow(importList(target));
            look(stock ? "import stock" : "import customers");
            // The cells are the same in whatever language the walk runs: a line of headings and
            // two rows, with semicolons between the columns.
            user.fill(tr("Or paste cells here"), stock ? "Navn;Pris;Lager\nXyzzy;12;3\nAbcde;9;1\n"
                                                       : "Navn;Telefon;Q\nXyzzy;555123;A\nAbcde;555124;B\n");
            user.click(tr("Use pasted text"));
            QTest::qWait(300);
            look(stock ? "import stock, columns" : "import customers, columns");
        });
    opened("import", [] { return importList({}); });
}

// --- The shop itself ---

void Walk::meetTheRest() {
    opened("hours, correct", [] { return showTimeEntryDialog(store->timeEntries.front()->id); });
    opened("ask", [] { return askAboutShop(); });
    opened("goal", [] { return showGoalDialog(); });
    opened("note", [] { return addNote(Time::now()); });
    opened("what is new", flow(showWhatsNew));
    opened("activity log", flow([] { openActivityLog(); }));
    opened("notices", flow(showNotices));
    opened("country", []() -> Task<> { co_await pickCountry({}); });
    opened("staff", flow([] { editStaff("Bo"); }));
    opened("new PIN", []() -> Task<> { co_await askNewPin("Anna"); });
    opened("sign in", []() -> Task<> { co_await askToSignIn("Anna"); });
    opened("recovery code", [] { return showNewRecoveryCode(); });
    opened("erase all data", [] { return eraseAllData(); });
    opened("join my shop", [] { return showJoinPage(); });
    attempt("add a device", [&] {
        startFlow(addDevice());
        look("add a device");
        // This changes the shop for good: from here on it is one of several computers. The wait
        // lets that finish before the next step calls addDevice() again, which then shows the
        // invitation.
        user.click(tr("Continue"));
        QTest::qWait(1500); // it becomes the main computer
    });
    opened("add a device, invitation", [] { return addDevice(); });
    opened("screens for customers", flow(showCustomerScreens));
    if (user.find("status-dot")) clicked("this computer in the network", "status-dot");
    attempt("settings, shop of several computers", [&] {
        openSettings(SettingsTopic::shop);
        look("settings, shop of several computers");
    });
    attempt("lock", [&] {
        // Lock and sign-out go in one edit, so the shop is not seen locked with somebody still
        // signed in.
        edit([](AppStore& shop) { shop.settings.staffLock = true, shop.signOut(); });
        look("lock");
        user.click("Anna");
        look("lock, PIN");
        // Signs in directly and not by typing, with the PIN that fillShop() set for Anna.
        finished(shopKeeper().signIn("Anna", "1234"));
        // Leaves the shop open again for makePapers(), which main.cpp runs next.
        edit([](AppStore& shop) { shop.settings.staffLock = false; });
    });
}
