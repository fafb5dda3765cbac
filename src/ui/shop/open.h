#pragma once

#include "data/job_lists.h"
#include "models/device.h"
#include "ui/kit/element.h"
#include "util/request.h"
#include "util/task.h"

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

void openJobs(JobsWanted which); // the jobs page with these
void openJob(const QString& jobId);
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
extern std::function<Task<std::optional<QString>>(QString itemId)>
    editPriceItem; // an article of the price list
Task<> openCustomer(QString customerId);
Task<> openDevice(QString deviceId);

extern std::function<Task<std::optional<QString>>(QString name)> askNewPin; // stores nothing
extern std::function<Task<bool>(QString name)> askToSignIn;                 // by their PIN
extern std::function<Task<>()> showNewRecoveryCode; // makes one, and shows it this once

// Price-item picker: those for this kind of device first; gives the item's id.
extern std::function<Task<std::optional<QString>>(std::optional<DeviceType>)> pickPriceItem;
// The used devices that the shop bought in to resell, for the page of its purchases.
extern std::function<Element()> usedDevices;

// Takes over the list of another program; asks which kind it is when none is given.
enum class ImportTarget { customers, stock };
extern std::function<Task<>(std::optional<ImportTarget>)> importList;
inline Task<> importCustomers() { return importList(ImportTarget::customers); }

extern std::function<Task<>()> backupNow; // into the backups folder

// For the pages that they are about; the functions above set them.
extern Request<JobsWanted> jobsWanted;
extern Request<QString> jobToSelect;
extern Request<SettingsTopic> settingsWanted;
