/*
 * Builds two settings panels: how customers can pay the shop, and how the counter handles
 * receipts, cash and loyalty points. Both read the store's settings when they are built, so hints,
 * warnings and previews follow from the stored values. The counter panel is put together from
 * three parts, of which the cash part depends on the payment method names kept elsewhere in the
 * settings.
 */
#include "models/payment_details.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

#include <QRegularExpression>

namespace {

class PaymentDetailsPanel : public SettingsView {
    // Brings a typed IBAN into the form that is stored: "dk50 0040 0440" becomes "DK5000400440".
    // formatIban is its counterpart for showing the number, so the blanks in the field are not
    // part of the setting.
    static QString withoutBlanks(const QString& typed) {
        return QString(typed).remove(QRegularExpression("\\s")).toUpper();
    }

    Element build() override {
        const AppSettings& settings = store->settings;
        // An empty IBAN or BIC is no error, since both are optional. The checks look at the stored
        // values, so a wrong entry has already been stored and is marked, not refused.
        const bool badIban = !settings.iban.isEmpty() && !validIban(settings.iban);
        const bool badBic = !settings.bic.isEmpty() && !validBic(settings.bic);
        return settingsPanel(
            tr("Getting paid"),
            {pairOf(exactInput("IBAN", &AppSettings::iban, formatIban, withoutBlanks)
                        .error(badIban ? tr("Check the IBAN: the check digits do not match") : QString()),
                    form.input(tr("BIC / SWIFT (optional)"), &AppSettings::bic)
                        .error(badBic ? tr("A BIC has 8 or 11 letters and digits") : QString())),
             pairOf(form.input(tr("Mobile payment app"), &AppSettings::mobilePayName)
                        .help("MobilePay, Swish, Vipps, Venmo, PayPal…"),
                    form.input(tr("Number or handle"), &AppSettings::mobilePayNumber)),
             form.input(tr("Payment link (optional)"), &AppSettings::paymentLink)
                 .help(
                     tr("Your own Stripe Payment Link, MobilePay box or similar. {amount} and {invoice} are "
                        "filled in. Shown as a QR code on invoices and in payment reminders.")),
             note(settings.currency == "EUR"
                      ? tr("Invoices show these details, and a payment QR code that banking apps in the euro "
                           "area can scan to fill in the amount and reference.")
                      : tr("Invoices show these details. The bank-transfer QR code is only printed for "
                           "invoices in euro."))});
    }
};

// Receipts, cash and loyalty are separate methods, each returning an element that build stacks
// under one title.
class CounterPanel : public SettingsView {
    Element build() override {
        return settingsPanel(tr("Counter sales and receipts"),
                             {receipts(), cash(), space(0), loyalty(),
                              note(tr("Receipt printers (80 or 58 mm) are used through the normal print "
                                      "dialog. Day reports use the same paper."))});
    }

    Element receipts() {
        Choices<ReceiptFormat> papers;
        for (const ReceiptFormat one : allOf<ReceiptFormat>()) papers.push_back({one, labelOf(one)});
        // Formatted from the stored counter for receipts, so the hint below the prefix shows how a
        // complete number will look.
        const QString next =
            store->formatNumber(NumberKind::receipt, store->settings.nextReceiptNumber, Time::now());
        return pairOf(prefixInput(tr("Receipt number prefix"), &AppSettings::receiptPrefix)
                          .help(tr("Next: {number}", {{"number", next}})),
                      form.picker(tr("Receipt paper"), &AppSettings::receiptFormat, papers));
    }

    // The cash method is picked by name from the shop's own payment methods. Counting the drawer
    // relies on that name to tell cash from other payments.
    Element cash() {
        const AppSettings& settings = store->settings;
        Choices<QString> methods;
        for (const QString& method : settings.paymentMethods) methods.push_back({method, method});
        // Zero stands for no rounding. The other steps are amounts in the shop's currency and are
        // labelled by fmtMoney, so 0.05 appears in the shop's number format.
        Choices<double> steps{{0, tr("No rounding")}};
        for (const double step : {0.05, 0.1, 0.25, 0.5, 1.0}) steps.push_back({step, fmtMoney(step)});
        Elements all{pairOf(form.picker(tr("Cash payment method"), &AppSettings::cashMethod, methods),
                            form.numberOrNone(tr("Float in the drawer ({currency})", currency()),
                                              &AppSettings::cashFloat)
                                .help(tr("Change you start each day with; used when the day is closed"))),
                     halfWidth(form.picker(tr("Round cash payments to"), &AppSettings::cashRounding, steps))};
        // cashMethod is a name of its own and not a link into the list, so the two can drift
        // apart. If it says "Cash" and the list now holds just "Card", the warning appears until
        // another method is picked.
        if (!settings.paymentMethods.contains(settings.cashMethod))
            all.push_back(problem(tr("Choose which payment method is cash, so the day count knows what is in "
                                     "the drawer."))
                              .font(12.5)
                              .color(theme::warning));
        return column(std::move(all)).gap(16);
    }

    // Two numbers define the scheme: how much a customer spends to earn a point, and what a point
    // is worth as credit. With 10 and 0.5, spending 100 earns 10 points worth 5.
    Element loyalty() {
        const AppSettings& settings = store->settings;
        Elements all{sectionTitle(tr("Loyalty points (optional)")),
                     pairOf(form.numberOrNone(tr("1 point for every ({currency})", currency()),
                                              &AppSettings::loyaltyEvery)
                                .help(tr("Empty: no loyalty points")),
                            form.numberOrNone(tr("A point is worth ({currency})", currency()),
                                              &AppSettings::pointValue))};
        // The explanation appears once both numbers are above zero. With 10 for a point but no
        // value for it, there is nothing to turn into credit yet.
        if (settings.loyaltyEvery > 0 && settings.pointValue > 0)
            all.push_back(padded({0, 16, 0, 0},
                                 note(tr("Customers earn points on what they pay for repairs and counter "
                                         "sales. On the customer, whole points turn into credit for the next "
                                         "visit."))));
        return column(std::move(all));
    }
    // The fields take bare numbers, so the labels carry the currency code through these
    // parameters.
    static Params currency() { return {{"currency", store->settings.currency}}; }
};

} // namespace

Element paymentDetailsPanel() { return view<PaymentDetailsPanel>(); }
Element counterPanel() { return view<CounterPanel>(); }
