#include "ui/lock/lock_screen.h"
#include "data/edit.h"
#include "ui/kit/controls.h"
#include "ui/kit/drawing.h"
#include "ui/kit/focus_ring.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/lock/pins.h"

namespace {

constexpr int longestPin = 8, keypadWidth = 270, gap = 9;

QStringList peopleWithPin() {
    QStringList people;
    for (const QString& name : store->settings.technicians)
        if (const StaffProfile* profile = store->profileOf(name); profile && !profile->pinHash.isEmpty())
            people << name;
    return people;
}

// One dot for each digit typed, and hollow ones up to the shortest PIN.
struct Dots {
    int typed;
    bool ringed; // the keyboard is here
    bool operator==(const Dots&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        const int count = std::max(4, typed);
        constexpr double size = 12, step = 26;
        const double width = (count - 1) * step + size;
        double x = in.center().x() - width / 2;
        if (ringed) paintFocusRing(painter, QRectF(x - 12, in.y(), width + 24, in.height()), in.height() / 2);
        for (int i = 0; i < count; ++i, x += step) {
            const QRectF dot(x, in.center().y() - size / 2, size, size);
            paintLook(painter, dot,
                      i < typed ? Look{.fill = theme::lavender, .radius = size / 2}
                                : Look{.border = theme::secondary, .radius = size / 2, .borderWidth = 1.5});
        }
    }
};

} // namespace

LockScreen::LockScreen() {
    follow(*store);
    if (const QStringList people = peopleWithPin(); people.size() == 1) person = people.first();
    keyboard.take();
}

Element LockScreen::build() {
    const auto centeredText = [](Text text) { return text.align(Qt::AlignHCenter); };
    const QString shop = store->settings.businessName;
    Elements all{brandMark()};
    if (!shop.isEmpty()) all.push_back(centeredText(text(shop).color(theme::secondary)));
    if (recovering) {
        all.push_back(recovery());
    } else {
        all.push_back(centeredText(heading(tr("Who is working?")).font(22, theme::extrabold, -0.4)));
        all.push_back(people());
        if (person) all.push_back(pinPad());
        all.push_back(textButton(tr("Forgot your PIN?"), [this] { forgot(); }));
        if (!notice.isEmpty()) all.push_back(centeredText(problem(notice)));
    }
    const auto content = column(std::move(all)).gap(16).across(Across::center).upTo(420);
    const auto typing = [this] { return person && !recovering; };
    const auto submit = [this] { start(signIn()); };
    const auto pinArea = focusArea(keyboard, scroll(centered(content).padding(24)))
                             .secret(recovering ? QString() : tr("PIN"))
                             .onFocus([this](bool toBeSeen) { ringed = toBeSeen, refresh(); });
    return withKeys({{Qt::Key_Backspace, [this] { removeDigit(); }, typing},
                     {Qt::Key_Return, submit, typing},
                     {Qt::Key_Enter, submit, typing},
                     {Qt::Key_Escape, [this] { leaveRecovery(); }, [this] { return recovering; }}},
                    pinArea)
        .onText([this, typing](const QString& typed) {
            if (typing()) addDigit(typed);
        });
}

Element LockScreen::people() {
    Elements chips;
    for (const QString& name : peopleWithPin()) {
        const bool chosen = person == name;
        const Look look =
            chosen ? Look{.fill = theme::indigo, .border = theme::violet, .radius = 19, .borderWidth = 2}
                   : Look{.fill = theme::field, .border = theme::line, .radius = 19};
        Look hovered = look;
        if (!chosen) hovered.fill = theme::raised;
        chips.push_back(press(row({icon("person", 18, chosen ? theme::white : theme::secondary),
                                   text(name).weight(chosen ? theme::bold : theme::medium).cut()})
                                  .gap(8))
                            .looks(look, hovered)
                            .padding(14, 0)
                            .height(38)
                            .key(name)
                            .role(Role::radio, chosen)
                            .onTap([this, name] { choose(name); }));
    }
    return wrap(std::move(chips)).gap(8, 8).along(Along::center);
}

Element LockScreen::key(const QString& label, const QString& iconName, std::function<void()> act) {
    const bool unlocks = iconName == "arrow_forward";
    const QRgb fill = !unlocks ? theme::surface : act ? theme::lavender : theme::raised;
    const Look look{.fill = fill, .radius = 12};
    Look hovered = look;
    if (!unlocks) hovered.fill = theme::chosen;
    const Element face = iconName.isEmpty()
                             ? Element(text(label).font(22, theme::bold))
                             : icon(iconName, 22, unlocks && act ? theme::black : theme::secondary);
    return press(row({face}).along(Along::center))
        .looks(look, hovered)
        .height(windowHeight() < 640 ? 48 : 56) // all of it is seen
        .focusable(false)                       // the digits are on the keyboard
        .tip(iconName.isEmpty() ? QString() : label)
        .enabled(bool(act))
        .onTap(act ? std::move(act) : [] {});
}

Element LockScreen::pinPad() {
    Elements keys;
    for (const char digit : {'1', '2', '3', '4', '5', '6', '7', '8', '9'}) {
        const QString label{QLatin1Char(digit)};
        keys.push_back(key(label, {}, [this, label] { addDigit(label); }));
    }
    keys.push_back(key(tr("Delete"), "backspace", [this] { removeDigit(); }));
    keys.push_back(key("0", {}, [this] { addDigit("0"); }));
    const auto submit = [this] { start(signIn()); };
    keys.push_back(key(tr("Unlock"), "arrow_forward", busy ? std::function<void()>() : submit));
    // The line for the error is always there, so that the keys stay in place.
    return column({drawing(Dots{int(pin.size()), ringed}).width(keypadWidth).height(24).name("pin-dots"),
                   problem(error).font(13).align(Qt::AlignHCenter).height(20),
                   grid((keypadWidth - 2 * gap) / 3, std::move(keys)).gap(gap).width(keypadWidth)})
        .gap(10)
        .across(Across::center);
}

void LockScreen::choose(const QString& name) {
    person = name;
    pin.clear();
    error.clear();
    keyboard.take();
    refresh();
}

void LockScreen::addDigit(const QString& typed) {
    if (!person || typed.size() != 1 || typed[0] < u'0' || typed[0] > u'9') return;
    if (!keyboard.isHere()) keyboard.take(); // on a button, a screen reader would speak the next ones
    if (pin.size() >= longestPin) return;
    pin += typed;
    error.clear();
    refresh();
}

void LockScreen::removeDigit() {
    pin.chop(1);
    refresh();
}

Task<> LockScreen::signIn() {
    if (!person || pin.isEmpty() || busy) co_return;
    busy = true;
    refresh();
    const QString name = *person;
    const bool right = co_await shown(shopKeeper().signIn(name, pin));
    busy = false;
    if (!right) {
        error = wrongPinText(name);
        pin.clear();
    }
    refresh();
}

void LockScreen::forgot() {
    notice.clear();
    const Time::Span wait = store->recoveryWait();
    if (store->settings.recoveryHash.isEmpty())
        notice =
            tr("This shop has no recovery code yet. An owner has to sign in with their own PIN, and can then "
               "give you a new one.");
    else if (wait != Time::Span::zero())
        notice = tr("Too many tries. Wait {seconds} s and try again.", {{"seconds", secondsToWait(wait)}});
    else
        recovering = true;
    if (!recovering) keyboard.take();
    refresh();
}

void LockScreen::leaveRecovery() {
    recovering = false;
    notice.clear();
    keyboard.take();
    refresh();
}

Element LockScreen::recovery() {
    return panel(column({title(tr("Forgot your PIN?")),
                         field(tr("Recovery code"), code).lines(2).autofocus().error(notice),
                         row({textButton(tr("Cancel"), [this] { leaveRecovery(); }),
                              filledButton(tr("Unlock"), [this] { return recover(); }).enabled(!busy)})
                             .gap(8)
                             .along(Along::end)})
                     .gap(18))
        .width(372);
}

Task<> LockScreen::recover() {
    if (code.isBlank() || busy) co_return;
    busy = true;
    refresh();
    const bool right = co_await shown(shopKeeper().checkRecoveryCode(code.text()));
    busy = false;
    if (!right) {
        const Time::Span wait = store->recoveryWait();
        notice = wait == Time::Span::zero() ? tr("That code is not right.")
                                            : tr("Too many tries. Wait {seconds} s and try again.",
                                                 {{"seconds", secondsToWait(wait)}});
        co_return refresh();
    }
    edit([](AppStore& shop) {
        // The main computer takes settings from an owner only, whose code this is.
        if (shop.memberClient)
            for (const auto& [name, profile] : shop.settings.staff)
                if (profile.owner) shop.signedIn = name;
        shop.settings.staffLock = false;
        shop.log(tr("PIN lock turned off from the lock screen"));
    });
    if (!store->memberClient) co_return;
    co_await shopKeeper().flush(); // by then the change is on its way
    shopKeeper().signedIn.reset(); // nobody typed a PIN: the lock holds here when it is turned on again
    shopKeeper().saveQuietly();
}
