#include "ui/network/join_page.h"
#include "data/store.h"
#include "network/shop_link.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"
#include "ui/network/digits.h"
#include "ui/network/read_invite.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"

namespace {

class JoinPage : public View {
public:
    explicit JoinPage(LeaveWith<bool> leave)
        : leave(std::move(leave)) {
        this->leave.ask([this]() -> Task<bool> { return mayLeave(); });
    }
    ~JoinPage() override {
        if (waiting) cancel();
    }

private:
    Element build() override {
        Elements all = waiting ? waitingParts() : askingParts();
        if (!error.isEmpty()) all.push_back(problem(error).align(waiting ? Qt::AlignHCenter : Qt::AlignLeft));
        const auto card = panel(column(std::move(all)).gap(18), 32).upTo(560);
        return fullPage({.title = tr("Join my shop"),
                         .close = [this] { leave(); },
                         .body = scroll(centered(card).padding(pagePadding()))});
    }

    Elements askingParts() {
        Elements all{text(tr("Work on your shop's data on this device too, over your own Wi-Fi.")),
                     text(tr("On the main computer, open Settings, then Shop network, and tap Add a device."))
                         .color(theme::secondary)};
        if (!store->customers.empty() || !store->jobs.empty()) all.push_back(replacementWarning());
        all.push_back(field(tr("Name of this device"), name).help(tr("The owner sees this name")).capitals());
        if (typing) {
            all.push_back(
                field(tr("6-digit code"), code).autofocus().align(Qt::AlignHCenter).onSubmit([this] {
                    joinByCode();
                }));
            all.push_back(filledButton(tr("Join"), [this] { joinByCode(); }).name("join"));
            all.push_back(textButton(tr("Scan the code"), [this] { choose(false); }));
        } else {
            all.push_back(filledButton(
                tr("Scan the code"), [this] { start(scan()); }, "qr_code_scanner"));
            all.push_back(textButton(tr("Type the code instead"), [this] { choose(true); }));
        }
        return all;
    }
    static Element replacementWarning() {
        return box(row({icon("warning_amber", 22, theme::warning),
                        column({text(tr("This device's own data will be replaced by your shop's."))
                                    .weight(theme::semibold),
                                caption(tr("A backup of it is saved first."))})
                            .gap(2)
                            .grow()}))
            .look({.fill = theme::at(0.12, theme::warning),
                   .border = theme::at(0.5, theme::warning),
                   .radius = 14})
            .padding(16, 12);
    }
    Elements waitingParts() {
        Elements all{row({spinner(36)}).along(Along::center),
                     column({heading(tr("Waiting for the owner…"))
                                 .font(20, theme::semibold, -0.3)
                                 .align(Qt::AlignHCenter),
                             text(tr("The main computer shows who wants to join. The owner taps Allow."))
                                 .color(theme::secondary)
                                 .align(Qt::AlignHCenter)})
                         .gap(6)};
        if (!digits.isEmpty()) all.push_back(digitsToCompare(tr("Show this to the owner:"), digits));
        all.push_back(row({outlinedButton(tr("Cancel"), [this] { cancel(); })}).along(Along::center));
        return all;
    }

    void choose(bool byTyping) {
        typing = byTyping;
        error.clear();
        refresh();
    }
    void say(const QString& problem) {
        error = problem;
        refresh();
    }

    Task<> scan() {
        const InviteRead read = co_await shown(scanInvite());
        if (!read.problem.isEmpty()) co_return say(read.problem);
        if (read.invite) co_await join(*read.invite);
    }
    void joinByCode() {
        const InviteRead read = typedInvite(code.text());
        if (!read.invite) return say(read.problem);
        start(join(*read.invite));
    }

    // Whoever cancels, or leaves the page, needs no word about it.
    static Task<> unlessCancelled(Task<> joining) {
        try {
            co_await joining;
        } catch (const JoinError& problem) {
            if (problem.why == JoinFailure::cancelled) throw Gone();
            throw;
        }
    }
    Task<> join(JoinInvite invite) {
        if (!shopLink || !mayChangeData()) co_return;
        const int mine = ++attempt;
        waiting = true;
        digits.clear();
        say({});
        const QString device = name.isBlank() ? store->deviceName() : name.trimmed();
        // The page may go before the answer comes.
        const auto showDigits = [page = std::weak_ptr(self)](const QString& shown) {
            const auto standing = page.lock();
            if (!standing) return;
            (*standing)->digits = shown;
            (*standing)->refresh();
        };
        QString failure;
        bool joined = false;
        try {
            co_await shown(unlessCancelled(shopLink->join(invite, device, showDigits)));
            joined = true;
        } catch (const JoinError& problem) {
            failure = reasonFor(problem.why);
        } catch (const Refusal&) {
            failure = tr("This device is already in a shop.");
        } catch (const std::exception&) {
            failure = friendlyError(std::current_exception());
        }
        if (mine != attempt) co_return; // cancelled, or tried again
        waiting = false;
        if (!joined) co_return say(failure);
        leave(true);
    }
    void cancel() {
        if (shopLink) shopLink->cancelJoin();
        ++attempt;
        waiting = false;
        digits.clear();
        say({});
    }
    Task<bool> mayLeave() {
        if (waiting) cancel();
        co_return true;
    }

    const LeaveWith<bool> leave;
    const std::shared_ptr<JoinPage*> self = std::make_shared<JoinPage*>(this);
    FieldText name{store->deviceName()}, code;
    bool typing = false, waiting = false;
    int attempt = 0;
    QString digits, error;
};

} // namespace

Task<> showJoinPage() {
    const auto joined = co_await ask<bool>([](const LeaveWith<bool>& leave) { return view<JoinPage>(leave); },
                                           {.kind = LayerKind::page});
    if (joined) openPage(todayPage);
}
