#include "ui/today/goal_dialog.h"
#include "data/edit.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/shop/record_dialog.h"

namespace {

struct Goal {
    double perMonth = 0;
};

class GoalDialog : public View {
public:
    explicit GoalDialog(LeaveWith<double> leave)
        : leave(std::move(leave))
        , form({store->settings.monthlyGoal}, [this] { refresh(); }) {
        form.submit = [this] { save(); };
    }

private:
    Element build() override {
        Elements actions;
        if (store->settings.monthlyGoal > 0) {
            actions.push_back(riskyButton(tr("Remove goal"), [this] { leave(0); }));
            actions.push_back(fill());
        }
        for (Element& button : cancelAndSave([this] { leave(); }, [this] { save(); }))
            actions.push_back(std::move(button));
        const QString label =
            tr("Revenue goal per month ({currency})", {{"currency", store->settings.currency}});
        return dialogPanel({.title = tr("Monthly goal"),
                            .body = form.input(label, &Goal::perMonth).autofocus(),
                            .actions = std::move(actions),
                            .width = 420});
    }
    void save() {
        if (form.check()) leave(std::max(0.0, form->perMonth));
    }

    const LeaveWith<double> leave;
    Form<Goal> form;
};

} // namespace

Task<> showGoalDialog() {
    const auto goal =
        co_await ask<double>([](const LeaveWith<double>& leave) { return view<GoalDialog>(leave); });
    if (goal) edit([&](AppStore& shop) { shop.settings.monthlyGoal = *goal; });
}
