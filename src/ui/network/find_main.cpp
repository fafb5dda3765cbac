#include "ui/network/find_main.h"
#include "network/shop_link.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/messages.h"
#include "ui/kit/view.h"
#include "ui/network/read_invite.h"

namespace {

class FindMain : public View {
public:
    explicit FindMain(Leave found)
        : found(std::move(found)) {}

private:
    Element build() override {
        Elements all;
        if (typing) {
            all.push_back(field(tr("6-digit code"), code)
                              .autofocus()
                              .align(Qt::AlignHCenter)
                              .onSubmit([this] { connectByCode(); })
                              .name("rescan-code"));
            all.push_back(
                filledButton(tr("Connect"), [this] { connectByCode(); }).enabled(!busy).name("rescan-go"));
        } else {
            all.push_back(filledButton(
                              tr("Scan the code"), [this] { start(scan()); }, "qr_code_scanner")
                              .enabled(!busy));
            all.push_back(textButton(tr("Type the code"), [this] {
                              typing = true;
                              say({});
                          }).enabled(!busy));
        }
        if (!error.isEmpty()) all.push_back(problem(error));
        return column(std::move(all)).gap(12);
    }
    void say(const QString& problem) {
        error = problem;
        refresh();
    }

    Task<> scan() {
        const InviteRead read = co_await shown(scanInvite());
        co_await use(read);
    }
    void connectByCode() {
        if (!busy) start(use(typedInvite(code.text())));
    }
    Task<> use(InviteRead read) {
        say(read.problem);
        if (!read.invite || !shopLink) co_return;
        busy = true;
        refresh();
        QString failure;
        try {
            co_await shown(shopLink->updateMain(*read.invite));
        } catch (const WrongShop&) {
            failure = tr("This code is for a different shop.");
        } catch (const JoinError& problem) {
            failure = reasonFor(problem.why);
        } catch (const std::exception&) {
            failure = friendlyError(std::current_exception());
        }
        busy = false;
        say(failure);
        if (failure.isEmpty()) found();
    }

    const Leave found;
    FieldText code;
    bool typing = false, busy = false;
    QString error;
};

} // namespace

Element findMainAgain(Leave found) { return view<FindMain>(std::move(found)); }
