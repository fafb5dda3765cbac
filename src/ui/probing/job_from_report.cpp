#include "ui/probing/job_from_report.h"
#include "data/edit.h"
#include "probing/report_job.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/shop/customer_field.h"
#include "ui/shop/open.h"

namespace {

class CustomerQuestion : public View {
public:
    explicit CustomerQuestion(LeaveWith<QString> leave)
        : leave(std::move(leave)) {}

private:
    Element build() override {
        const auto choose = [this](const QString& id) {
            customerId = id;
            refresh();
        };
        const auto create = [this] {
            if (!customerId.isEmpty()) leave(customerId);
        };
        return dialogPanel(
            {.title = tr("Create a job from this report"),
             .body =
                 customerField({.typed = typed, .chosen = customerId, .choose = choose, .submit = create}),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(tr("Create job"), create).enabled(!customerId.isEmpty())}});
    }

    const LeaveWith<QString> leave;
    FieldText typed;
    QString customerId;
};

} // namespace

Task<> askForJobFrom(DeviceReport report) {
    const auto customerId =
        co_await ask<QString>([](const LeaveWith<QString>& leave) { return view<CustomerQuestion>(leave); });
    if (!customerId) co_return;
    // Another computer may have done so meanwhile.
    if (!store->customer(*customerId)) co_return snack(tr("This customer was deleted."));
    openJob(edit([&](AppStore& shop) { return createJobFrom(report, *customerId, shop)->id; }));
}
