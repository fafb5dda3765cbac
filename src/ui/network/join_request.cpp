#include "ui/network/join_request.h"
#include "data/store.h"
#include "network/shop_link.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"
#include "ui/network/digits.h"
#include "ui/network/network_panel.h"

namespace {

struct Asking {
    QString name, platform, digits;
    bool operator==(const Asking&) const = default;
    bool isSomebody() const { return *this != Asking(); }
};
Asking whoAsks() {
    if (!shopLink) return {};
    const LinkView& now = shopLink->view();
    return {now.joiningName, now.joiningPlatform, now.joiningDigits};
}

QStringList owners() {
    QStringList names;
    for (const QString& name : store->settings.technicians)
        if (const StaffProfile* one = store->profileOf(name); one && one->owner && !one->pinHash.isEmpty())
            names << name;
    return names;
}

class JoinRequestDialog : public View {
public:
    JoinRequestDialog(Leave leave, Asking asking)
        : leave(std::move(leave))
        , asking(std::move(asking)) {
        // They gave up, or were answered.
        follow(*shopLink, [this] {
            if (whoAsks() != this->asking) this->leave();
        });
        if (const QStringList names = owners(); !names.isEmpty()) owner = names[0];
    }

private:
    Element build() override {
        const QString name = asking.name.isEmpty() ? tr("Device") : asking.name;
        const Params who{{"name", name}};
        Elements all{row({icon("devices", 30, theme::lavender)}).along(Along::center),
                     column({heading(tr("{name} wants to join", who))
                                 .font(20, theme::semibold, -0.3)
                                 .align(Qt::AlignHCenter),
                             when(!asking.platform.isEmpty(),
                                  [&] {
                                      return text(platformName(asking.platform))
                                          .color(theme::secondary)
                                          .align(Qt::AlignHCenter);
                                  })}),
                     text(tr("Allow it only if it is one of your shop's devices. It gets all of the shop's "
                             "data."))
                         .align(Qt::AlignHCenter)};
        if (!asking.digits.isEmpty())
            all.push_back(digitsToCompare(tr("Check that {name} shows", who), asking.digits));
        if (askingPin) all.push_back(pinParts());
        all.push_back(row({outlinedButton(tr("Deny"), [this] { answer(false); }).enabled(!checking).grow(),
                           filledButton(tr("Allow"), [this] { start(allow()); }).enabled(!checking).grow()}));
        return dialogPanel({.body = column(std::move(all)).gap(16).padding({0, 0, 0, 16}), .width = 372});
    }
    Element pinParts() {
        const QStringList names = owners();
        Elements all;
        if (names.size() < 2)
            all.push_back(text(tr("Owner: {name}", {{"name", owner}})));
        else
            all.push_back(wrap(each(names, [this](const QString& name) {
                return chip(name, name == owner, [this, name] { choose(name); }).key(name);
            })));
        all.push_back(
            field(tr("Owner PIN"), pin).secret().digits(8).autofocus().error(pinError).onSubmit([this] {
                start(allow());
            }));
        return column(std::move(all)).gap(16);
    }
    void choose(const QString& name) {
        owner = name;
        refresh();
    }

    Task<> allow() {
        if (checking) co_return;
        if (!store->lockEnabled()) co_return answer(true);
        if (!std::exchange(askingPin, true)) co_return refresh();
        checking = true;
        pinError.clear();
        refresh();
        const StaffProfile* profile = store->profileOf(owner);
        const bool right = !owner.isEmpty() && profile && profile->owner &&
                           co_await shown(shopKeeper().checkPin(owner, pin.trimmed()));
        checking = false;
        if (right) co_return answer(true);
        pinError = tr("Wrong PIN");
        pin.clear();
        refresh();
    }
    void answer(bool allowed) {
        if (shopLink && whoAsks() == asking) startFlow(shopLink->answerJoin(allowed));
        leave();
    }

    const Leave leave;
    const Asking asking;
    QString owner, pinError;
    FieldText pin;
    bool askingPin = false, checking = false;
};

class JoinRequests : public View {
public:
    JoinRequests() {
        if (shopLink) follow(*shopLink, [this] { look(); });
        look();
    }

private:
    Element build() override { return {}; }
    void look() {
        const Asking now = whoAsks();
        if (std::exchange(last, now) == now || !now.isSomebody()) return;
        openLayer([now](Leave leave) { return view<JoinRequestDialog>(leave, now); },
                  {.escapeLeaves = false});
    }
    Asking last;
};

} // namespace

Element joinRequests() { return view<JoinRequests>(); }
