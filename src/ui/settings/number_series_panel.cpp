/*
 * Lets the owner move the counters for jobs, invoices, receipts and credit notes forward. A
 * keystroke only marks its field as typed. Pressing Enter or leaving the field leads to commit,
 * which asks the store to move the counter and explains a refusal. Fields that are not being typed
 * in are filled from the settings at each build.
 */
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

#include <QApplication>
#include <array>

namespace {

// Ties a counter in the settings to its field. isTyped is true from the first change until commit,
// and during that time a rebuild leaves the text alone.
struct Series {
    const char* kind;
    NumberKind number;
    int AppSettings::*next;
    const char *label, *name;
    FieldText text = {};
    bool isTyped = false;
};

// A number counts when its field is left, not while it is typed: numbers can't be taken back.
class NumberSeriesPanel : public SettingsView {
public:
    NumberSeriesPanel() {
        // The signal comes for focus moves anywhere in the app, so the loop picks out the fields
        // that were changed and no longer have focus. focusWatch is the context object: once it is
        // destroyed, the connection ends and the callback can't reach a panel that is gone.
        QObject::connect(qApp, &QApplication::focusChanged, &focusWatch, [this] {
            for (Series& one : all)
                if (one.isTyped && !one.text.hasFocus()) perform([&] { commit(one); });
        });
    }

private:
    Element build() override {
        // With a shared series, credit notes have no counter of their own to set, so their field
        // is left out.
        const bool owner = store->isOwner(), shared = store->settings.creditNotesInInvoiceSeries();
        Elements fields;
        for (Series& one : all)
            if (!shared || one.number != NumberKind::creditNote) fields.push_back(numberField(one, owner));
        const auto share = [](bool on) {
            changeSettings([&](AppSettings& s) { s.creditNoteSeries = on ? "invoice" : "own"; },
                           {.byOwner = true});
        };
        return settingsPanel(
            tr("Number series"),
            {note(owner ? tr("Where the next job, invoice and receipt numbers continue. Only numbers not yet "
                             "used; changes are logged.")
                        : tr("Only the owner can change the number series.")),
             wrap(std::move(fields)).gap(12, 12),
             switchRow(tr("Credit notes use the invoice number series"),
                       tr("Romania: a storno invoice. Elsewhere credit notes usually have their own series."),
                       shared, share)
                 .enabled(owner)
                 .name("credit-note-series")});
    }

    Element numberField(Series& one, bool owner) {
        const int next = store->settings.*one.next;
        // Without this check, a redraw for some other reason would wipe out a half-typed number.
        if (!one.isTyped) one.text.set(QString::number(next));
        return field(tr(one.label), one.text)
            .help(store->formatNumber(one.number, next, Time::now()))
            .enabled(owner)
            .onChange([&one](const QString&) { one.isTyped = true; })
            .onSubmit([this, &one] { commit(one); })
            .name(one.name)
            .width(220);
    }

    // Enter commits first, and the loss of focus afterwards can ask again. Exchanging the flag
    // makes the second call return at once.
    void commit(Series& one) {
        if (!std::exchange(one.isTyped, false)) return;
        const int now = store->settings.*one.next;
        bool isNumber = false;
        const int wanted = one.text.trimmed().toInt(&isNumber);
        // Put back before the attempt, so a refused or unreadable entry does not stay in the
        // field. After a success, refresh fills in the new number.
        one.text.set(QString::number(now));
        const auto move = [&](AppStore& shop) { return shop.setNextNumber(one.kind, wanted); };
        // With the counter at 120, "120" changes nothing and gives no message, "150" is put to the
        // store, and "abc" goes straight to the message, which then names 120.
        if (isNumber && (wanted == now || edit(move, {.byOwner = true}))) return refresh();
        snack(tr("Numbers already used can't be issued again. Choose {n} or higher.", {{"n", now}}));
    }

    // The labels are only marked for translation here. numberField translates them when it draws.
    std::array<Series, 4> all{
        Series{"job", NumberKind::job, &AppSettings::nextJobNumber, trLater("Next job number"),
               "next-job-number"},
        Series{"invoice", NumberKind::invoice, &AppSettings::nextInvoiceNumber,
               trLater("Next invoice number"), "next-invoice-number"},
        Series{"receipt", NumberKind::receipt, &AppSettings::nextReceiptNumber,
               trLater("Next receipt number"), "next-receipt-number"},
        Series{"creditNote", NumberKind::creditNote, &AppSettings::nextCreditNoteNumber,
               trLater("Next credit note number"), "next-credit-note-number"},
    };
    QObject focusWatch; // the last member: gone first
};

} // namespace

Element numberSeriesPanel() { return view<NumberSeriesPanel>(); }
