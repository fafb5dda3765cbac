#pragma once

#include "models/choices.h"
#include "models/json_object_text.h"
#include "models/ordered_map.h"
#include "models/regions.h"
#include "models/staff_profile.h"
#include "util/time.h"

#include <QStringList>
#include <optional>

struct Customer;

// A view of the reports page, saved under a name; the choices are the names of the page's options.
struct SavedReportView {
    QString name, by, measure, period;

    template <class V> void fields(V& v);
};

// Every shop-wide setting. The store holds the one instance, and replaces it when another computer of the
// shop sends newer settings: read it anew after every wait.
struct AppSettings {
    // The shop
    QString businessName, address, city, phone, email, website;
    QString registrationNo;
    QString logoFile;        // in the media folder; empty without a logo
    double logoAspect = 1.0; // width by height
    QString reviewUrl;       // as typed; documents print reviewLink()

    // Country, money and notation
    QString countryCode, countryName; // empty until a country is chosen
    QString currency = "EUR", currencySymbol = "€";
    int currencyDecimals = 2; // 0 to 3
    bool symbolBefore = false;
    NumberStyle numberStyle = NumberStyle::dotComma;
    DateStyle dateStyle = DateStyle::dmyDot;
    bool clock24 = true;
    QString taxName = "VAT"; // English; shown through taxLabel()
    double taxRate = 0;      // percent
    bool pricesIncludeTax = true;
    QString registrationLabel = "VAT no."; // English; shown through registrationTitle()
    double cashRounding = 0;               // the step cash is rounded to; 0 is none
    bool miles = false;                    // else kilometres
    QString language, documentLanguage;    // empty: by country, and as the screens

    // Document numbers
    QString jobPrefix = "QM", invoicePrefix = "INV", receiptPrefix = "R", creditNotePrefix = "CN";
    int nextJobNumber = 1, nextInvoiceNumber = 1, nextReceiptNumber = 1, nextCreditNoteNumber = 1,
        nextOrderNumber = 1;
    QString creditNoteSeries; // "invoice", "own", or empty: by country

    // Jobs and terms
    int defaultWarrantyDays = 90, paymentTermsDays = 14;
    int quoteValidDays = 14; // 0: quotes don't expire
    QStringList intakeTerms = builtInIntakeTerms();
    QString reportTerms = builtInReportTerms();
    double minMarginPercent = 0; // a job below it gets a warning; 0 is none
    double depositAbove = 0;     // job total that asks for a deposit; 0 is never
    double depositPercent = 30;
    double calloutFee = 0, returnShippingFee = 0, diagnosisFee = 0;
    double mileageRate = 0; // per kilometre or mile

    // Payment
    QStringList paymentMethods = builtInPaymentMethods();
    QString cashMethod = "Cash", creditMethod = "Customer credit";
    QString paymentInfo, iban, bic;
    QString mobilePayName, mobilePayNumber;
    QString paymentLink;                     // with {amount} and {invoice} to fill in
    double loyaltyEvery = 0, pointValue = 0; // money for a point, and its worth; 0 turns points off
    double cashFloat = 0;
    double monthlyGoal = 0; // 0 is none

    // Printing
    LabelSize labelSize = LabelSize::brother62x29;
    ReceiptFormat receiptFormat = ReceiptFormat::roll80;

    // Staff
    QStringList technicians;
    QString defaultTechnician; // stands for whoever acts while nobody is signed in
    bool staffLock = false, timeClock = false;
    OrderedMap<StaffProfile> staff; // by the person's name
    QString recoveryHash, recoverySalt;

    // Messages and outside services
    OrderedMap<QString> messageTemplates; // by MessageKind; blank means the built-in text
    QString smtpHost, smtpUser, smtpPassword;
    int smtpPort = 587;
    QString smtpFrom;    // empty: smtpUser sends
    QString smsProvider; // "gatewayapi", "gatewayapi-eu", "twilio"; empty: the phone's own app
    QString smsKey, smsAccount, smsSender;
    QStringList smsAuto{"ready"}; // the MessageKinds sent by themselves, each once
    QString aiKey, aiModel = "claude-haiku-5-5";
    QString displayToken; // secret part of the customer pages' address

    // The program
    bool setupDone = false;
    bool largeText = false;
    bool startWithComputer = true;
    AutoBackup autoBackup = AutoBackup::daily;
    std::optional<Time> lastBackupAt, lastAutoBackupAt;
    bool gettingStartedDismissed = false, printedOnce = false;
    bool hideGetReady = false;   // set by older versions only
    QStringList demoIds;         // of the sample records, each once
    JsonObjectText checkInDraft; // the check-in page's unsaved form: an object
    QList<SavedReportView> reportViews;

    template <class V> void fields(V& v);

    // What follows from the settings
    bool creditNotesInInvoiceSeries() const;
    // By another series of documents for customers. Jobs and invoices may have one together.
    bool isPrefixTaken(QString AppSettings::*by, const QString& prefix) const;
    bool smsReady() const;
    bool emailReady() const;
    // Two texts are the same payment method when this gives the same name, whatever language they are in.
    QString methodName(const QString& method) const;
    double payable(double open) const;                // 0 for what is less than half the smallest coin
    QString methodLabel(const QString& method) const; // as shown: "Mobile payment" by its app's name
    QString appLanguage() const;
    QString documentLanguageFor(const Customer* customer = nullptr) const;
    QString registrationTitle() const;
    QString taxLabel() const;
    QString location() const;
    std::optional<QString> reviewLink() const; // none when it can't be printed
    bool reviewLinkTooLong() const;
    QString reportTermsText() const;

    void applyPreset(const CountryPreset& preset);
    void applyCurrency(const QString& code);
    // Puts default texts that the shop hasn't edited into the active language; true when one changed.
    bool localizeDefaults();

    static const QStringList& builtInPaymentMethods();
    static const QStringList& builtInIntakeTerms();
    static const QString& builtInReportTerms();

private:
    template <class V> void shopFields(V& v);
    template <class V> void localeFields(V& v);
    template <class V> void numberAndPaymentFields(V& v);
    template <class V> void programFields(V& v);
    template <class V> void termFields(V& v);
    template <class V> void serviceFields(V& v);
};
