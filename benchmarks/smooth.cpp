/*
 * Drives the user interface through a list of named steps and prints the processor time of each. A
 * Visitor opens something several times, scrolls it, types into its search and leaves it again, so
 * that the next step starts from a tidy window. Pages, one job and the dialogs come first, then
 * the steps that change the shop, and at the end a long round of work whose growth in memory is
 * measured. Names without the wanted word are passed over.
 */
#include "data/device_catalog.h"
#include "data/edit.h"
#include "data/price_list.h"
#include "data/search_index.h"
#include "support/figure.h"
#include "support/measure_screens.h"
#include "support/memory.h"
#include "support/ten_years.h"
#include "support/typing.h"
#include "ui/counter/choose_customer.h"
#include "ui/counter/close_of_day.h"
#include "ui/customers/combined_invoice_dialog.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/purchases/order_dialog.h"
#include "ui/purchases/purchase_dialog.h"
#include "ui/shop/open.h"
#include "ui/stock/stocktake.h"

#include <QElapsedTimer>
#include <QLineEdit>
#include <QThread>
#include <QWheelEvent>
#include <ctime>

// Goes through the whole program in a shop of ten years as somebody does who works there: opens everything,
// scrolls it by the wheel and types into its searches. What counts is the processor time of the thread that
// paints, which stays much the same however busy the machine is.
//
//     bench_smooth [word]     only what has this word in its name

namespace {

// Counts only the thread that calls it, and no time spent asleep or waiting. 2 s and 500,000,000
// ns give 2500 ms.
double workedMs() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
template <class Act> double worked(Act act) {
    const double before = workedMs();
    act();
    return workedMs() - before;
}

// Lets time pass while events are still handled, so that animations and timers come to their end.
// The short sleep keeps the loop from spinning.
void rest(int ms) {
    QElapsedTimer timer;
    for (timer.start(); timer.elapsed() < ms; QThread::msleep(5)) turn();
}

class Visitor {
public:
    Visitor(Window& window, QString only)
        : window(window)
        , only(std::move(only)) {}

    // A page is not closed but replaced, here by one that visitPages doesn't measure, so that each
    // opening is a real change of page.
    void page(const QString& name, PageIndex page) {
        visit(
            name, [=] { openPage(page); }, [] { openPage(usbPage); });
    }
    void dialog(const QString& name, const std::function<Task<>()>& open) {
        // The top layer is looked up only when leaving, when the dialog lies there.
        visit(
            name, [&] { startFlow(open()); }, [this] { window.top()->askToLeave(); });
    }
    void job(const QString& name, const QString& id, JobTab tab) {
        visit(
            name, [=] { openJob(id, tab); }, [this] { window.top()->askToLeave(); });
    }
    // Done and timed only once, unlike a visit, because the action may change the shop and a
    // second run would meet another state.
    void act(const QString& name, const std::function<void()>& act) {
        if (!name.contains(only)) return;
        print(name, "", worked([&] { act(), turn(); }));
        rest(300);
    }

private:
    // Opens four times and leaves before each repeat, so that the last opening is still there for
    // scrolling and typing. The first time is told apart, as it may include work that is done only
    // once; of the other three the best counts. Times of 80, 30, 25 and 28 print 80 and 25.
    void visit(const QString& name, const std::function<void()>& open, const std::function<void()>& leave) {
        if (!name.contains(only)) return;
        std::vector<double> opened;
        for (int round = 0; round < 4; ++round) {
            // The rests lie outside the timed parts, so what moves after an opening or a leaving
            // is not counted.
            if (round) leave(), rest(250);
            opened.push_back(worked([&] { open(), turn(); }));
            rest(250);
        }
        print(name, "_first_open", opened.front());
        print(name, "_open", *std::min_element(opened.begin() + 1, opened.end()));
        scroll(name);
        type(name);
        leave();
        rest(250);
    }

    // To the end, or for a while, and back.
    void scroll(const QString& name) {
        std::vector<double> frames;
        // A negative turn scrolls down. Every tenth turn is a jump of 900, the others are 90,
        // which makes 17,100 each way.
        for (const int direction : {-1, 1})
            for (int i = 0; i < 100; ++i)
                frames.push_back(worked([&] { turnWheel(direction * (i % 10 ? 90 : 900)), turn(); }));
        std::ranges::sort(frames);
        // Of the 200 sorted frames this is number 101, and the worst below is the third from the
        // end.
        print(name, "_scroll_median", frames[frames.size() / 2]);
        print(name, "_scroll_worst", frames[frames.size() - 3]); // one or two may be the machine's
    }
    // Offers the turn to the widget in the middle of the window, then to its parents, until one
    // keeps it accepted. Where nothing lies in the middle, nothing happens.
    void turnWheel(int by) {
        const QPoint middle = window.rect().center();
        QWheelEvent event(middle, window.mapToGlobal(middle), {0, by}, {0, by}, {}, {}, {}, false);
        for (QWidget* under = window.childAt(middle); under; under = under->parentWidget()) {
            // A widget that passed the turn on has marked the event as ignored, so it is reset
            // before the next one gets it.
            event.accept();
            QCoreApplication::sendEvent(under, &event);
            if (event.isAccepted()) return;
        }
    }

    // Takes the first visible field with "search" in its object name and stops there. Without such
    // a field no figure is printed.
    void type(const QString& name) {
        for (auto* field : window.top()->widget()->findChildren<QLineEdit*>()) {
            if (!field->isVisible() || !field->objectName().contains("search")) continue;
            field->setFocus();
            turn();
            std::vector<double> letters;
            for (const QChar letter : QString("screen 12"))
                letters.push_back(worked([&] { pressKey(0, letter); }));
            // As many as the letters of "screen 12", so the field ends as it began.
            for (int i = 0; i < 9; ++i) letters.push_back(worked([] { pressKey(Qt::Key_Backspace, {}); }));
            print(name, "_letter_worst", *std::ranges::max_element(letters));
            return;
        }
    }

    static void print(const QString& name, const char* what, double value) {
        // Joins the parts into one name: "jobs" and "_open" become "jobs_open_ms".
        figure(QString(name + what + "_ms").toUtf8(), value, "ms");
    }

    Window& window;
    const QString only;
};

void visitPages(Visitor& visitor) {
    visitor.page("today", todayPage);
    visitor.page("jobs", jobsPage);
    visitor.page("counter", counterPage);
    visitor.page("customers", customersPage);
    visitor.page("devices", devicesPage);
    visitor.page("purchases", purchasesPage);
    visitor.page("price_list", priceListPage);
    visitor.page("reports", reportsPage);
    visitor.page("benches", benchPage);
    visitor.page("schematics", schematicsPage);
    visitor.page("settings", settingsPage);
}

void visitJob(Visitor& visitor) {
    // The same job for all five tabs, so that their figures differ by the tab and not by the job.
    const QString job = longestJob(*store).id;
    visitor.job("job_overview", job, JobTab::overview);
    visitor.job("job_check_in", job, JobTab::checkIn);
    visitor.job("job_diagnose", job, JobTab::diagnose);
    visitor.job("job_repair", job, JobTab::repair);
    visitor.job("job_money", job, JobTab::money);
}

void visitDialogs(Visitor& visitor) {
    // Ids are kept instead of records, since an edit may put another record in the place of the
    // old one. The job is the last but one, so the shop needs at least two.
    const QString customer = busiestCustomer(*store).id, device = store->devices.front()->id,
                  item = store->items.front()->id, job = store->jobs[store->jobs.size() - 2]->id;
    visitor.dialog("search_everywhere", [] { return searchEverywhere(); });
    visitor.dialog("check_in", [] { return startNewJob({}); });
    visitor.dialog("collect", [=] { return collectJob(job); });
    visitor.dialog("payment", [=] { return takePayment(job, {}); });
    visitor.dialog("message", [=] { return writeMessage(job, MessageKind::ready); });
    visitor.dialog("picker", []() -> Task<> { co_await pickPriceItem(DeviceType::phone); });
    visitor.dialog("stocktake", [] { return showStocktake(); });
    visitor.dialog("article", [=]() -> Task<> { co_await editPriceItem(item); });
    visitor.dialog("purchase", [] { return showPurchaseDialog(); });
    visitor.dialog("order", [] { return showOrderDialog(); });
    visitor.dialog("close_of_day", [] { return showCloseDay(); });
    visitor.dialog("choose_customer", []() -> Task<> { co_await chooseCustomer(); });
    visitor.dialog("customer", [=] { return openCustomer(customer); });
    visitor.dialog("edit_customer", [=]() -> Task<> { co_await editCustomer(customer); });
    visitor.dialog("device", [=] { return openDevice(device); });
    visitor.dialog("edit_device", [=]() -> Task<> { co_await editDevice({.deviceId = device}); });
    visitor.dialog("appointment", [=] { return bookAppointment(customer); });
    visitor.dialog("combined_invoice", [=] { return billTogether(customer); });
    // openActivityLog is called as a plain function; the co_return makes the lambda a coroutine,
    // which gives dialog the Task it expects.
    visitor.dialog("activity_log", []() -> Task<> {
        openActivityLog();
        co_return;
    });
}

void changeThings(Visitor& visitor) {
    const QString job = store->jobs[5]->id;
    const auto change = [job] {
        edit([&](AppStore& shop) { shop.addNote(shop.job(job), "Called back", true); });
    };
    for (const auto& [name, page] : {std::pair{"today", todayPage},
                                     {"jobs", jobsPage},
                                     {"counter", counterPage},
                                     {"customers", customersPage},
                                     {"purchases", purchasesPage},
                                     {"price_list", priceListPage},
                                     {"reports", reportsPage}}) {
        // The page is opened and at rest before the change, so only the effect of the change is
        // timed. This happens even when the name is then passed over.
        openPage(page);
        rest(300);
        visitor.act(QString("change_seen_on_") + name, change);
    }
    visitor.act("issue_300_jobs", [] {
        edit([](AppStore& shop) {
            const QString customer = busiestCustomer(shop).id;
            shop.issueCombinedInvoice(customer, shop.invoiceableJobs(customer));
        });
    });
}

// An hour at the counter and the bench: what is opened, changed and left must not stay in memory.
void work(int rounds) {
    for (int i = 0; i < rounds; ++i) {
        for (const PageIndex page : {todayPage, jobsPage, counterPage, customersPage}) openPage(page), turn();
        // Takes the 400th to the 439th job from the end and then starts over. With fewer than 439
        // jobs the unsigned index would wrap around.
        const QString job = store->jobs[store->jobs.size() - 400 - size_t(i % 40)]->id;
        // Goes through the tabs with the values 0 to 4 in turn.
        openJob(job, JobTab(i % 5));
        turn();
        edit([&](AppStore& shop) { shop.change(shop.job(job)).findings = QString::number(i); });
        turn();
        Window::current()->top()->askToLeave();
        startFlow(openCustomer(store->customers[size_t(i % 40)]->id));
        // Gives the customer's window a moment to appear, so that the next line closes it and not
        // what lies beneath.
        rest(20);
        Window::current()->top()->askToLeave();
        rest(250); // it slides away
    }
}
void workAnHour(const QString& only) {
    if (!QString("memory").contains(only)) return;
    constexpr double mb = 1e6;
    // The first 40 rounds go once through the 40 jobs and customers, and fill whatever is kept
    // after a first use. The 80 rounds that are measured go through the same ones twice, so growth
    // there is not owed to new records.
    work(40);
    const double before = residentBytes();
    work(80);
    figure("memory_mb", residentBytes() / mb, "MB");
    figure("memory_growth_mb", (residentBytes() - before) / mb, "MB");
}

} // namespace

static void fillShop(AppStore& shop) {
    static_cast<ShopData&>(shop) = makeTenYears().data;
    // As the program does a moment after its start.
    DeviceCatalog::load();
    shop.search().prepare();
    priceSearch().find(shop.items, {});
}

static void measure(Window& window, const QString& only) {
    rest(300);
    Visitor visitor(window, only);
    visitPages(visitor);
    visitJob(visitor);
    visitDialogs(visitor);
    // After the visits, because it adds notes and issues an invoice: the pages before are measured
    // on the shop as it was filled.
    changeThings(visitor);
    workAnHour(only);
}

int main(int argc, char** argv) {
    const QString only = argc > 1 ? argv[1] : "";
    // measureScreens calls with the window alone, so the lambda adds the word. It may hold it by
    // reference, as main waits here until the measuring is over.
    return measureScreens(argc, argv, fillShop, [&](Window& window) { measure(window, only); });
}
