/*
 * Builds a shop with records in many states, for the walk to show on screens and papers.
 * fillShop() puts in the settings first, then loads the demo data and adds to it, since the
 * additions use the first customer, device, sale and job already there. The PINs and the photo are
 * tasks, so they come after that, outside edit(), and are waited for with finished().
 */
#include "walk/full_shop.h"

#include "data/demo_data.h"
#include "data/edit.h"
#include "support/wait.h"

#include <QBuffer>
#include <QImage>
#include <QPainter>

using std::chrono::hours;

static QString countryOf(const QString& language) {
    // Holds the languages whose country code is not their own in capitals: "da" gives "DK", while
    // "de" falls through to "DE".
    static const QHash<QString, QString> others{{"en", "GB"}, {"da", "DK"}, {"sv", "SE"}, {"nb", "NO"}};
    return others.value(language, language.toUpper());
}

static void setUp(AppSettings& settings, const QString& language) {
    // The preset goes first so that the fields set below stand, whatever it brings. The country
    // must have one, as the result is dereferenced at once.
    settings.applyPreset(*presetFor(countryOf(language)));
    settings.language = language;
    settings.setupDone = true;
    settings.businessName = "Nordvik & Co";
    settings.address = "Kanal 12", settings.city = "1000 Xelby";
    settings.phone = "555 0100", settings.email = "nordvik@example.com";
    settings.website = "nordvik.example", settings.reviewUrl = "https://nordvik.example";
    settings.registrationNo = "10203040";
    settings.iban = "DK5000400440116243", settings.bic = "DABADKKK";
    settings.technicians = {"Anna", "Bo"}, settings.defaultTechnician = "Anna";
    settings.timeClock = true;
    settings.calloutFee = 40, settings.mileageRate = 1, settings.diagnosisFee = 25;
    settings.returnShippingFee = 12, settings.depositAbove = 100, settings.minMarginPercent = 60;
    settings.loyaltyEvery = 10, settings.pointValue = 1, settings.cashFloat = 200;
}

static QByteArray drawnPicture() {
    QImage picture(800, 600, QImage::Format_RGB32);
    picture.fill(Qt::darkCyan);
    // The painter is a temporary and gone at the end of this line, so painting is over before the
    // picture is saved.
    QPainter(&picture).drawLine(100, 300, 700, 250);
    QByteArray png;
    QBuffer file(&png);
    picture.save(&file, "PNG");
    return png;
}

// --- What the sample leaves out ---

static void addRepairsOfEveryKind(AppStore& shop) {
    const Ref<Customer> studio = shop.upsertCustomer({.kind = CustomerKind::business,
                                                      .name = "Ostrava Film",
                                                      .contactPerson = "Ewa Zych",
                                                      .email = "film@example.com",
                                                      .phone = "555 0177",
                                                      .address = "Kanal 3\n1000 Xelby"});
    // Gives a job of the studio with one line, sold at 300 and bought at 150; the code after each
    // call takes it to its own state.
    const auto begun = [&](DeviceType type, const char* brand, const char* model) {
        const Ref<Device> device =
            shop.upsertDevice({.customerId = studio->id, .type = type, .brand = brand, .model = model});
        const Ref<Job> job = shop.createJob(studio->id, device->id, "Xyzzy");
        shop.addLine(job, {.description = "Xyzzy", .qty = 1, .unitPrice = 300, .unitCost = 150});
        return job;
    };
    const Ref<Job> fresh = begun(DeviceType::tablet, "Apple", "iPad Air");
    shop.markByPost(fresh, "Kanal 3\n1000 Xelby", "XY123");
    shop.change(fresh).promisedAt = Time::now() - hours(30);
    Job& locked = shop.change(fresh);
    locked.unlockKind = UnlockKind::pattern, locked.unlockPattern = "1-5-9-6";

    for (const char* model : {"ThinkPad T14", "ThinkPad X1"}) // to go on one invoice
        shop.setStatus(begun(DeviceType::laptop, "Lenovo", model), JobStatus::ready);

    const Ref<Job> credited = begun(DeviceType::phone, "Samsung", "Galaxy S21");
    shop.setStatus(credited, JobStatus::ready);
    shop.issueInvoice(credited);
    // With a line of 300, a payment of 100 and a credit of 20, something is still left to pay.
    shop.addPayment(credited, {.amount = 100, .method = shop.settings.cashMethod});
    shop.creditJob(credited, {.amount = 20, .reason = "Xyzzy", .settlement = Settlement::none});

    const Ref<Job> late = begun(DeviceType::console, "Sony", "PlayStation 5");
    shop.setStatus(late, JobStatus::ready);
    shop.issueInvoice(late);
    // Dated back once it is issued, so that there is an invoice 40 days old with nothing paid on
    // it.
    shop.change(late).invoiceDate = Time::now() - 40 * hours(24);
    shop.setStatus(begun(DeviceType::wearable, "Apple", "Watch 8"), JobStatus::cancelled);

    Records<Job> together{begun(DeviceType::phone, "Sony", "Xperia 5"),
                          begun(DeviceType::phone, "Sony", "Xperia 1")};
    // The status changes in the shop, so the job is fetched anew by its id. The loop goes by
    // reference to put it back in the list; otherwise the combined invoice could get the jobs as
    // they were before.
    for (Ref<Job>& job : together) shop.setStatus(job, JobStatus::ready), job = shop.job(job->id);
    shop.issueCombinedInvoice(studio->id, together);
}

static void addCounterAndPlanning(AppStore& shop) {
    const Ref<Customer> customer = shop.customers.front();
    const Ref<Device> device = shop.devices.front();
    shop.sellGiftCard(shop.settings.cashMethod, 100);
    shop.creditSale(shop.sales.front(), {.amount = 5, .reason = "Xyzzy", .settlement = Settlement::refund});
    shop.buyInDevice(shop.upsertDevice({.customerId = customer->id, .brand = "Apple", .model = "iPhone 12"}),
                     "Pass 123", shop.settings.cashMethod, customer, 180, 100);
    shop.closeDay(Time::now().plusDays(-1), 200, "");
    shop.addAppointment(Time::now() + hours(2), customer->id, device->id, 30, "Xyzzy");
    SelfCheckIn arrived;
    arrived.name = "Ola Brandt", arrived.phone = "555 0188", arrived.model = "Pixel 8";
    arrived.problem = "Xyzzy";
    shop.addSelfCheckIn(arrived);
    TimeEntry shift;
    // A finished shift of eight hours: at 10:20 now, it ran from 08:20 to 16:20 the day before.
    // Anna's below is still open.
    shift.person = "Bo", shift.start = Time::now() - hours(26), shift.end = Time::now() - hours(18);
    shop.add(shift);
    shop.clockIn("Anna");
    BoardReading reading;
    reading.net = "VCC_MAIN", reading.part = "U2", reading.value = "512";
    shop.addReading(shop.jobs.front(), reading);
    shop.addManualLink("https://manuals.example/x", device->brand, device->model, "Xyzzy");
}

void fillShop(const QString& language) {
    edit([&](AppStore& shop) { setUp(shop.settings, language); });
    edit([](AppStore& shop) {
        loadDemoData(shop);
        addRepairsOfEveryKind(shop);
        addCounterAndPlanning(shop);
    });
    AppStore& shop = shopKeeper();
    // meetTheRest() signs Anna in with this PIN, so the two must match.
    finished(shop.setPin("Anna", "1234"));
    finished(shop.setPin("Bo", "5678"));
    edit([](AppStore& now) { now.settings.staff["Anna"].owner = true; });
    // meetJobDialogs() opens the photo viewer for jobs that have a photo, and this gives it one.
    finished(shop.addPhoto(shop.jobs.front(), drawnPicture(), "png"));
}
