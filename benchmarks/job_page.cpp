/*
 * Measures two things on jobs that were filled up first: opening them, and the slowest of forty
 * keys typed into the findings. measure fills five jobs and opens them one after another, then
 * opens the last again at its diagnose tab for the typing. It relies on the shop that fillShop has
 * put in place.
 */
#include "data/edit.h"
#include "support/big_shop.h"
#include "support/measure_screens.h"
#include "support/typing.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <QElapsedTimer>

// The job page in a shop of many years: opening a job on which much was done, and typing its findings.

static void fill(Job& job) {
    job.checks.resize(23), job.lineItems.resize(30), job.notes.resize(40), job.photos.resize(9);
    for (int i = 0; i < 23; ++i) job.checks[i].key = QString::number(i), job.checks[i].label = "Check";
    for (LineItem& line : job.lineItems) line.description = "Part", line.unitPrice = 100;
    for (NoteEntry& note : job.notes) note.text = "What was found and told to the customer";
    for (int i = 0; i < 9; ++i) job.photos[i].file = QString("photo%1.jpg").arg(i);
}

// Each key is timed alone and the worst one kept, since an average would hide a single stutter.
static double slowestKey() {
    double worst = 0;
    for (int i = 0; i < 40; ++i)
        worst = std::max(worst, milliseconds(1, [] { return pressKey(Qt::Key_A, "a"), 0; }));
    return worst;
}

// Only the ShopData part is assigned; the rest of the AppStore stays as it is.
static void fillShop(AppStore& shop) { static_cast<ShopData&>(shop) = makeBigShop().data; }

static void measure(Window& window) {
    std::vector<QString> ids;
    edit([&](AppStore& all) {
        for (int i = 0; i < 5; ++i) {
            // Takes the jobs 0, 1000, up to 4000, so the shop needs at least 4001 of them.
            const Ref<Job> job = all.jobs[size_t(i) * 1000];
            fill(all.change(job));
            ids.push_back(job->id);
        }
    });
    turn();
    size_t next = 0;
    figure("open_job_ms",
           milliseconds(5,
                        [&] {
                            // Another job for each run, so the number of runs must not exceed the
                            // five ids.
                            openJob(ids[next++]);
                            turn();
                            return 0;
                        }),
           "ms");
    openJob(ids.back(), JobTab::diagnose);
    turn();
    auto* findings = window.findChildren<QWidget*>("findings").value(0);
    if (!findings) std::exit(1); // figures of a wrong result are worth nothing
    findings->setFocus();
    // Nobody types while the page still moves into place.
    QElapsedTimer opened;
    for (opened.start(); opened.elapsed() < 400;) turn();
    const QString before = store->job(ids.back())->findings;
    const double worst = slowestKey();
    // Unchanged findings mean that the keys never reached the field.
    if (store->job(ids.back())->findings == before) std::exit(1);
    figure("job_keystroke_worst_ms", worst, "ms");
}

int main(int argc, char** argv) { return measureScreens(argc, argv, fillShop, measure); }
