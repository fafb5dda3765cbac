#include "ui/collect/collect_page.h"
#include "models/format.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/picture.h"
#include "ui/kit/scroll.h"
#include "ui/kit/selectable.h"
#include "ui/kit/switches.h"
#include "ui/shop/allowed.h"
#include "ui/shop/pickup_time.h"
#include "ui/shop/tiles.h"

static constexpr int pageWidth = 1120;

Task<> showCollectPage(QString jobId) {
    if (!mayChangeData()) co_return;
    const auto page = [jobId](LeaveWith<bool> leave) { return view<CollectPage>(jobId, leave); };
    co_await ask<bool>(page, {.kind = LayerKind::page});
}

CollectPage::CollectPage(const QString& jobId, LeaveWith<bool> leave)
    : id(jobId)
    , leave(std::move(leave)) {
    follow(*store);
}

// --- What stands there ---

Element CollectPage::build() {
    const Ref<Job> job = store->job(id);
    const Action close = [this] {
        if (!busy) leave();
    };
    if (!job)
        return fullPage({.close = [this] { leave(); }, .body = centered(text(tr("This job was deleted.")))});
    amounts = handOverAmounts(*store, *job, terms());

    const Element payment = paymentPanel(*job);
    const Element handing = job->byPost ? postPanel(*job) : signaturePanel(*job);
    const Element panels =
        isWide() ? Element(row({filling(payment).grow(3), filling(handing).grow(2)}).across(Across::stretch))
                 : Element(column({payment, handing}).gap(12));
    const int side = pagePadding();
    QStringList about{customerOf(*job), deviceOf(*job).title};
    about.removeAll({});
    const Params number{{"number", job->number}};
    return fullPage(
        {.title = job->byPost ? tr("Send back {number}", number) : tr("Collect {number}", number),
         .close = close,
         .actions = {pickup(*job)},
         .body = scroll(column({column({panels}).upTo(pageWidth)}).across(Across::center).padding(side)),
         .bottom = ending(),
         .subtitle = about.join(" · ")});
}

Element CollectPage::pickup(const Job& job) {
    if (job.byPost) return {};
    const QString when =
        job.pickupAt ? tr("Comes at {time}", {{"time", fmtTime(*job.pickupAt)}}) : tr("Customer comes at…");
    return chip(
        when, [id = id] { return pickPickupTime(id); }, "schedule");
}

Element CollectPage::signaturePanel(const Job& job) {
    const bool isReport = !job.invoiceNumber && !paysNow();
    const auto printing =
        checkBox(isReport ? tr("Print the service report") : tr("Print the invoice"), print, [this](bool on) {
            print = on;
            refresh();
        });
    return panel(column({title(tr("Customer signs for the device")), space(18), signatureArea(), space(14),
                         caption(tr("Optional. The passcode is deleted when the job is collected.")), fill(),
                         space(24), hairline(), space(12), printing}),
                 0)
        .padding({isWide() ? 32 : 20, 32, isWide() ? 32 : 20, 23});
}

Element CollectPage::signatureArea() {
    const int height = isWide() ? 270 : 180;
    const auto sign = [this] { start(this->sign()); };
    if (signature)
        return press(picture(*signature).whole().height(height - 24))
            .look({.fill = theme::white, .radius = 18})
            .padding(16, 12)
            .height(height)
            .label(tr("Sign again"))
            .enabled(!busy)
            .onTap(sign);
    return press(row({icon("draw", 22), text(tr("Tap to sign")).font(15, theme::semibold)})
                     .gap(10)
                     .along(Along::center))
        .looks({.fill = theme::field, .border = theme::line, .radius = 18},
               {.fill = 0xFF191B1E, .border = theme::line, .radius = 18})
        .height(height)
        .enabled(!busy)
        .onTap(sign);
}

Element CollectPage::postPanel(const Job& job) {
    const Ref<Customer> customer = store->customer(job.customerId); // whose address may have come later
    QString address = job.returnAddress.trimmed();
    if (address.isEmpty() && customer) address = customer->address.trimmed();
    if (address.isEmpty()) address = tr("No address given");
    return panel(column({title(tr("Send back by post")), space(18), caption(tr("To")), space(4),
                         selectable(address).font(16), space(24), field(tr("Tracking number"), tracking)}),
                 0)
        .padding({isWide() ? 32 : 20, 32, isWide() ? 32 : 20, 24});
}

Element CollectPage::ending() {
    const bool takesMoney = paysNow() && !method.isEmpty();
    const QString label =
        takesMoney ? tr("Paid {amount}: hand over", {{"amount", fmtMoney(amounts.paid)}}) : tr("Hand over");
    const auto button = filledButton(
                            label, [this] { start(finish()); }, "check")
                            .name("hand-over")
                            .enabled(!busy);
    const auto wrong =
        when(!error.isEmpty(), [&] { return problem(error).weight(theme::semibold).lines(2); });
    if (!isWide()) return column({wrong, button}).gap(10);
    const auto line = row({column({wrong}).grow(), button}).gap(20);
    return column({Line(line).upTo(pageWidth)}).across(Across::center);
}

// --- What is chosen ---

HandOverTerms CollectPage::terms() const {
    return {.method = method,
            .part = partPayment ? std::optional(parseNum(part.text())) : std::nullopt,
            .withoutPayment = withoutPayment,
            .useCredit = useCredit};
}

bool CollectPage::paysNow() const { return amounts.due > 0 && !withoutPayment; }
bool CollectPage::paysInCash() const { return !method.isEmpty() && store->isCashMethod(method); }

void CollectPage::say(const QString& problem) {
    error = problem;
    refresh();
}
