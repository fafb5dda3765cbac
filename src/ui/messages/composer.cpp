#include "ui/messages/composer.h"
#include "data/messages/email.h"
#include "data/messages/links.h"
#include "data/messages/sms.h"
#include "data/messages/templates.h"
#include "ui/documents/reports.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/switches.h"
#include "ui/messages/outgoing.h"
#include "ui/shared/looks.h"
#include "ui/shop/open_link.h"
#include "ui/shop/quitting.h"
#include "ui/shop/record_dialog.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

// The ways out go on to their end when the dialog is closed. True: the message was delivered.

Task<bool> sendByEmail(OutgoingMessage message, QString to, QString subject, std::optional<JobDoc> paper) {
    const Unfinished sending;
    try {
        QList<MailAttachment> files;
        if (const Ref<Job> job = store->job(message.jobId); job && paper)
            files.append(
                {fileNameOf(*paper, *job), co_await reports().build(*paper, *job), "application/pdf"});
        co_await sendShopEmail(store->settings, message.text, subject, to, files);
    } catch (const std::exception&) {
        co_return snack(friendlyError(std::current_exception())), false;
    }
    message.delivered(tr("email"), tr("Email sent to {email}", {{"email", to}}));
    co_return true;
}

Task<bool> sendBySms(OutgoingMessage message, QString phone) {
    const Unfinished sending;
    try {
        co_await sendSms(store->settings, phone, message.text);
    } catch (const std::exception&) {
        co_return snack(friendlyError(std::current_exception())), false;
    }
    message.delivered("SMS", tr("SMS sent to {phone}", {{"phone", phone}}));
    co_return true;
}

class Composer : public View {
public:
    Composer(LeaveWith<bool> leave, const QString& jobId, MessageKind kind)
        : leave(std::move(leave))
        , jobId(jobId)
        , kind(kind)
        , attach(job()->invoiceNumber || kind == MessageKind::quote) {
        fillIn();
        this->leave.ask([this] { return mayLeave(); });
        follow(*store, [this] { job() ? refresh() : this->leave(); });
    }

private:
    Element build() override {
        if (!job()) return {}; // deleted elsewhere
        const Ref<Customer> to = customer();
        return dialogPanel({.title = to ? tr("Message {name}", {{"name", to->name}}) : tr("Message customer"),
                            .body = column({kinds(), message(), attachment()}).gap(20),
                            .actions = {waysOut()},
                            .width = widthOfWaysOut()});
    }

    Element kinds() {
        return wrap(each(allOf<MessageKind>(), [this](MessageKind one) {
            return chip(labelOf(one), one == kind, [this, one] { return choose(one); });
        }));
    }

    Element message() {
        const QString reachedAt = customer() ? contactLine(*customer()) : QString();
        return field(tr("Message"), typed)
            .lines(4, 10)
            .autofocus()
            .onChange([this](const QString&) { refresh(); })
            .help(reachedAt.isEmpty()
                      ? tr("This customer has no phone number or email yet. Copy the message, or add "
                           "them to the customer.")
                      : reachedAt);
    }

    Element attachment() {
        if (!sendsEmail()) return {};
        return checkBox(tr("Attach {document} as PDF", {{"document", tr(textOf(paper()).title)}}), attach,
                        [this](bool on) { attach = on, refresh(); });
    }

    Element waysOut() {
        const bool ready = !typed.isBlank(), free = ready && !sending;
        const auto way = [](const QString& label, const QString& icon, Action go, bool open) {
            return textButton(label, std::move(go), icon).padding(10, 0).enabled(open);
        };
        const QString plane = sending ? working : "send";
        Elements all{flush(textButton(tr("Cancel"), [this] { leave(); })), fill()};
        all.push_back(way(
            tr("Copy"), "content_copy", [this] { copy(); }, true));
        if (sendsEmail())
            all.push_back(way(tr("Send email"), plane, action([this] { return sendEmail(); }), free));
        else if (!email().isEmpty())
            all.push_back(way(
                tr("Email"), "mail", [this] { openEmail(); }, free));
        if (!phone().isEmpty()) {
            all.push_back(way(
                tr("WhatsApp"), "chat", [this] { openWhatsApp(); }, ready));
            all.push_back(filledButton(tr("SMS"), action([this] { return sendSms(); }), "sms").enabled(free));
        }
        return wrap(std::move(all)).gap(0, 8).along(Along::end).grow();
    }

    // They stand beside one another, also where their names are long.
    int widthOfWaysOut() const {
        const QStringList labels{tr("Cancel"), tr("Copy"), sendsEmail() ? tr("Send email") : tr("Email"),
                                 tr("WhatsApp"), tr("SMS")};
        int width = 226; // pictures and the room around them
        for (const QString& label : labels) width += widthOf(label, 14, theme::semibold);
        return std::max(472, width);
    }

    // --- What it is about ---

    Ref<Job> job() const { return store->job(jobId); }
    Ref<Customer> customer() const { return store->customer(job()->customerId); }
    QString phone() const { return customer() ? customer()->phone.trimmed() : QString(); }
    QString email() const { return customer() ? customer()->email.trimmed() : QString(); }
    bool sendsEmail() const { return store->settings.emailReady() && !email().isEmpty(); }
    JobDoc paper() const {
        if (job()->invoiceNumber) return JobDoc::invoice;
        return kind == MessageKind::quote ? JobDoc::quote : JobDoc::report;
    }
    QString subject() const {
        QStringList parts{kind == MessageKind::custom ? tr("Your repair") : labelOf(kind), job()->number};
        if (!store->settings.businessName.isEmpty()) parts.append(store->settings.businessName);
        return parts.join(" · ");
    }

    // --- Writing ---

    void fillIn() {
        readyMade = messageFor(kind, *job(), *store);
        typed.set(readyMade);
    }
    bool isEdited() const { return !typed.isBlank() && typed.trimmed() != readyMade.trimmed(); }

    Task<> choose(MessageKind next) {
        if (next == kind) co_return;
        if (isEdited()) {
            const Question question{.title = tr("Replace your message?"),
                                    .message =
                                        tr("The text you wrote is replaced by the ready-made message."),
                                    .confirmLabel = tr("Replace")};
            const bool replace = co_await shown(confirm(question));
            if (!replace || !job()) co_return;
        }
        kind = next;
        fillIn();
        refresh();
    }

    Task<bool> mayLeave() {
        if (sending || !isEdited()) co_return true;
        co_return co_await askToDiscard();
    }

    // --- Sending ---

    OutgoingMessage outgoing() const { return {jobId, kind, typed.text()}; }

    void copy() {
        QGuiApplication::clipboard()->setText(typed.text());
        outgoing().delivered(tr("copied"), tr("Message copied"));
        leave();
    }

    Task<> sendEmail() {
        return untilSent([this] {
            return sendByEmail(outgoing(), email(), subject(),
                               attach ? std::optional(paper()) : std::nullopt);
        });
    }
    Task<> sendSms() {
        if (!store->settings.smsReady()) co_return openOutside("SMS", smsUri(phone(), typed.text()));
        co_await untilSent([this] { return sendBySms(outgoing(), phone()); });
    }
    void openEmail() { openOutside(tr("email"), emailUri(email(), subject(), typed.text())); }
    void openWhatsApp() {
        openOutside("WhatsApp", whatsAppUri(phone(), store->settings.countryCode, typed.text()));
    }

    Task<> untilSent(std::function<Task<bool>()> send) {
        if (std::exchange(sending, true)) co_return; // a second click, before the button was off
        refresh();
        if (co_await shown(send())) co_return leave();
        sending = false;
        refresh();
    }

    // Whether it is sent there, the person sees in the other program.
    void openOutside(const QString& app, const QString& link) {
        if (tryToOpen(link)) {
            outgoing().delivered(app, {});
            return leave();
        }
        QGuiApplication::clipboard()->setText(typed.text());
        snack(tr("Could not open {app} on this device. The message is copied; paste it there.",
                 {{"app", app}}));
    }

    const LeaveWith<bool> leave;
    const QString jobId;
    MessageKind kind;
    bool attach, sending = false;
    FieldText typed;
    QString readyMade; // before anybody edited it
};

} // namespace

Task<> showComposer(QString jobId, MessageKind kind) {
    if (!store->job(jobId)) co_return;
    co_await ask<bool>([=](const LeaveWith<bool>& leave) { return view<Composer>(leave, jobId, kind); });
}
