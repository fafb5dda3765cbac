#include "ui/network/link_dot.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"
#include "ui/network/find_main.h"
#include "ui/shop/shop_network.h"

namespace {

constexpr QRgb good = theme::mint, waiting = theme::notice, wrong = theme::rose;

QString removedText() { return tr("This device was removed from the shop."); }
QString otherMainText() { return tr("Another main computer answered for this shop. Ask the owner."); }

LinkDot mainDot(const LinkView& view) {
    const QString label = tr("Shop network");
    if (view.cantSave)
        return {
            wrong,
            tr("The data can't be saved on this computer right now. The other devices wait until it can."),
            label};
    if (view.otherMain) return {wrong, otherMainText(), label};
    const auto count = double(view.devices);
    return {good, trn(count, "1 device connected", "{n} devices connected"),
            trn(count, "1 device", "{n} devices")};
}

LinkDot memberDot(const LinkView& view) {
    const QString label = tr("Shop network");
    switch (view.connection.value_or(LinkStatus::offline)) {
    case LinkStatus::connected: return {good, tr("Connected"), tr("Connected")};
    case LinkStatus::mainOff: return {wrong, tr("Main computer is off"), tr("Main computer is off")};
    case LinkStatus::removed: return {wrong, removedText(), label};
    case LinkStatus::tooOld: return {wrong, tr("Update the app to connect"), label};
    case LinkStatus::needsCode: return {waiting, tr("Scan the code on the main computer again."), label};
    case LinkStatus::otherMain: return {wrong, otherMainText(), label};
    case LinkStatus::mainBlocked:
        return {waiting, tr("The main computer can't save right now. Changes wait on this device."), label};
    case LinkStatus::clockWrong:
        return {wrong, tr("The time on this device is wrong. Set the correct date and time."), label};
    case LinkStatus::mainTooOld:
        return {wrong, tr("Update the app on the main computer to connect. Changes wait on this device."),
                label};
    case LinkStatus::offline: break;
    }
    return {waiting,
            trn(double(view.waiting), "Working offline · 1 change waiting",
                "Working offline · {n} changes waiting"),
            tr("Working offline")};
}

// What the state means for the work, and what to do about it.
class LinkSheet : public View {
public:
    explicit LinkSheet(Leave leave)
        : leave(std::move(leave)) {
        follow(*shopLink);
    }

private:
    Element build() override {
        const LinkView& now = shopLink->view();
        const LinkDot dot = linkDot(now).value_or(LinkDot{theme::secondary, tr("Shop network"), {}});
        Elements all{row({dotOf(dot.color, 12), heading(dot.text).font(17, theme::semibold).grow()})};
        for (Element& line : lines(now)) all.push_back(std::move(line));
        if (now.role == LinkRole::member && now.connection == LinkStatus::needsCode)
            all.push_back(findMainAgain(leave));
        Elements actions{textButton(tr("Close"), leave)};
        if (now.role == LinkRole::solo && now.connection == LinkStatus::removed)
            actions.push_back(filledButton(
                tr("Join my shop"), [this] { join(); }, "qr_code_scanner"));
        return dialogPanel(
            {.body = column(std::move(all)).gap(16), .actions = std::move(actions), .width = 520});
    }
    void join() {
        leave();
        startFlow(joinMyShop());
    }

    static Elements lines(const LinkView& now) {
        const bool member = now.role == LinkRole::member, main = now.role == LinkRole::main;
        const bool removed = now.connection == LinkStatus::removed;
        const bool works = main ? !now.cantSave : now.connection == LinkStatus::connected;
        Elements all;
        const auto say = [&](const char* sign, const QString& words) {
            all.push_back(
                row({icon(sign, 18, theme::secondary), text(words).color(theme::secondary).grow()}));
        };
        if (member && !now.mainName.isEmpty())
            say("dns", tr("Main computer: {name}", {{"name", now.mainName}}));
        if (main) say("dns", tr("This is the main computer."));
        if (!removed && works) say("check_circle_outline", tr("Everything works."));
        if (!removed && !works)
            say("info_outline",
                tr("Everything works except refunds, credit notes, invoices paid later and the cash-up."));
        if (member && now.waiting)
            say("schedule", trn(double(now.waiting), "1 change waiting", "{n} changes waiting"));
        if (member && !works && !removed)
            say("sync", tr("Changes go to the main computer by themselves when it is back."));
        return all;
    }

    const Leave leave;
};

class StatusDot : public View {
public:
    explicit StatusDot(bool labelled)
        : labelled(labelled) {
        if (shopLink) follow(*shopLink);
    }

private:
    Element build() override {
        const auto dot = shopLink ? linkDot(shopLink->view()) : std::nullopt;
        if (!dot) return {};
        const auto open = [] {
            if (shopLink) openLayer([](Leave leave) { return view<LinkSheet>(leave); }, {});
        };
        const Look round{.border = theme::line, .radius = 16};
        const Press button =
            labelled
                ? press(row({dotOf(dot->color, 8), text(dot->label).font(13, theme::medium).cut()}).gap(8))
                      .looks(round, {.fill = 0x0AFFFFFF, .border = theme::line, .radius = 16})
                      .padding(12, 0)
                      .height(32)
                : press(centered(dotOf(dot->color, 12)))
                      .looks({.radius = 22}, {.fill = theme::at(0.08, theme::white), .radius = 22})
                      .size(44, 44);
        return Press(button).label(dot->text).tip(dot->text).name("status-dot").onTap(open);
    }

    const bool labelled;
};

} // namespace

Element dotOf(QRgb color, int size) {
    return box({}).look({.fill = color, .radius = size / 2.0}).size(size, size);
}

std::optional<LinkDot> linkDot(const LinkView& view) {
    if (view.role == LinkRole::main) return mainDot(view);
    if (view.role == LinkRole::member) return memberDot(view);
    if (view.connection == LinkStatus::removed) return LinkDot{wrong, removedText(), tr("Shop network")};
    return {};
}

Element statusDot(bool labelled) { return view<StatusDot>(labelled); }
