#include "data/release_notes.h"

#include "l10n/l10n.h"

QList<ReleaseNotes> releaseNotes() {
    return {
        {"2.0.0",
         {tr("Put your payment link on invoices, reminders and messages, also as a QR code, and ask for a "
             "review when the customer collects."),
          tr("Send invoices, quotes and reports by email from the app, through your own mail account."),
          tr("Store credit, gift cards and loyalty points, with what you owe customers in one figure."),
          tr("Customer screens on the shop Wi-Fi: a pickup board, a counter screen and a self check-in "
             "form."),
          tr("Buy in used devices with the seller's signature and sell them again under the margin scheme."),
          tr("Book appointments, send reminders, and turn an appointment into a job when the customer "
             "arrives."),
          tr("Send text messages through GatewayAPI or Twilio. The ready to collect message can go out by "
             "itself."),
          tr("In EU and EEA countries, give a quote as the EU 30-day repair form in one click."),
          tr("A new app icon.")}},
        {"1.10.0",
         {tr("The board view is new: lines show every pad on a net, good-board values can be shown on the "
             "pins, and the net panel puts this board beside a good one."),
          tr("The Bench is a workspace: pick a job and work with the camera and the meter from one tool bar. "
             "The reading is large enough to read from the microscope."),
          tr("On Windows and Mac the camera and the meter can each open in a window of their own, for a "
             "second screen."),
          tr("Compare the live picture with a good board of the same model, and draw on a snapshot.")}},
        {"1.9.0",
         {tr("Import customers and stock from a CSV or Excel file, or paste them from a spreadsheet. The "
             "columns are matched for you and nothing already in the app is overwritten."),
          tr("Backups now run by themselves every day. Choose a second folder for a copy, such as a USB "
             "disk, in Settings."),
          tr("First steps on Today tick themselves as you set up the shop, check in a device, print, back up "
             "and bring in your customers.")}},
        {"1.8.0",
         {tr("A sidebar replaces the top menu, in the order a repair goes. Late, Waiting for customer and "
             "Ready to collect are one click away."),
          tr("Jobs shows the details of the selected job beside the list on wide windows. Click it again or "
             "press Enter to open it."),
          tr("New under Tools: Bench for your own jobs and readings, and Schematics for every board file, "
             "manual and link you saved."),
          tr("The shop network: several computers, tablets and phones work on the same data in the shop, "
             "with no internet needed."),
          tr("Stage colours are the same on every screen, and amounts are no longer coloured."),
          tr("Keyboard shortcuts for every page, and a menu bar on the Mac."),
          tr("Many small fixes on every page: clearer messages, confirmations before anything is lost, and "
             "better layouts on phones.")}},
        {"1.7.0",
         {tr("A new look: glass panels, a menu along the top and a tool bar on the left."),
          tr("Today starts with search and shows what needs you now, with Call, Message and Remind one tap "
             "away."),
          tr("Pick the Owner, Bench or Counter view of Today. It is remembered per person, or per computer "
             "without the PIN lock."),
          tr("Today's checklist: promised repairs, pickups, parts deliveries and your own notes."),
          tr("Handing over a repair without payment now makes the invoice, so the debt shows under Unpaid."),
          tr("A declined quote can bill just the diagnosis fee.")}},
    };
}
