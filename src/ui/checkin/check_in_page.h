#pragma once

#include "data/store.h"
#include "ui/checkin/check_in.h"
#include "ui/checkin/check_in_draft.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"
#include "ui/shared/picking.h"

#include <QTimer>

inline constexpr PairShape narrowPair{.from = 420, .below = 12};

// Takes a device in: six sections on one page, and at its end the customer's signature.
//
// Opened for nobody in particular, it keeps a draft, from which the next page goes on when this one was
// interrupted.
class CheckInPage : public View {
public:
    CheckInPage(const QString& customerId, const QString& deviceId, LeaveWith<NewJob> leave);
    ~CheckInPage() override;

private:
    Element build() override;
    Element draftNotice(int side);
    Element ending();

    // --- Customer: customer_section.cpp ---
    Element customerSection();
    Element chosenCustomer(const Customer& customer);
    Element customerSearch();
    Element newCustomer();
    Element possibleDuplicates();
    void findDuplicates();
    void pickCustomer(const QString& id);
    void startNewCustomer();
    void searchAgain();

    // --- Device: device_section.cpp ---
    Element deviceSection();
    Element ownedDevices();
    Element newDevice();
    Element moreAboutDevice();
    Element warrantyNotice();
    void pickDevice(const QString& id);

    // --- What is wrong, handed in, unlocking, photos: job_sections.cpp ---
    Element problemSection();
    Element technicianChoice();
    Element handedInSection();
    Element chips(const QString& what, const QStringList& labels, QStringList CheckInDraft::*chosen);
    Element unlockSection();
    Element passcode();
    Element pattern();
    Element photoSection();
    Element thumbnail(const Photo& photo);
    Task<> addPhotos();

    // --- The end: finishing.cpp ---
    void say(const QString& whatIsMissing);
    bool isComplete(); // else says what is missing and leads there
    Task<> finish(bool withSignature);
    QString createJob(bool isSigned);
    QString addCustomer(AppStore& shop) const;
    QString addDevice(AppStore& shop, const QString& customerId) const;

    // --- Editing ---
    Field needed(const QString& label, QString CheckInDraft::*at); // editing it takes the error away
    void focusNextToFill();
    void edited();
    void dropRemoved();
    bool isDirty() const;
    void keepDraftNow();
    void endDraft();
    void startFresh();
    Task<> close();
    Task<bool> mayLeave();

    const bool isGeneral; // opened for nobody in particular
    std::optional<CheckInDraft> kept = isGeneral ? keptDraft() : std::nullopt; // what it goes on from
    Form<CheckInDraft> form;
    FieldText search, typedPasscode;
    QList<Photo> photos;
    LeaveWith<NewJob> leave;
    QStringList duplicates; // ids of customers
    QString error;
    Scroller scroller;
    Focus firstDevice;
    QTimer draftTimer;
    bool draftEnded = false, typeIsChosen = false, passcodeShown = false, pickingPhotos = false, busy = false;
};
