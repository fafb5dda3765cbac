#include "ui/job/callout_dialog.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/switches.h"
#include "ui/kit/view.h"

namespace {

class CalloutDialog : public View {
public:
    CalloutDialog(Leave leave, QString jobId)
        : leave(std::move(leave))
        , jobId(std::move(jobId)) {
        follow(*store);
    }

private:
    Element build() override {
        const AppSettings& shop = store->settings;
        const bool hasFee = shop.calloutFee > 0, hasRate = shop.mileageRate > 0;
        const auto cancel = textButton(tr("Cancel"), [this] { leave(); });
        if (!hasFee && !hasRate)
            return dialog(
                text(tr("Set your call-out fee and travel rate in Settings › Warnings and call-outs "
                        "first."))
                    .color(theme::secondary),
                {cancel});
        Elements parts;
        if (hasFee)
            parts.push_back(checkBox(tr("Call-out fee ({amount})", {{"amount", fmtMoney(shop.calloutFee)}}),
                                     withFee, [this](bool on) { withFee = on, refresh(); }));
        if (hasRate) parts.push_back(distanceField());
        parts.push_back(text(tr("Adds {amount} as labour lines.", {{"amount", fmtMoney(total())}}))
                            .color(theme::secondary));
        return dialog(column(std::move(parts)).gap(14), {cancel, filledButton(tr("Add"), [this] {
                                                                     add();
                                                                 }).enabled(total() > 0 && !isWrong())});
    }
    static Element dialog(Element body, Elements actions) {
        return dialogPanel({.title = tr("Call-out and travel"),
                            .body = std::move(body),
                            .actions = std::move(actions),
                            .width = 420});
    }

    Element distanceField() {
        const AppSettings& shop = store->settings;
        const QString unit = shop.miles ? tr("mi") : tr("km");
        return field(tr("Distance there and back ({unit})", {{"unit", unit}}), distance)
            .help(tr("{rate} per {unit}", {{"rate", fmtMoney(shop.mileageRate)}, {"unit", unit}}))
            .error(isWrong() ? tr("Type a number") : QString())
            .autofocus()
            .onChange([this](const QString&) { refresh(); })
            .onSubmit([this] { add(); });
    }

    bool isWrong() const { return !distance.isBlank() && !readNum(distance.text()); }
    double way() const { return std::max(0.0, parseNum(distance.text())); }
    double total() const {
        const AppSettings& shop = store->settings;
        return (withFee ? std::max(0.0, shop.calloutFee) : 0) + way() * std::max(0.0, shop.mileageRate);
    }

    void add() {
        if (!(total() > 0) || isWrong()) return;
        const Ref<Job> job = store->job(jobId);
        if (!job || job->linesFrozen())
            snack(tr("The lines of this job can't be changed any more."));
        else
            edit([&](AppStore& shop) { shop.addCallout(job, withFee, way()); });
        leave();
    }

    const Leave leave;
    const QString jobId;
    bool withFee = store->settings.calloutFee > 0;
    FieldText distance;
};

} // namespace

void showCalloutDialog(const QString& jobId) {
    openLayer([jobId](const Leave& leave) { return view<CalloutDialog>(leave, jobId); }, {});
}
