#include "ui/job/money_tab.h"
#include "data/store.h"
#include "ui/job/money_panels.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

namespace {

class MoneyTab : public View {
public:
    explicit MoneyTab(QString id)
        : id(std::move(id)) {
        follow(*store);
    }

private:
    Element build() override {
        const Ref<Job> job = store->job(id);
        if (!job) return {};
        return scroll(column({balancePanel(*job), steps(*job)}).gap(12).padding(pagePadding()));
    }
    Element steps(const Job& job) const {
        const Element quote = quotePanel(job), invoice = invoicePanel(job), payments = paymentsPanel(job),
                      credits = creditNotesPanel(job), handOver = handOverPanel(job),
                      more = moreDocumentsPanel(job);
        if (!isWide()) return column({quote, invoice, payments, credits, handOver, more}).gap(12);
        return row({column({quote, invoice, more}).gap(12).grow(),
                    column({payments, credits, handOver}).gap(12).grow()})
            .across(Across::start);
    }

    const QString id;
};

} // namespace

Element moneyTab(const QString& jobId) { return view<MoneyTab>(jobId).key(jobId); }

Element moneyPanel(MoneyPanel parts) {
    const auto heading = row({title(parts.title), std::move(parts.mark)}).gap(10).minHeight(34);
    Elements top{parts.end.empty() ? Element(heading)
                                   : wrap({heading, row(std::move(parts.end)).gap(20).minHeight(34)})
                                         .gap(20, 2)
                                         .along(Along::between)};
    if (parts.about) top.push_back(std::move(parts.about));
    Elements all{column(std::move(top)).gap(1)};
    for (Element& part : parts.body) all.push_back(std::move(part));
    return panel(column(std::move(all)).gap(14)).padding({22, 15, 22, 20});
}

Element greyPill(const QString& label) { return pill(label, theme::white, theme::secondary); }
