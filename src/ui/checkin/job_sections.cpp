#include "l10n/l10n.h"
#include "ui/checkin/check_in_page.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/kit/picture.h"
#include "ui/kit/progress.h"
#include "ui/kit/switches.h"
#include "ui/shared/unlock_pattern.h"

static Element section(int number, const QString& title, Line body, const QString& hint = {}) {
    return panel(stepSection(number, title, body.gap(14), hint)).padding(22, 20);
}

// --- What is wrong ---

static QStringList problems() {
    return {tr("Cracked screen"), tr("Battery"),          tr("Does not charge"),
            tr("Water damage"),   tr("Does not turn on"), tr("Slow or software problem"),
            tr("Data recovery")};
}

Element CheckInPage::problemSection() {
    Elements usual;
    for (const QString& problem : problems())
        usual.push_back(chip(
            problem, [this, problem] { form.change([&](CheckInDraft& now) { now.addProblem(problem); }); }));
    const auto words =
        form.input(tr("In the customer's words"), &CheckInDraft::problem).lines(2, 3).name("checkin-problem");
    return section(3, tr("What is wrong?"), column({wrap(std::move(usual)), words, technicianChoice()}));
}

Element CheckInPage::technicianChoice() {
    QStringList names = store->settings.technicians;
    if (!form->technician.isEmpty()) names << form->technician;
    names.removeDuplicates();
    if (names.size() < 2) return {};
    Choices<QString> all;
    for (const QString& name : names) all.push_back({name, name});
    return form.picker(tr("Technician"), &CheckInDraft::technician, all);
}

// --- Handed in ---

Element CheckInPage::chips(const QString& what, const QStringList& labels,
                           QStringList CheckInDraft::*chosen) {
    Elements all;
    for (const QString& label : labels) {
        const auto turn = [this, label, chosen] {
            QStringList now = (*form).*chosen;
            if (!now.removeOne(label)) now << label;
            form.set(chosen, now);
        };
        all.push_back(chip(label, ((*form).*chosen).contains(label), turn).of(what));
    }
    return column({caption(what), wrap(std::move(all))}).gap(8);
}

Element CheckInPage::handedInSection() {
    const QStringList accessories{tr("Charger"),     tr("Cable"), tr("Case"),  tr("SIM card"),
                                  tr("Memory card"), tr("Box"),   tr("Stylus")};
    const QStringList condition{tr("Scratches"),    tr("Cracked glass"),  tr("Dents"),
                                tr("Liquid marks"), tr("Missing screws"), tr("Like new")};
    const auto byPost = [this](bool on) {
        form.set(&CheckInDraft::byPost, on);
        const auto customer = store->customer(form->customerId);
        if (on && form->returnAddress.isEmpty() && customer)
            form.set(&CheckInDraft::returnAddress, customer->address);
    };
    Elements all{switchRow(tr("Received by post"),
                           tr("Mail-in repair: it goes back by post instead of being collected."),
                           form->byPost, byPost)};
    if (form->byPost) {
        all.push_back(form.input(tr("Tracking number it came with (optional)"), &CheckInDraft::tracking));
        all.push_back(form.input(tr("Send it back to"), &CheckInDraft::returnAddress).lines(2));
    }
    all.push_back(chips(tr("Left with the device"), accessories, &CheckInDraft::accessories));
    all.push_back(form.input(tr("Anything else (optional)"), &CheckInDraft::moreAccessories));
    all.push_back(chips(tr("Condition"), condition, &CheckInDraft::condition));
    all.push_back(form.input(tr("Where? (optional)"), &CheckInDraft::moreCondition));
    return section(4, tr("Handed in"), column(std::move(all)));
}

// --- How to unlock it ---

Element CheckInPage::unlockSection() {
    const Choices<UnlockKind> kinds{{UnlockKind::code, tr("Passcode")},
                                    {UnlockKind::pattern, tr("Pattern")},
                                    {UnlockKind::none, tr("No lock / not given")}};
    Elements choices;
    for (const auto& [kind, label, icon] : kinds) {
        const bool chosen = kind == form->unlockKind;
        const auto choose = [this, kind = kind] {
            form.set(&CheckInDraft::unlockKind, kind);
            if (kind == UnlockKind::code) typedPasscode.focus();
        };
        choices.push_back(chip(label, chosen, choose).role(Role::radio, chosen));
    }
    return section(5, tr("How to unlock it"),
                   column({wrap(std::move(choices)), form->unlockKind == UnlockKind::code      ? passcode()
                                                     : form->unlockKind == UnlockKind::pattern ? pattern()
                                                                                               : Element()}),
                   tr("Never printed. Deleted when the device is collected."));
}

Element CheckInPage::passcode() {
    const auto turn = [this] { passcodeShown = !passcodeShown, refresh(); };
    return field(tr("Passcode, PIN or password"), typedPasscode)
        .secret(!passcodeShown)
        .trailing(iconButton(passcodeShown ? "visibility_off" : "visibility",
                             passcodeShown ? tr("Hide") : tr("Show"), turn, theme::secondary)
                      .of(tr("Passcode, PIN or password")));
}

Element CheckInPage::pattern() {
    const bool drawn = !form->pattern.isEmpty();
    const auto draw = [this]() -> Task<> {
        const auto pattern = co_await shown(capturePattern());
        if (!pattern) co_return;
        form.set(&CheckInDraft::pattern, *pattern);
    };
    return wrap({drawn ? patternPicture(form->pattern, 72) : Element(),
                 outlinedButton(drawn ? tr("Draw again") : tr("Draw pattern"), draw, "pattern")})
        .gap(16, 8);
}

// --- Photos ---

Element CheckInPage::photoSection() {
    Elements thumbnails;
    for (const Photo& one : photos) thumbnails.push_back(thumbnail(one));
    const auto choose = outlinedButton(
                            tr("Choose photo files"), [this] { return addPhotos(); }, "folder_open")
                            .enabled(!pickingPhotos);
    return section(6, tr("Photos"),
                   column({when(!thumbnails.empty(), [&] { return wrap(std::move(thumbnails)); }),
                           wrap({choose, pickingPhotos ? Element(spinner()) : Element()}).gap(12, 8)}),
                   tr("Photograph every side, so the condition is on record."));
}

Element CheckInPage::thumbnail(const Photo& photo) {
    constexpr int side = 96;
    const char* own = photo.bytes.constData(); // its place changes when others go
    const auto remove = [this, own] {
        photos.removeIf([own](const Photo& one) { return one.bytes.constData() == own; });
        edited();
    };
    const auto cross = press(icon("close", 14))
                           .looks({.fill = 0xA6000000, .radius = 12}, {.fill = 0xE6000000, .radius = 12})
                           .padding(5)
                           .room(4)
                           .tip(tr("Remove"))
                           .onTap(remove);
    return stack(
               {picture(photo.bytes).radius(14).size(side, side), column({row({fill(), cross})}).padding(5)})
        .key(QString::number(quintptr(own)))
        .size(side, side);
}

Task<> CheckInPage::addPhotos() {
    pickingPhotos = true;
    refresh();
    QString problem;
    try {
        photos += co_await shown(pickPhotos(PhotoSource::files));
    } catch (const std::exception&) {
        problem = photoErrorMessage(std::current_exception());
    }
    pickingPhotos = false;
    edited();
    if (!problem.isEmpty()) snack(problem);
}
