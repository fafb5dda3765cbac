#include "ui/lock/pins.h"
#include "data/store.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"

namespace {

constexpr int shortest = 4, longest = 8;

class NewPinDialog : public View {
public:
    NewPinDialog(LeaveWith<QString> leave, QString name)
        : leave(std::move(leave))
        , name(std::move(name)) {}

private:
    Element build() override {
        const auto counted = [this](const QString& label, const FieldText& pin) {
            return field(label, pin)
                .secret()
                .digits(longest)
                .help(QString("%1/%2").arg(pin.text().size()).arg(longest))
                .onChange([this](const QString&) { refresh(); });
        };
        const auto save = [this] { take(); };
        return dialogPanel({
            .title = tr("PIN for {name}", {{"name", name}}),
            .body = column({counted(tr("New PIN (4 to 8 digits)"), pin).autofocus().onSubmit([this] {
                                again.focus();
                            }),
                            counted(tr("Repeat the PIN"), again).error(error).onSubmit(save)})
                        .gap(14),
            .actions = {textButton(tr("Cancel"), [this] { leave(); }), filledButton(tr("Save"), save)},
            .width = 360,
        });
    }
    void take() {
        if (pin.text().size() < shortest)
            error = tr("Use 4 to 8 digits");
        else if (pin.text() != again.text())
            error = tr("The two PINs are not the same");
        else
            return leave(pin.text());
        refresh();
    }
    const LeaveWith<QString> leave;
    const QString name;
    FieldText pin, again;
    QString error;
};

class SignInDialog : public View {
public:
    SignInDialog(LeaveWith<bool> leave, QString name)
        : leave(std::move(leave))
        , name(std::move(name)) {}

private:
    Element build() override {
        const auto check = [this] { return signIn(); };
        return dialogPanel({
            .title = tr("PIN for {name}", {{"name", name}}),
            .body = field(tr("PIN"), pin)
                        .name("pin")
                        .secret()
                        .digits(longest)
                        .error(error)
                        .autofocus()
                        .onSubmit(check),
            .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                        filledButton(tr("Continue"), check).enabled(!busy)},
            .width = 360,
        });
    }
    Task<> signIn() {
        if (busy || pin.text().isEmpty()) co_return;
        busy = true;
        refresh();
        const bool right = co_await shown(shopKeeper().signIn(name, pin.text()));
        busy = false;
        if (right) co_return leave(true);
        error = wrongPinText(name);
        pin.clear();
        pin.focus();
        refresh();
    }
    const LeaveWith<bool> leave;
    const QString name;
    FieldText pin;
    QString error;
    bool busy = false;
};

} // namespace

int secondsToWait(Time::Span left) {
    return int(std::chrono::duration_cast<std::chrono::seconds>(left).count()) + 1;
}

QString wrongPinText(const QString& name) {
    const Time::Span wait = store->pinWait(name);
    return wait == Time::Span::zero()
               ? tr("Wrong PIN")
               : tr("Wrong PIN. Try again in {seconds} s.", {{"seconds", secondsToWait(wait)}});
}

Task<std::optional<QString>> newPinDialog(QString name) {
    const auto dialog = [name](LeaveWith<QString> leave) { return view<NewPinDialog>(leave, name); };
    co_return co_await ask<QString>(dialog);
}

Task<bool> signInDialog(QString name) {
    const auto dialog = [name](LeaveWith<bool> leave) { return view<SignInDialog>(leave, name); };
    const auto answer = co_await ask<bool>(dialog);
    co_return answer.value_or(false);
}
