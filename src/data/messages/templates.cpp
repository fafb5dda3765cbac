#include "data/messages/templates.h"

#include "data/job_invoice.h"
#include "data/job_names.h"
#include "models/format.h"
#include "models/payment_details.h"

#include <QRegularExpression>

namespace {

QString firstNameOf(const Ref<Customer>& customer) { return customer ? firstName(*customer) : QString(); }

QString proposedRepair(const Job& job) {
    if (const QString title = job.repairTitle.trimmed(); !title.isEmpty()) return title;
    QStringList work;
    for (const LineItem& line : job.lineItems)
        if (!line.description.trimmed().isEmpty()) work.append(line.description);
    return work.join(", ");
}

QString invoiceOf(const Job& job) { return job.invoiceNumber.value_or(job.number); }

// What a message can be about.
struct Matter {
    const Job& job;
    const AppStore& shop;
    const AppSettings& settings = shop.settings;
    const Ref<Customer> customer = shop.customer(job.customerId);
    const Ref<Device> device = shop.device(job.deviceId);
    const double balance = amountToPay(shop, job);
    const QString paymentLink = paymentLinkFor(settings, invoiceOf(job), balance).value_or(QString());
};

QString howToPay(const Matter& about) {
    const AppSettings& settings = about.settings;
    QStringList ways;
    if (!about.paymentLink.isEmpty()) ways.append(tr("Pay online") + ": " + about.paymentLink);
    if (const QString number = settings.mobilePayNumber.trimmed(); !number.isEmpty()) {
        const QString name = settings.mobilePayName.trimmed();
        ways.append((name.isEmpty() ? tr("Mobile payment") : name) + ": " + number + ".");
    }
    if (const QString iban = settings.iban.trimmed(); !iban.isEmpty())
        ways.append("IBAN " + formatIban(iban) + ".");
    else if (const QString info = settings.paymentInfo.trimmed(); !info.isEmpty())
        ways.append(info);
    return ways.join(' ');
}

struct Filling {
    QString name;
    const char* help;
    QString (*value)(const Matter& about);
};

const QList<Filling>& fillings() {
    using M = const Matter&;
    static const QList<Filling> all{
        {"first_name", trLater("Customer first name (or contact person)"),
         [](M m) { return firstNameOf(m.customer); }},
        {"customer", trLater("Customer full name"),
         [](M m) { return m.customer ? m.customer->name : QString(); }},
        {"device", trLater("Device, e.g. iPhone 13"),
         [](M m) { return m.device ? m.device->title() : tr("device"); }},
        {"job", trLater("Job number"), [](M m) { return m.job.number; }},
        {"repair", trLater("Proposed repair"), [](M m) { return proposedRepair(m.job); }},
        {"total", trLater("Job total"), [](M m) { return fmtMoney(m.job.totals(m.settings).gross); }},
        {"balance", trLater("Amount still to pay"), [](M m) { return fmtMoney(m.balance); }},
        {"invoice", trLater("Invoice number"), [](M m) { return invoiceOf(m.job); }},
        {"due_date", trLater("Invoice due date"),
         [](M m) { return m.job.dueDate() ? fmtDate(*m.job.dueDate()) : QString(); }},
        {"payment_details", trLater("How to pay (from Settings)"), howToPay},
        {"payment_link", trLater("Payment link (from Settings)"), [](M m) { return m.paymentLink; }},
        {"review_link", trLater("Review link (from Settings)"),
         [](M m) { return m.settings.reviewUrl.trimmed(); }},
        {"business", trLater("Your business name"), [](M m) { return m.settings.businessName; }},
        {"business_phone", trLater("Your phone number"), [](M m) { return m.settings.phone; }},
    };
    return all;
}

// What stands empty leaves blanks and marks behind.
QString withoutBlankBeforeMark(QString text) {
    static const QRegularExpression blanks("[ \\t]+(?=[,:!])"), inFrench("[ \\t]+(?=,)");
    return text.remove(L10n::active() == "fr" ? inFrench : blanks).replace(",:", ":");
}

QString tidied(const QString& text) {
    static const QRegularExpression twoStops("(?<!\\.)\\.\\.(?!\\.)"), blanks("[ \\t]{2,}"),
        blankAtLineEnd(" +\\n");
    return withoutBlankBeforeMark(text)
        .replace(twoStops, ".")
        .replace(blanks, " ")
        .replace(blankAtLineEnd, "\n")
        .trimmed();
}

} // namespace

QString builtInTemplate(MessageKind kind) {
    switch (kind) {
    case MessageKind::received:
        return tr(
            "Hi {first_name}, we have received your {device} (job {job}). We will be in touch as soon as we "
            "have looked at it.\n{business}");
    case MessageKind::quote:
        return tr(
            "Hi {first_name}, your {device} needs: {repair}. The price is {total}. Reply YES to approve, or "
            "call us on {business_phone}. Job {job}.\n{business}");
    case MessageKind::ready:
        return tr(
            "Hi {first_name}, good news: your {device} is ready for collection. Amount to pay: {balance}. "
            "Please bring job number {job}.\n{business}");
    case MessageKind::reminder:
        return tr(
            "Hi {first_name}, a friendly reminder that invoice {invoice} of {balance} was due on {due_date}. "
            "{payment_details}\nThank you, {business}");
    case MessageKind::delay:
        return tr(
            "Hi {first_name}, your {device} (job {job}) is taking a little longer than promised. We will let "
            "you know as soon as it is ready.\n{business}");
    case MessageKind::collect:
        return tr(
            "Hi {first_name}, a reminder that your {device} (job {job}) is ready and still waiting to be "
            "collected. Please come by when it suits you.\n{business}");
    case MessageKind::review:
        return tr(
            "Hi {first_name}, thank you for choosing us for your {device}. If you are happy with the repair, "
            "a short review helps us a lot: {review_link}\n{business}");
    case MessageKind::custom: break;
    }
    return tr("Hi {first_name},\n\n{business}");
}

QString templateOf(MessageKind kind, const AppSettings& settings) {
    const QString* own = settings.messageTemplates.find(QString::fromUtf8(nameOf(kind)));
    if (own && !own->trimmed().isEmpty()) return *own;
    if (kind == MessageKind::quote && settings.phone.trimmed().isEmpty())
        return tr(
            "Hi {first_name}, your {device} needs: {repair}. The price is {total}. Reply YES to approve. "
            "Job {job}.\n{business}");
    return builtInTemplate(kind);
}

QString fillMessage(const QString& text, const Job& job, const AppStore& shop) {
    const Matter about{job, shop};
    const auto valueOf = [&](const QRegularExpressionMatch& found) {
        const auto known = std::ranges::find(fillings(), found.captured(1), &Filling::name);
        return known == fillings().end() ? found.captured() : known->value(about);
    };
    // In one pass: braces in a value are the customer's own.
    static const QRegularExpression placeholder("\\{([a-z_]+)\\}");
    QString filled;
    qsizetype from = 0;
    for (auto all = placeholder.globalMatch(text); all.hasNext();) {
        const auto found = all.next();
        filled += QStringView(text).mid(from, found.capturedStart() - from);
        filled += valueOf(found);
        from = found.capturedEnd();
    }
    return tidied(filled + text.mid(from));
}

QList<Placeholder> messagePlaceholders() {
    QList<Placeholder> all;
    for (const Filling& one : fillings()) all.append({one.name, tr(one.help)});
    return all;
}

QString appointmentReminder(const Appointment& appointment, const AppStore& shop) {
    const auto device = shop.device(appointment.deviceId.value_or(QString()));
    const Params params{{"first_name", firstNameOf(shop.customer(appointment.customerId))},
                        {"date", fmtDate(appointment.at)},
                        {"time", fmtTime(appointment.at)},
                        {"device", device ? device->title() : QString()},
                        {"business", shop.settings.businessName}};
    const QString text =
        device ? tr("Hi {first_name}, a reminder of your appointment on {date} at {time} for your {device}. "
                    "See you then!\n{business}",
                    params)
               : tr("Hi {first_name}, a reminder of your appointment on {date} at {time}. See you "
                    "then!\n{business}",
                    params);
    return withoutBlankBeforeMark(text).trimmed();
}
