/*
 * Opens the check-in page, runs its frame and looks after its draft and its closing; the sections
 * themselves are built in other files. Changes to the form arrive in edited(), which redraws and,
 * on a page opened for nobody in particular, starts a short timer that writes the draft. Leaving
 * goes through mayLeave(), which asks when something would be lost. Once endDraft() has run,
 * neither the timer nor the destructor may write the draft again.
 */
#include "ui/checkin/check_in_page.h"
#include "l10n/l10n.h"
#include "ui/checkin/check_in_draft.h"
#include "ui/kit/controls.h"
#include "ui/kit/keys.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/switches.h"
#include "ui/shop/quitting.h"

#include <QCoreApplication>
#include <QScopeGuard>

static constexpr int pageWidth = 760;
static const QKeySequence signKeys(Qt::CTRL | Qt::Key_Return),
    saveKeys(Qt::CTRL | Qt::SHIFT | Qt::Key_Return);

// The ids are taken by value because the coroutine outlives the call, and references could dangle
// while it waits.
Task<std::optional<NewJob>> showCheckIn(QString customerId, QString deviceId) {
    static bool generalIsOpen = false;
    const bool isGeneral = customerId.isEmpty() && deviceId.isEmpty();
    // Only the general page is limited to one at a time; pages for a given customer or device can
    // open beside it. A second call returns before the guard exists, so it can't reset the flag of
    // the page that is open.
    if (isGeneral && std::exchange(generalIsOpen, true)) co_return std::nullopt;
    const auto closed = qScopeGuard([isGeneral] {
        if (isGeneral) generalIsOpen = false;
    });
    const auto page = [=](LeaveWith<NewJob> leave) { return view<CheckInPage>(customerId, deviceId, leave); };
    const auto made = co_await ask<NewJob>(page, {.kind = LayerKind::page});
    co_return made;
}

CheckInPage::CheckInPage(const QString& customerId, const QString& deviceId, LeaveWith<NewJob> leave)
    : isGeneral(customerId.isEmpty() && deviceId.isEmpty())
    , form(CheckInDraft::startedFor(customerId, deviceId, kept), [this] { edited(); })
    , leave(std::move(leave)) {
    // The parameter of the same name has been moved from by now, hence this->.
    this->leave.ask([this] { return mayLeave(); });
    draftTimer.setSingleShot(true);
    draftTimer.setInterval(800);
    QObject::connect(&draftTimer, &QTimer::timeout, [this] { keepDraftNow(); });
    // Removed records go first, so that the search for duplicates and the redraw work on a form
    // that fits the store.
    follow(*store, [this] {
        dropRemoved();
        findDuplicates();
        refresh();
    });
    follow(aboutToQuit(), [this] {
        // A running timer means that the latest changes aren't written yet, and after quitting it
        // would not fire.
        if (draftTimer.isActive()) keepDraftNow();
    });
    findDuplicates();
    focusNextToFill();
}

// Catches a page that goes away without having been closed or finished, with changes the timer may
// not have written. After endDraft() it must stay silent, or a discarded draft would come back.
// The store itself can be gone by then.
CheckInPage::~CheckInPage() {
    if (!isGeneral || draftEnded || !form->isWorthKeeping() || !store) return;
    keepDraft(*form);
}

// --- What stands there ---

Element CheckInPage::build() {
    const int side = isWide() ? 0 : 16;
    const auto sections = column({customerSection(), deviceSection(), problemSection(), handedInSection(),
                                  unlockSection(), photoSection()});
    const auto content = column({Line(sections).gap(14).upTo(pageWidth)}).across(Across::center);
    const auto whole = scroll(Line(content).padding({side, 18, side, 40})).with(scroller);
    return withKeys(
        {{signKeys, [this] { start(finish(true)); }}, {saveKeys, [this] { start(finish(false)); }}},
        fullPage({.title = tr("Check in a device"),
                  .close = [this] { start(close()); },
                  .body = column({draftNotice(side), filling(whole)}).gap(0),
                  .bottom = ending()}));
}

// Above what scrolls: the page opens at the next field to fill, and whose check-in it is must be seen.
Element CheckInPage::draftNotice(int side) {
    if (!kept) return {};
    // Only takes the notice away. The entries stay, unlike with "Start fresh".
    const auto dismiss = [this] { kept.reset(), refresh(); };
    const auto notice = box(row({icon("history", 20, theme::lavender),
                                 text(tr("Continuing the check-in you started earlier.")).grow(),
                                 textButton(tr("Start fresh"), [this] { startFresh(); }),
                                 iconButton("close", tr("Close"), dismiss, theme::secondary)}))
                            .look({.fill = theme::at(0.14, theme::indigo),
                                   .border = theme::at(0.4, theme::indigo),
                                   .radius = 18})
                            .padding({16, 4, 6, 4});
    return column({column({notice}).upTo(pageWidth)}).across(Across::center).padding({side, 12, side, 12});
}

Element CheckInPage::ending() {
    const auto print = form.tick(tr("Print receipt and label"), &CheckInDraft::print);
    const auto save = outlinedButton(tr("Save without signature"), [this] { return finish(false); })
                          .tip(saveKeys.toString(QKeySequence::NativeText))
                          .enabled(!busy);
    const auto sign = filledButton(
                          tr("Customer signs and finish"), [this] { return finish(true); }, "draw")
                          .tip(signKeys.toString(QKeySequence::NativeText))
                          .enabled(!busy);
    const auto missing = when(!error.isEmpty(), [&] { return problem(error).weight(theme::semibold); });
    const auto all = column({missing, wrap({print, wrap({save, sign}).gap(12, 8).along(Along::end).grow()})});
    return column({Line(all).gap(10).upTo(pageWidth)}).across(Across::center);
}

// --- Editing ---

void CheckInPage::focusNextToFill() {
    if (form->customerId.isEmpty() && !form->newCustomer) return search.focus();
    if (form->customerId.isEmpty() && form->name.isEmpty()) return form.focus(&CheckInDraft::name);
    const bool unnamed = form->brand.isEmpty() && form->model.isEmpty();
    form.focus(form->newDevice && unnamed ? &CheckInDraft::model : &CheckInDraft::problem);
}

Field CheckInPage::needed(const QString& label, QString CheckInDraft::*at) {
    return form.input(label, at).onChange([this](const QString&) { error.clear(); });
}

void CheckInPage::edited() {
    refresh();
    // Each change starts the 800 ms again: with changes at 0 and 500 ms, the draft is written
    // once, at 1300 ms.
    if (isGeneral && !draftEnded) draftTimer.start();
}

// When everything has been cleared again, the older draft has to go as well, or the next page
// would bring it back.
void CheckInPage::keepDraftNow() { form->isWorthKeeping() ? keepDraft(*form) : forgetDraft(); }

void CheckInPage::endDraft() {
    // Set before the draft is removed, so that a later change or the destructor doesn't write it
    // anew.
    draftEnded = true;
    draftTimer.stop();
    // The kept draft belongs to the general page; one opened for a customer or device leaves it
    // alone.
    if (isGeneral) forgetDraft();
}

void CheckInPage::startFresh() {
    form.change([](CheckInDraft& now) { now.startFresh(); });
    // Search text, passcode and photos live outside the form, so resetting the form doesn't reach
    // them.
    search.clear(), typedPasscode.clear(), photos.clear();
    kept.reset();
    error.clear();
    draftTimer.stop();
    forgetDraft();
    searchAgain();
}

// Another computer has removed the customer or the device.
void CheckInPage::dropRemoved() {
    if (!form->customerId.isEmpty() && !store->customer(form->customerId))
        form.change([](CheckInDraft& now) { now.dropCustomer(); });
    if (!form->deviceId.isEmpty() && !store->device(form->deviceId)) form.set(&CheckInDraft::deviceId, {});
}

// --- Leaving ---

// Someone who opened the page for a customer or device has only entered what came after.
bool CheckInPage::isDirty() const {
    // Passcode, photos and pattern are asked for one by one, because isWorthKeeping() and
    // hasWords() know nothing of them.
    return (isGeneral && form->isWorthKeeping()) || form->hasWords() || !typedPasscode.isBlank() ||
           !photos.isEmpty() || !form->pattern.isEmpty();
}

Task<> CheckInPage::close() {
    if (!co_await mayLeave()) co_return;
    // Needed for a page that was left without a question. After a confirmed discard the draft is
    // gone already and this changes nothing.
    endDraft();
    leave();
}

Task<bool> CheckInPage::mayLeave() {
    // Refuses without asking, since discarding makes no sense while the job is being made.
    if (busy) co_return false; // the job is about to be there
    if (!isDirty()) co_return true;
    const bool discard = co_await shown(
        confirm({.title = tr("Discard this check-in?"),
                 .message = tr("What you entered is lost. Nothing is saved until the check-in is finished."),
                 .confirmLabel = tr("Discard"),
                 .cancelLabel = tr("Keep editing"),
                 .destructive = true}));
    if (discard) endDraft();
    co_return discard;
}
