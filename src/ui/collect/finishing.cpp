#include "data/edit.h"
#include "models/format.h"
#include "ui/collect/collect_page.h"
#include "ui/documents/job_papers.h"
#include "ui/documents/real_number.h"
#include "ui/kit/messages.h"
#include "ui/shared/signature.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"
#include "util/money.h"

Task<> CollectPage::sign() {
    const auto signedNow = co_await shown(captureSignature(
        {tr("Collection signature"), tr("I have received my device and the items listed on the receipt.")}));
    if (!signedNow) co_return;
    signature = signedNow;
    signatureStored = false;
    refresh();
}

QString CollectPage::whatIsMissing() const {
    if (!paysNow()) return {};
    if (method.isEmpty()) return tr("Choose how the customer pays.");
    const auto at = [](const FieldText& field, const QString& problem) {
        field.focus(true);
        return problem;
    };
    if (partPayment && amounts.paid <= 0) return at(part, tr("Enter the amount the customer pays now."));
    if (partPayment && amounts.paid > amounts.due + moneyTolerance)
        return at(part, tr("The amount is more than what is left to pay."));
    if (paysInCash() && !cash.isBlank() && parseNum(cash.text()) + moneyTolerance < amounts.paid)
        return at(cash, tr("The cash received is less than the total."));
    return {};
}

Task<> CollectPage::finish() {
    const Ref<Job> job = store->job(id);
    if (busy || !job || !mayChangeData()) co_return;
    amounts = handOverAmounts(*store, *job, terms());
    if (const QString missing = whatIsMissing(); !missing.isEmpty()) co_return say(missing);
    if (amounts.unpaid > moneyTolerance && !mainReachable()) co_return say(needsMainText());

    busy = true;
    say({});
    QString problem;
    try {
        co_await handOverAndPrint();
    } catch (const MainUnavailable&) {
        problem = needsMainText();
        snack(problem);
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    busy = false;
    say(problem);
}

Task<> CollectPage::handOverAndPrint() {
    const HandOverAmounts agreed = amounts;
    if (signature && !signatureStored) {
        co_await shown(shopKeeper().setSignature(store->job(id), *signature, true));
        signatureStored = true; // not again when something fails from here on
    }
    const Ref<Job> job = store->job(id);
    if (!job) co_return;
    // Another computer of the shop may have been quicker.
    if (!isOpen(job->status)) throw ShownError(tr("{number} is closed already.", {{"number", job->number}}));
    if (handOverAmounts(*store, *job, terms()) != agreed)
        throw ShownError(tr("The amount to pay has changed. Check it, then hand over."));
    edit([&](AppStore& shop) { handOver(shop, id, terms(), tracking.text()); });

    QString printProblem;
    bool numberLate = false;
    if (print) {
        const auto invoiceNumber = [id = id] {
            const Ref<Job> now = store->job(id);
            return now ? now->invoiceNumber.value_or(QString()) : QString();
        };
        numberLate = !co_await shown(realNumberCame(invoiceNumber));
        const JobDoc doc = invoiceNumber().isEmpty() ? JobDoc::report : JobDoc::invoice;
        if (!numberLate) printProblem = co_await shown(tryToPreview(id, doc));
    }
    tellDone(printProblem, numberLate);
    leave();
}

void CollectPage::tellDone(const QString& printProblem, bool numberLate) {
    const Ref<Job> job = store->job(id);
    const bool isFine = printProblem.isEmpty() && !numberLate;
    if (isFine && !store->settings.reviewUrl.trimmed().isEmpty())
        return offerMessage(id, MessageKind::review);
    QString done = numberLate ? tr("Paid · receipt on its way")
                              : tr("{number} collected", {{"number", job ? job->number : QString()}});
    if (!printProblem.isEmpty())
        done += ". " + tr("Could not create the document: {error}", {{"error", printProblem}});
    snack(done);
}
