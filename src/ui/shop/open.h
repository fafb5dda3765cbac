#pragma once

#include "data/job_lists.h"
#include "models/choices.h"
#include "models/device.h"
#include "ui/kit/element.h"
#include "util/request.h"
#include "util/task.h"
#include "util/time.h"

#include <functional>

// The ways from one screen to another: into a page, a record, a new repair. No screen includes another.
//
// What is a variable here is a door: the frame, which alone knows every screen, puts the screen behind it,
// and a test its own answer.

// The pages of the main frame. Their numbers are fixed.
enum PageIndex {
    todayPage,
    customersPage,
    devicesPage,
    jobsPage,
    reportsPage,
    settingsPage,
    usbPage,
    priceListPage,
    counterPage,
    purchasesPage,
    benchPage,
    schematicsPage,
};
extern std::function<void(PageIndex)> openPage;
extern std::function<bool(PageIndex)> canOpenPage; // for who is signed in
extern Notifier counterOpened;                     // also when it stood there already

void openJobs(JobsWanted which); // the jobs page with these

// A job's own page, on one of its tabs. Where that page is open already, it shows the tab.
enum class JobTab { overview, checkIn, diagnose, repair, money };
extern std::function<void(QString jobId, JobTab)> openJobPage;
inline void openJob(const QString& jobId, JobTab tab = JobTab::overview) { openJobPage(jobId, tab); }

// The customer takes the device home: the signature, and what is still to pay.
extern std::function<Task<>(QString jobId)> collectJob;
// Pays for a job from the balance of a gift card, whose code it asks for.
extern std::function<Task<>(QString jobId)> payWithGiftCard;
extern std::function<Task<>(QString invoiceId)> takeInvoicePayment; // of a combined invoice
// The job with this number, also its former one or that of its invoice.
void openJobByCode(const QString& code);
// Scans a label and opens what it names.
Task<> scanAndOpen();

// The parts of the settings page, in its order.
enum class SettingsTopic { shop, money, documents, team, repairs, backup, advanced };
void openSettings(SettingsTopic topic);

// From the check-in page to the new job and its printed papers.
struct CheckInFor {
    QString customerId = {}, deviceId = {}; // known already
};
extern std::function<Task<>(CheckInFor)> startNewJob;

// Edit a record, or take in a new one when no id is given. They save by themselves and give the id of what
// was saved, or of what was there already and chosen instead; none when they were left.
struct DeviceRequest {
    QString deviceId = {};
    QString customerId = {}; // the owner of a new one; asked for when empty
};
extern std::function<Task<std::optional<QString>>(QString customerId)> editCustomer;
extern std::function<Task<std::optional<QString>>(DeviceRequest)> editDevice;

// Money for a job; the amount is suggested, all that is owed when there is none.
extern std::function<Task<>(QString jobId, std::optional<double> amount)> takePayment;
// Takes back a job's invoice, whole or in part.
extern std::function<Task<>(QString jobId)> creditJob;

// The pages of a customer and of a device.
extern std::function<Task<>(QString customerId)> openCustomer;
extern std::function<Task<>(QString deviceId)> openDevice;
extern std::function<Task<>(QString customerId)> bookAppointment;

// To a job's customer: write a message; after a step of the repair, send it by itself where the shop wants
// that; or only offer to write one.
extern std::function<Task<>(QString jobId, MessageKind)> writeMessage;
extern std::function<Task<>(QString jobId, MessageKind)> tellCustomer;
extern std::function<void(QString jobId, MessageKind)> offerMessage;

// Edits an entry of the price list, or makes a new one when no id is given, and gives its id.
extern std::function<Task<std::optional<QString>>(QString itemId)> editPriceItem;
// Ask for a line that isn't from the price list, or change one. They store nothing.
struct LineQuestion {
    std::optional<LineItem> line = {}; // none: a new one
    bool withTax = true;               // whether its price includes the tax
};
extern std::function<Task<std::optional<LineItem>>(LineQuestion)> editLine;

// What a new counter sale came to, with its receipt.
extern std::function<Task<>(QString saleId)> showSaleDone;
// The used devices that the shop bought in to resell, for the page of its purchases.
extern std::function<Element()> usedDevices;

extern std::function<Task<>()> searchEverywhere; // jobs and customers
extern std::function<void()> openActivityLog;

extern std::function<Task<std::optional<QString>>(QString name)> askNewPin; // stores nothing
extern std::function<Task<bool>(QString name)> askToSignIn;                 // by their PIN
extern std::function<Task<>()> showNewRecoveryCode; // makes one, and shows it this once

// The bench: a job's measurements, and the manuals, schematics and boards of its device.
struct BenchFor {
    QString deviceId = {}, jobId = {}; // as far as they are known
};
extern std::function<Task<>(QString jobId)> openBench;
extern std::function<Task<>(QString manualId, BenchFor)> openManual;
extern std::function<Task<>(BenchFor)> openBoardFile; // asks which
extern std::function<Task<>(BenchFor)> openSampleBoard;
enum class ManualKind { file, link };
extern std::function<Task<>(QString deviceId, ManualKind)> addManual;

// Takes over the list of another program; asks which kind it is when none is given.
enum class ImportTarget { customers, stock };
extern std::function<Task<>(std::optional<ImportTarget>)> importList;
inline Task<> importCustomers() { return importList(ImportTarget::customers); }

extern std::function<Task<>()> askAboutShop; // put to the assistant, in the person's own words
// The hours that everybody worked from one time until before another, to stand on a page.
extern std::function<Element(Time from, Time to)> hoursWorked;

extern std::function<Task<>()> backupNow; // into the backups folder

// Ask for a part or a service of the price list, those for this kind of device first: its id. A new one can
// be made on the way.
extern std::function<Task<std::optional<QString>>(std::optional<DeviceType>)> pickPriceItem;

// For the pages that they are about; the functions above set them.
extern Request<JobsWanted> jobsWanted;
extern Request<SettingsTopic> settingsWanted;
