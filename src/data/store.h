#pragma once

#include "data/data_turn.h"
#include "data/errors.h"
#include "data/id_index.h"
#include "data/member_connection.h"
#include "data/shop_data.h"
#include "models/scan_result.h"
#include "util/background.h"
#include "util/chain.h"
#include "util/gate.h"
#include "util/notifier.h"
#include "util/task.h"

#include <QHash>
#include <QSet>
#include <QTimer>
#include <exception>
#include <functional>
#include <map>
#include <stdexcept>
#include <tuple>
#include <unordered_map>

class AutoBackupRunner;
class DataFileCompany;
class SearchIndex;
class SignOfLife;

enum class NumberKind { job, invoice, receipt, creditNote, order };

// How many jobs there are to work on, and how many of them need a look.
struct JobCounts {
    int open = 0;
    int late = 0;    // promised for earlier, and not ready yet
    int waiting = 0; // for the customer's answer
    int ready = 0;   // to collect
};

struct EditOptions {
    std::optional<Permission> needs = {};
    bool byOwner = false; // staff and PINs are an owner's
    bool quietly = false; // for what the program notes for itself: it doesn't make a backup due
};

// Every kind of record that has an id.
using RecordIndexes =
    std::tuple<IdIndex<Customer>, IdIndex<Device>, IdIndex<Job>, IdIndex<PriceItem>, IdIndex<Sale>,
               IdIndex<CashUp>, IdIndex<Purchase>, IdIndex<CombinedInvoice>, IdIndex<ManualEntry>,
               IdIndex<PurchaseOrder>, IdIndex<TimeEntry>, IdIndex<TodayNote>, IdIndex<GiftCard>,
               IdIndex<UsedDevice>, IdIndex<Appointment>, IdIndex<SelfCheckIn>>;

// The one owner of the shop's data. Screens read it through `store` and change it in an edit (data/edit.h).
// Records are never written in place: an edit puts a changed copy there, and so do the shop's other
// computers. So nobody keeps a record across a wait, and every operation finds the stored one by object, else
// by id.
//
// The operations are written by topic: store/jobs.cpp, store/invoices.cpp, … Questions that need nothing
// private are free functions beside them, such as those of data/changes.h.
class AppStore : public ShopData {
public:
    struct Places {
        std::function<QString()> backupCopyDir; // of this computer; empty: no second copies
    };
    // Opens the shop of this person on this computer, and starts its automatic backups.
    static Task<std::unique_ptr<AppStore>> open(Places places);
    static Task<std::unique_ptr<AppStore>> openIn(QString folder);
    ~AppStore();
    AppStore(const AppStore&) = delete;

    // --- Records by id: none for an unknown one ---
    Ref<Job> job(const QString& id) const;
    Ref<Customer> customer(const QString& id) const;
    Ref<Device> device(const QString& id) const;
    Ref<PriceItem> item(const std::optional<QString>& id) const;
    template <class T> Ref<T> find(const QString& id) const; // any other: find<Sale>(id)
    // The record as it stands now; none when it has gone.
    template <class T> Ref<T> stored(const Ref<T>& record) const;
    SearchIndex& search() const { return *searchIndex; } // finds records while somebody types

    // --- Changing: store/editing.cpp ---
    // One change of the shop's data, made of as many operations as it takes. It begins only where the data
    // may be changed, else it throws ShopError; an error within it leaves everything as it was. The listeners
    // hear of it once, at its end. Each operation is an edit of its own, or a part of the one around it.
    class Edit {
    public:
        explicit Edit(AppStore& shop, EditOptions options = {});
        ~Edit() noexcept(false); // listeners may throw
        Edit(const Edit&) = delete;

    private:
        AppStore& shop;
        const int errorsBefore = std::uncaught_exceptions();
        bool outermost = false;
    };
    // Within an edit: the record to write to. The same one for the whole edit, and for every Ref that the
    // edit hands out from now on. A record that is no longer stored gives a copy that nobody sees.
    template <class T> T& change(const Ref<T>& record);
    template <class T> Ref<T> add(T record);
    // In the place of the record with its id, else as a new one.
    template <class T> Ref<T> put(T record);
    static void touch(Job& job) { job.updatedAt = Time::now(); }
    bool isEditing() const { return editing.has_value(); }

    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) const;
    void changed();                // the shop's data changed: edits say so by themselves
    void saveQuietly();            // something changed that isn't the shop's data
    void log(const QString& text); // a translated line of the activity log; neither tells nor saves
    void logMessage(Ref<Job> job, const QString& what, const QString& channel);
    QString actor() const; // who does what is done now

    // --- Saving: store/saving.cpp ---
    Task<bool> flush(); // true when everything is on the disk
    Task<> resume();    // the program is shown again
    Task<> close();     // the program ends
    std::optional<Time> savedAt() const { return lastChange; }
    QString lastError() const; // of loading or saving
    void setLastError(const QString& text);
    int saveFailures() const { return failures; }   // tells a new failure from the one before
    bool savingFails() const { return saveFailed; } // until a save succeeds
    std::string toJson(WriteOptions options = {}) const;

    // A data file that could not be read was set aside, and the shop has neither been restored nor begun
    // anew: what is missing here must not count as deleted elsewhere.
    bool dataWasLost() const { return lostData; }
    void startAfresh(); // the user goes on without the lost data, or it has come from elsewhere
    void expectData();  // what is here isn't the shop's data, which another computer will send

    // --- One writer: store/lock.cpp ---
    struct LockHolder {
        QString device;
        Time since;
    };
    bool lockedOut() const { return otherHolds; }        // another computer has the data open
    bool changedElsewhere() const { return otherWrote; } // another computer has written the data
    bool readOnly() const { return otherHolds || otherWrote; }
    std::optional<LockHolder> lockHolder() const { return holder; }
    Task<> checkLock();
    Task<> lookAfter(); // each minute: keeps the lock, and tries again what could not be saved
    Task<> takeOver();
    // Reads the data again. What wasn't saved here is first kept in a backup in the given folder, whose
    // path is returned.
    Task<std::optional<QString>> reload(std::optional<QString> keepUnsavedIn = {});

    // --- This computer and its files ---
    QString folder() const { return home; }
    QString dataPath() const;
    QString deviceName() const { return computer; }
    QString deviceId() const { return computerId; }
    DataFileCompany* company = nullptr;           // does its part whenever the data file is written
    QString companysMark() const { return mark; } // what it stored in the file that was read
    MemberConnection* memberClient = nullptr;     // on every computer of a shop but the main one

    // --- Pictures and other files: store/media.cpp ---
    QString mediaDir() const;
    QString mediaFile(const QString& name) const; // its path, always inside the media folder
    Task<> setLogo(QByteArray image, QString extension, double aspect);
    void removeLogo();
    std::optional<QString> logo() const;
    Task<> addPhoto(Ref<Job> job, QByteArray image, QString extension, QString caption = {});
    void removePhoto(Ref<Job> job, const JobPhoto& photo);
    Task<> setSignature(Ref<Job> job, QByteArray png, bool collection);

    // --- Document numbers: store/numbering.cpp ---
    QString issueNumber(NumberKind kind, Time at = Time::now());
    int takeCounter(NumberKind kind);
    QString formatNumber(NumberKind kind, int number, Time at) const;
    static bool isTempNumber(const QString& number); // T-1A2B-1, as MemberConnection gives them
    bool setNextNumber(const QString& kind, int number);
    bool canUseMain() const;
    void requireMain() const; // throws MainUnavailable

    // --- Staff: store/staff.cpp ---
    std::optional<QString> signedIn; // on this computer, until the program ends
    bool lockEnabled() const;
    bool locked() const { return lockEnabled() && !signedIn; }
    bool can(Permission permission) const;
    bool isOwner() const;
    const StaffProfile* profileOf(const std::optional<QString>& name) const;
    QString defaultTechnicianNow() const;
    Task<bool> signIn(QString name, QString pin);
    void signOut();
    Task<bool> checkPin(QString name, QString pin);
    Time::Span pinWait(const QString& name) const;
    Task<> setPin(QString name, QString pin); // an empty one removes it
    Task<QString> createRecoveryCode();
    Task<bool> checkRecoveryCode(QString typed);
    Time::Span recoveryWait() const;

    // --- Backups: store/backups.cpp, store/restore.cpp ---
    struct BackupOptions {
        bool force = false;   // count it as a backup although the data is read-only here
        bool record = true;   // count it as the shop's last backup
        bool secrets = false; // with passwords, keys and unlock codes
    };
    Task<> exportBackup(QString path, BackupOptions options);
    Task<> exportBackup(QString path) { return exportBackup(std::move(path), {}); }
    Task<QString> safetyCopy(QString folder);
    Task<> importBackup(QString path);
    Task<> importJson(QByteArray text);
    struct Origin {
        QString id, name;
    };
    static Task<std::optional<Origin>> backupOrigin(QString path);
    static Task<std::optional<Time>> backupSavedAt(QString path);
    static constexpr qint64 maxBackupBytes = 4'294'967'296;
    bool hasRealDocuments() const;
    bool backupDue() const;
    std::optional<Time> lastAnyBackupAt() const;
    void noteAutoBackup(Time at, bool copyMissed);
    void noteFailedAutoBackup(const QString& error);
    QString autoBackupError() const { return backupError; }
    bool copyMissed() const; // of the last backup, where a second copy is wanted

    // --- Jobs: store/jobs.cpp ---
    Ref<Job> createJob(const QString& customerId, const QString& deviceId, const QString& problem,
                       std::optional<QString> technician = {});
    void setStatus(Ref<Job> job, JobStatus status);
    void forgetUnlock(Ref<Job> job);
    void approveQuote(Ref<Job> job);
    void declineQuote(Ref<Job> job, bool chargeDiagnosis);
    void markQuoteSent(Ref<Job> job);
    void handOver(Ref<Job> job, std::optional<Payment> payment = {});
    void shipBack(Ref<Job> job, std::optional<Payment> payment, const QString& tracking);
    void markByPost(Ref<Job> job, const QString& returnAddress, const QString& inboundTracking);
    void setPickup(Ref<Job> job, Time at);
    void takeJob(Ref<Job> job);
    void addNote(Ref<Job> job, const QString& text, bool internal);
    bool deleteJob(Ref<Job> job); // false when it must stay for the books
    JobCounts jobCounts() const;

    // --- Lines and their stock: store/job_lines.cpp ---
    double priceForJob(Ref<Job> job, double price) const;
    bool addLine(Ref<Job> job, const LineItem& line);
    void removeLine(Ref<Job> job, const LineItem& line);
    void restoreLine(Ref<Job> job, const LineItem& line, int index);
    void changeLine(Ref<Job> job, const LineItem& line, const LineItem& edited);
    std::optional<LineItem> addItemToJob(Ref<Job> job, Ref<PriceItem> item);
    void addCallout(Ref<Job> job, bool callout, double distance);
    bool isDiscount(Ref<Job> job, const LineItem& line) const;
    void adjustStock(const std::optional<QString>& itemId, double by);

    // --- Readings, checks and scans, warranty: store/readings.cpp, store/checks.cpp, store/warranty.cpp ---
    void addReading(Ref<Job> job, const BoardReading& reading);
    void removeReading(Ref<Job> job, const BoardReading& reading);
    void markGood(Ref<Job> job, const BoardReading& reading, bool good);
    void reloadChecklist(Ref<Job> job);
    void applyScan(Ref<Job> job, const ScanResult& scan);
    void applyProfileToDevice(Ref<Device> device, const OrderedMap<QString>& profile);
    std::optional<Time> warrantyEnd(Ref<Job> job) const;
    Ref<Job> warrantyJobFor(const QString& deviceId, const QString& excludeJobId = {}) const;

    // --- Customers and devices: store/customers.cpp ---
    Records<Device> devicesOf(const QString& customerId) const;
    Records<Customer> customersSorted() const;
    Records<Job> jobsOfCustomer(const QString& customerId) const;
    Records<Job> jobsOfDevice(const QString& deviceId) const;
    Records<Job> jobsByUpdated() const;
    std::optional<int> latestScore(const QString& deviceId) const;
    Records<Customer> similarCustomers(const Customer& customer) const;
    Ref<Customer> upsertCustomer(Customer customer);
    Ref<Device> upsertDevice(Device device);
    void addCustomers(const Records<Customer>& added);
    bool deleteCustomer(Ref<Customer> customer);
    void anonymiseCustomer(Ref<Customer> customer);
    bool deleteDevice(Ref<Device> device);

    // --- Calendar, hours, notes and manuals: store/planning.cpp, store/hours.cpp, store/manuals.cpp ---
    Ref<Appointment> addAppointment(Time at, const QString& customerId, std::optional<QString> deviceId,
                                    int minutes, const QString& reason);
    void cancelAppointment(Ref<Appointment> appointment);
    Ref<Job> startJobFromAppointment(Ref<Appointment> appointment);
    Records<Appointment> upcomingAppointments(Time now = Time::now()) const;
    Ref<SelfCheckIn> addSelfCheckIn(SelfCheckIn checkIn);
    Records<SelfCheckIn> waitingSelfCheckIns() const;
    Ref<Job> confirmSelfCheckIn(Ref<SelfCheckIn> checkIn);
    void dismissSelfCheckIn(Ref<SelfCheckIn> checkIn);
    Ref<TimeEntry> openTimeEntry(const QString& person) const;
    Ref<TimeEntry> clockIn(const QString& person);
    Ref<TimeEntry> clockOut(const QString& person);
    void saveTimeEntry(Ref<TimeEntry> entry, std::optional<Time> end, const QString& note, Time start);
    void deleteTimeEntry(Ref<TimeEntry> entry);
    OrderedMap<Time::Span> hoursByPerson(Time from, Time to) const;
    Ref<TodayNote> addTodayNote(const QString& text, Time at);
    void toggleTodayNote(Ref<TodayNote> note);
    void removeTodayNote(Ref<TodayNote> note);
    Records<ManualEntry> manualsFor(const Device& device) const;
    Task<Ref<ManualEntry>> addManualFile(QByteArray bytes, QString extension, QString brand, QString model,
                                         QString title);
    Ref<ManualEntry> addManualLink(const QString& address, const QString& brand, const QString& model,
                                   const QString& title);
    void deleteManual(Ref<ManualEntry> manual);
    QString ensureDisplayToken(); // the secret part of the address of the customers' pages

    // --- Invoices and payments: store/invoices.cpp, store/payments.cpp ---
    QString issueInvoice(Ref<Job> job);
    void addPayment(Ref<Job> job, const Payment& payment);
    void removePayment(Ref<Job> job, const Payment& payment);
    void giveBack(Ref<Job> job, const QString& method); // what was paid too much
    double cashRoundingFor(Ref<Job> job, const QString& method, double amount) const;
    std::optional<Payment> payWithCredit(Ref<Job> job, double amount);
    bool isCashMethod(const QString& method) const;
    double inHand(const QString& method, double amount) const; // cash in whole coins, all else in cents
    bool isCreditMethod(const QString& method) const;
    bool isGiftCardMethod(const QString& method) const;
    bool isVoucherMethod(const QString& method) const; // customer credit or a gift card
    Ref<CombinedInvoice> issueCombinedInvoice(const QString& customerId, const Records<Job>& jobs);
    void payCombined(Ref<CombinedInvoice> invoice, Time at, const QString& method, const QString& note,
                     double amount);
    Records<Job> invoiceableJobs(const QString& customerId) const;
    Records<CombinedInvoice> invoicesOfCustomer(const QString& customerId) const;
    Ref<CombinedInvoice> combinedInvoice(const std::optional<QString>& id) const;
    Records<Job> jobsOfInvoice(const CombinedInvoice& invoice) const;
    Records<Job> liveJobsOfInvoice(const CombinedInvoice& invoice) const;
    double invoiceTotal(const CombinedInvoice& invoice) const;
    double invoiceBalance(const CombinedInvoice& invoice) const;
    Records<Job> unpaidJobs() const;
    double outstanding() const;
    double owedToCustomers() const;

    // --- Credit notes: store/credit_notes.cpp ---
    CreditNote creditSale(Ref<Sale> sale, const CreditRequest& request);
    CreditNote creditJob(Ref<Job> job, const CreditRequest& request);
    double creditableQty(Ref<Job> job, int line) const;
    double creditableAmount(Ref<Job> job) const;
    // What is handed over when so much is due, after earlier refunds of the same sale.
    double refundOf(double due, const QString& method, double hasReceived = 0) const;
    QString nextCreditNoteNumber();

    // --- Points and gift cards: store/loyalty.cpp ---
    double pointsFor(double amount) const;
    double redeemPoints(Ref<Customer> customer); // the credit added
    Ref<GiftCard> sellGiftCard(const QString& method, double amount);
    Ref<GiftCard> giftCardByCode(const QString& code) const;
    std::optional<Payment> payWithGiftCard(Ref<Job> job, const QString& code);

    // --- The counter and the day: store/sales.cpp, store/cash_ups.cpp ---
    struct SaleOptions {
        std::optional<QString> customerId = {};
        bool marginScheme = false;
        std::optional<double> tendered = {};
    };
    Ref<Sale> createSale(const QList<LineItem>& lines, const QString& method, const SaleOptions& options);
    Ref<Sale> createSale(const QList<LineItem>& lines, const QString& method) {
        return createSale(lines, method, {});
    }
    Ref<CashUp> cashUpFor(Time day) const;
    Ref<CashUp> closeDay(Time day, std::optional<double> countedCash, const QString& note);

    // --- Price list and stock: store/stock.cpp ---
    Ref<PriceItem> itemByCode(const QString& code) const;
    Records<PriceItem> itemsSorted() const;
    Records<PriceItem> lowStock() const;
    void addPriceItems(const Records<PriceItem>& added);
    Ref<PriceItem> upsertItem(PriceItem item);
    void deleteItem(Ref<PriceItem> item);
    void applyStocktake(const QList<std::pair<Ref<PriceItem>, int>>& counted);

    // --- Purchases and orders: store/purchases.cpp, store/orders.cpp ---
    QStringList supplierNames() const;
    Records<Purchase> purchasesByDate() const;
    Records<PurchaseOrder> ordersByDate() const;
    PurchaseOrder newOrder(const QString& supplier = {}); // not stored yet
    Ref<PurchaseOrder> saveOrder(PurchaseOrder order);
    void markOrderSent(Ref<PurchaseOrder> order);
    void cancelOrder(Ref<PurchaseOrder> order);
    void deleteOrder(Ref<PurchaseOrder> order);
    void setExpected(Ref<PurchaseOrder> order, std::optional<Time> at);
    Ref<Purchase> receiveOrder(Ref<PurchaseOrder> order, const QMap<int, int>& received,
                               const QString& reference);
    int onOrder(const QString& itemId) const;
    Records<PurchaseOrder> draftOrdersForLowStock();
    Ref<Purchase> savePurchase(Purchase purchase, Ref<Purchase> replacing = {});
    Ref<Purchase> duplicateOf(const Purchase& purchase) const;
    Task<QString> saveReceiptFile(QByteArray bytes, QString extension);
    void deletePurchase(Ref<Purchase> purchase);

    // --- Second-hand devices: store/used_devices.cpp ---
    Ref<UsedDevice> buyInDevice(Ref<Device> device, const QString& idDocument, const QString& method,
                                Ref<Customer> seller, double askingPrice, double price);
    // The same with the seller and the device, known or new, and the seller's signature: all of it or
    // nothing.
    struct BuyIn {
        Customer seller;
        Device device;
        QString idDocument, method;
        double price = 0, askingPrice = 0;
    };
    Task<Ref<UsedDevice>> buyInSigned(BuyIn bought, QByteArray signature);
    Ref<Sale> sellUsedDevice(Ref<UsedDevice> used, const QString& method, double price);

    // --- Erasing: store/erasing.cpp ---
    void clearAll();
    void resetAll();
    void removeDemoData();
    void resetCounters();
    bool hasDemoData() const;

private:
    explicit AppStore(const QString& folder);

    // --- Shared steps of the operations: store/store.cpp ---
    // The record as it stands now, or the given one when it has gone.
    template <class T> Ref<T> storedOrGiven(const Ref<T>& record) const;
    template <class T> std::optional<size_t> placeOf(const Ref<T>& record) const;
    // False when there was nothing to remove.
    template <class T> bool erase(const Ref<T>& record);
    // The program's own line on a job's timeline.
    void systemNote(Job& job, const QString& text) const;
    QString authorFor(const Job& job) const;
    void tell();                                    // listeners first, then a save a little later
    static QString plainCode(const QString& typed); // upper case, A-Z and 0-9 only
    void refuseWhenReadOnly() const;                // throws ShopError

    // --- Loading and saving ---
    Task<> load();
    Task<> setAside(QString problem);
    void noteMissingFile();
    void apply(ShopDocument&& document);
    ShopDocument document() const; // for another thread: records are never written in place
    Task<> writeNow();
    Task<> writeAll();
    Task<> writeOnce();
    Task<QString> keepUnsaved(QString folder);
    void reportFailedSave(const QString& problem);
    QString lostMarkPath() const;

    // --- One writer ---
    Task<bool> endLockOut();
    // Another run of the program that holds the data now.
    static std::optional<LockHolder> otherHolder(const QString& lockPath, const QString& session);
    void lockOut(LockHolder by);
    Task<> writeLock(QString since, bool takingOver = false);
    Task<> releaseLock();
    QString lockPath() const;

    // --- Restoring ---
    Task<ShopDocument> unpacked(std::function<ShopDocument()> unpack);
    void takeOverBackup(ShopDocument&& document);
    struct MediaSwap;
    Task<> takeOverBackup(std::shared_ptr<MediaSwap> media, ShopDocument& document);
    Task<> writeBackup(QString path, BackupOptions options);
    void tidyAfterCrash();
    Task<> removeFolders(QStringList names);

    // --- Media ---
    Task<QString> saveMedia(QByteArray bytes, QString prefix, QString extension);
    void deleteMedia(const QStringList& names); // once it is saved that no record names them
    void discard(const QString& media);         // what no record has ever named
    void removeUnusedMedia();
    // While it lives no media file is removed: a backup lists them, or they change places.
    class MediaStay {
    public:
        explicit MediaStay(AppStore& store);
        ~MediaStay();
        MediaStay(const MediaStay&) = delete;

    private:
        AppStore& store;
    };

    // --- Staff ---
    struct Tries {
        int wrong = 0;
        std::optional<Time> blockedUntil;
    };
    Time::Span waitOf(const QString& key) const;
    void countTry(const QString& key, std::chrono::seconds (*waitAfter)(int wrong));

    // --- Used by several topics ---
    void removeJobs(const std::function<bool(const Job&)>& which);
    DeviceType typeOfDevice(const QString& deviceId) const; // other for an unknown one
    static QString phoneKey(const QString& phone);          // equal for two ways to write one number
    void checkHandOver(const Job& job, const std::optional<Payment>& payment) const; // throws MainUnavailable
    // A line for a fee of the settings, in the job's own prices.
    LineItem feeLine(const Ref<Job>& job, const QString& description, double fee, double qty = 1) const;
    void moveStock(const std::optional<QString>& itemId, double by);
    void moveStockOfLines(const Job& job, int sign);
    void returnStock(Job& job);
    void takeStock(Job& job);
    void shareOverpaid(const CombinedInvoice& invoice);
    void movePaid(const Ref<Job>& from, const Ref<Job>& to);
    void addCredit(const Ref<Customer>& customer, double amount); // less when it is negative
    void addBalance(const Ref<GiftCard>& card, double amount);
    static void refuseExpired(const GiftCard& card);
    void refuseVoucher(const QString& method) const; // where nobody's balance would drop
    void takeBackUsedDevice(const Sale& sale);
    // What every new credit note does: its number, the customer's credit, the gift card and the stock.
    void bookCreditNote(CreditNote& note, const Ref<Customer>& customer, const Ref<GiftCard>& card);
    double addPoints(const std::optional<QString>& customerId, double points); // the change: never below 0
    double pointsGivenFor(const Payment& payment) const; // less than 0 when it took some back
    double pointsGivenFor(const Job& job) const;
    QString newGiftCode() const;
    Ref<ManualEntry> addManual(ManualEntry manual);
    void purchaseStock(const Purchase& purchase, int sign); // +1: the goods come in, -1: they never came
    void removePurchase(const Ref<Purchase>& purchase, const std::optional<QString>& photoKept);
    void removeSampleSales(const QSet<QString>& sample);
    void removeSamplePeople(const QSet<QString>& sample);

    // The edit that goes on now.
    struct Editing {
        // Copies that this edit has made and may write to, by the record that they replace and by themselves.
        struct Copy {
            std::shared_ptr<const void> replaced; // kept, so that nothing else gets its address
            std::shared_ptr<void> record;
        };
        std::unordered_map<const void*, Copy> copies;
        QStringList media; // to be deleted at its end
        bool quietly = true, news = false, failed = false;
        // The way back
        ShopData data;
        std::optional<Time> lastChange;
        std::optional<QString> signedIn;
        bool lostData;
    };
    void endEdit();
    bool differsFrom(const ShopData& before) const;
    template <class T> Ref<T> newCopy(const std::shared_ptr<const void>& replaced, T record);

    QString home, computer = "this computer", computerId;
    QString session = newId(); // names this run of the program
    mutable Notifier listeners;
    std::optional<Editing> editing;
    RecordIndexes indexes;

    std::optional<Time> lastChange;
    std::function<QString()> errorNow; // worded when it is read, in the language of that moment
    bool saveFailed = false, lostData = false;
    int failures = 0;
    QTimer saveTimer, lockTimer;
    bool otherHolds = false, otherWrote = false;
    bool unsaved = false; // something changed since the last write began
    bool endingLockOut = false;
    int lockRound = 0; // a newer check or take-over makes an older one's findings void
    std::optional<LockHolder> holder;
    std::shared_ptr<SignOfLife> life; // beside the lock that this program holds
    FileMark knownFile;               // the data file after our last read or write
    QString writeId;
    int writeCount = 0;
    QString mark;
    bool writing = false, writeAgain = false;

    QHash<QString, Tries> tries; // of PINs by name, and of the recovery code
    std::unique_ptr<SearchIndex> searchIndex;
    std::unique_ptr<AutoBackupRunner> autoBackups;
    QString backupError;
    bool secondCopyMissed = false;
    int backupsRunning = 0;
    QStringList leavingMedia; // deleted, but the data file still names them
    QStringList unusedMedia;  // to be removed when no backup runs
    Chain mediaTurns;         // of backups and restores: a backup has the data and the media of one state

    Gate writesDone;
    Background background{4}; // last: ends before the rest goes
};

// The shop that this program works for, to be read. It is changed by edit(…): see data/edit.h.
extern const AppStore* store;
// The same for what isn't an edit: saving, signing in and out, taking over, restoring, and what waits, such
// as storing a photo or setting a PIN. Those make their edit when their wait is over.
AppStore& shopKeeper();

template <class T> Ref<T> AppStore::find(const QString& id) const {
    if (id.isEmpty()) return {}; // a line without an article: nothing has to be looked for
    const auto place = std::get<IdIndex<T>>(indexes).placeOf(listOf<T>(), id);
    return place ? listOf<T>()[*place] : Ref<T>();
}

template <class T> std::optional<size_t> AppStore::placeOf(const Ref<T>& record) const {
    const Records<T>& all = listOf<T>();
    const auto place = std::get<IdIndex<T>>(indexes).placeOf(all, record->id);
    if (!place || all[*place] == record) return place;
    const auto itself = std::ranges::find(all, record); // another one has the same id
    return itself == all.end() ? place : size_t(itself - all.begin());
}

template <class T> Ref<T> AppStore::stored(const Ref<T>& record) const {
    const auto place = record ? placeOf(record) : std::nullopt;
    return place ? listOf<T>()[*place] : Ref<T>();
}

template <class T> Ref<T> AppStore::storedOrGiven(const Ref<T>& record) const {
    if (const Ref<T> own = stored(record)) return own;
    if (!editing) return record;
    const auto copy = editing->copies.find(record.get());
    return copy == editing->copies.end() ? record : std::static_pointer_cast<const T>(copy->second.record);
}

template <class T> Ref<T> AppStore::newCopy(const std::shared_ptr<const void>& replaced, T record) {
    if (!editing) throw std::logic_error("the shop's records change in an edit only");
    const auto copy = std::make_shared<T>(std::move(record));
    editing->copies[copy.get()] = {{}, copy};
    if (replaced) editing->copies[replaced.get()] = {replaced, copy};
    return copy;
}

template <class T> T& AppStore::change(const Ref<T>& record) {
    if (!record) throw std::logic_error("there is no record to change");
    Ref<T> own = storedOrGiven(record);
    if (!editing || !editing->copies.contains(own.get())) {
        const auto place = placeOf(own);
        own = newCopy<T>(own, *own);
        if (place) listOf<T>()[*place] = own;
    }
    return *std::static_pointer_cast<T>(editing->copies.at(own.get()).record);
}

template <class T> Ref<T> AppStore::add(T record) {
    return listOf<T>().emplace_back(newCopy<T>({}, std::move(record)));
}

template <class T> Ref<T> AppStore::put(T record) {
    const Ref<T> added = newCopy<T>({}, std::move(record));
    if (const auto place = placeOf(added))
        listOf<T>()[*place] = added;
    else
        listOf<T>().push_back(added);
    return added;
}

template <class T> bool AppStore::erase(const Ref<T>& record) {
    const auto place = record ? placeOf(record) : std::nullopt;
    if (place) listOf<T>().erase(listOf<T>().begin() + ptrdiff_t(*place));
    return place.has_value();
}
