#include "ui/frame/global_search.h"
#include "data/search_index.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/keys.h"
#include "ui/kit/layer.h"
#include "ui/kit/scroll.h"
#include "ui/shared/looks.h"
#include "ui/shop/open.h"
#include "util/money.h"

namespace {

struct Found {
    Records<Job> jobs;
    Records<Customer> customers;
    bool more = false;
    int count() const { return int(jobs.size() + customers.size()); }
};

Found search(const QString& query) {
    constexpr size_t mostJobs = 12, mostCustomers = 8;
    Found found{.jobs = store->search().jobs(query, SearchIndex::JobTexts::numbersAndNames),
                .customers = store->search().customers(query, SearchIndex::CustomerTexts::registrationNo)};
    std::stable_partition(found.jobs.begin(), found.jobs.end(),
                          [](const auto& job) { return isOpen(job->status); });
    found.more = found.jobs.size() > mostJobs || found.customers.size() > mostCustomers;
    found.jobs.resize(std::min(found.jobs.size(), mostJobs));
    found.customers.resize(std::min(found.customers.size(), mostCustomers));
    return found;
}

class SearchDialog : public View {
public:
    explicit SearchDialog(Leave leave)
        : leave(std::move(leave)) {
        store->search().prepare(); // before the first letter
    }

    Element build() override {
        const auto input = field("", typed)
                               .icon("search")
                               .hint(tr("Name, phone, job number or IMEI"))
                               .autofocus()
                               .name("global-search")
                               .onChange([this](const QString& text) {
                                   query = text.trimmed();
                                   found = query.isEmpty() ? Found() : search(query);
                                   selected = 0;
                                   scroller.to(0);
                                   refresh();
                               })
                               .onSubmit([this] { open(selected); });
        const auto content = column({padded({12, 12, 12, 8}, input), results()});
        return withKeys({{QKeySequence(Qt::Key_Down), [this] { move(1); }},
                         {QKeySequence(Qt::Key_Up), [this] { move(-1); }}},
                        box(content).look({.fill = theme::surface, .border = theme::line, .radius = 20}))
            .upTo(640);
    }

private:
    Element results() {
        const auto say = [](const QString& words) {
            return padded({20, 12, 20, 20}, text(words).color(theme::secondary));
        };
        if (query.isEmpty())
            return say(tr("Finds jobs and customers in every status, including collected ones."));
        if (!found.count()) return say(tr("Nothing found for \"{query}\".", {{"query", query}}));
        Elements rows;
        const auto heading = [&](const QString& words) {
            rows.push_back(padded({12, 12, 12, 6},
                                  text(words.toUpper()).font(11, theme::semibold, 1).color(theme::hint)));
        };
        if (!found.jobs.empty()) heading(tr("Jobs"));
        for (const auto& job : found.jobs) rows.push_back(jobRow(*job, int(rows.size()) - 1));
        if (!found.customers.empty()) heading(tr("Customers"));
        int index = int(found.jobs.size());
        for (const auto& customer : found.customers) rows.push_back(customerRow(*customer, index++));
        if (found.more) rows.push_back(say(tr("There are more results. Type more to narrow the search.")));
        return scroll(column(std::move(rows)).padding({8, 0, 8, 8})).with(scroller).grow();
    }

    Element rowOf(int index, Element badge, const QString& title, const QString& details,
                  Element atEnd = {}) {
        return press(
                   row({std::move(badge),
                        column({text(title).font(14, theme::semibold).cut(), caption(details).cut()}).grow(),
                        std::move(atEnd)}))
            .padding(10, 7)
            .look({.fill = index == selected ? 0x14FFFFFFu : 0u, .radius = 12})
            .name(QString("result-%1").arg(index))
            .role(Role::listItem, index == selected)
            .focusable(false)
            .onTap([this, index] { open(index); });
    }

    Element jobRow(const Job& job, int index) {
        const auto customer = store->customer(job.customerId);
        const auto device = store->device(job.deviceId);
        QStringList details{customer ? customer->name : QString(), labelOf(job.status)};
        if (const double balance = job.balance(store->settings);
            isOpen(job.status) && balance > moneyTolerance)
            details << tr("{amount} to pay", {{"amount", fmtMoney(balance)}});
        details.removeAll({});
        const Element collect = when(job.status == JobStatus::ready, [&] {
            return softButton(tr("Collect"),
                              [this, id = job.id] {
                                  leave();
                                  startFlow(collectJob(id));
                              })
                .of(job.number);
        });
        return rowOf(
            index,
            iconBadge(deviceIcon(device ? device->type : DeviceType::other), stageColor(job.status), 36),
            job.number + " · " + (device ? device->title() : QString()), details.join(" · "), collect);
    }

    Element customerRow(const Customer& customer, int index) {
        QStringList details{customer.phone, customer.email};
        details.removeAll({});
        const bool business = customer.kind == CustomerKind::business;
        return rowOf(index, iconBadge(business ? "business" : "person", theme::lavender, 36), customer.name,
                     details.join(" · "));
    }

    void move(int step) {
        const int to = std::clamp(selected + step, 0, std::max(0, found.count() - 1));
        if (to == selected) return;
        selected = to;
        refresh();
        scroller.reveal(QString("result-%1").arg(selected));
    }

    void open(int index) {
        if (index >= found.count()) return;
        leave();
        const int jobs = int(found.jobs.size());
        if (index < jobs)
            openJob(found.jobs[size_t(index)]->id);
        else
            startFlow(openCustomer(found.customers[size_t(index - jobs)]->id));
    }

    Leave leave;
    FieldText typed;
    Scroller scroller;
    QString query;
    Found found;
    int selected = 0;
};

} // namespace

Task<> showGlobalSearch() {
    openLayer([](Leave leave) { return view<SearchDialog>(leave); }, {.high = true});
    co_return;
}
