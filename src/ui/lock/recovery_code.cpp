#include "ui/lock/recovery_code.h"
#include "data/store.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/selectable.h"
#include "ui/kit/view.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

class RecoveryCodeDialog : public View {
public:
    RecoveryCodeDialog(LeaveWith<bool> leave, QString code)
        : leave(std::move(leave))
        , code(std::move(code)) {
        // Whoever signs in next must not find it here.
        follow(*store, [this] {
            if (!store->isOwner()) this->leave();
        });
    }

private:
    Element build() override {
        auto words =
            text(tr("If the owner PIN is forgotten, this code turns the PIN lock off. Write it down and keep "
                    "it away from the till. It is shown only now."));
        const auto copy = [this] { QGuiApplication::clipboard()->setText(code); };
        const auto shown = box(centered(selectable(code).font(24, theme::extrabold).name("recovery-code")))
                               .look({.fill = theme::field, .border = theme::line, .radius = 14})
                               .padding(12, 18);
        return dialogPanel({
            .title = tr("Your recovery code"),
            .body = column({words.color(theme::secondary), shown}).gap(18),
            .actions = {textButton(tr("Copy"), copy, "content_copy"),
                        filledButton(tr("I wrote it down"), [this] { leave(true); })},
        });
    }
    LeaveWith<bool> leave;
    const QString code;
};

} // namespace

// Who turns on the PIN lock and the main frame may both ask for it in the same moment: there is one dialog,
// and the others wait until it has closed. An answer has one who waits.
using Others = std::vector<Answer<bool>>;
static std::weak_ptr<Others> dialogNow;

static Task<> makeAndShow(std::shared_ptr<Others> others) {
    dialogNow = others;
    const QString code = co_await shopKeeper().createRecoveryCode();
    const auto dialog = [code](LeaveWith<bool> leave) {
        leave.ask([]() -> Task<bool> { co_return false; }); // only the button says that it was written down
        return view<RecoveryCodeDialog>(leave, code);
    };
    co_await ask<bool>(dialog);
    for (const Answer<bool>& closed : *others) closed.give(true);
}

static Task<> waitForDialog(Answer<bool>::Wait closed) { co_await closed; }

Task<> recoveryCodeDialog() {
    if (const auto others = dialogNow.lock()) return waitForDialog(others->emplace_back());
    return makeAndShow(std::make_shared<Others>());
}
