#include "data/store.h"
#include "network/shop_link.h"
#include "ui/documents/job_papers.h"
#include "ui/documents/sale_papers.h"
#include "ui/documents/share.h"
#include "ui/documents/shop_papers.h"
#include "ui/kit/messages.h"
#include "ui/shop/card.h"
#include "ui/today/cards.h"

namespace {

Task<> shareInvoice(QString jobId) {
    const Ref<Job> job = store->job(jobId);
    if (!job) co_return;
    try {
        co_await shareDocument(co_await jobPaper(*job, JobDoc::invoice));
    } catch (const std::exception&) {
        tellDocumentFailed(std::current_exception());
    }
}

void markSent(const QString& number) {
    if (shopLink) startFlow(shopLink->markSent(number));
    snack(tr("{number} marked as sent", {{"number", number}}));
}

QString nameAndContact(const Ref<Customer>& customer) {
    if (!customer) return {};
    const QString email = customer->email.trimmed();
    QStringList parts{customer->name, email.isEmpty() ? customer->phone.trimmed() : email};
    parts.removeAll({});
    return parts.join(" · ");
}

Element documentRow(const QString& number) {
    const auto job = std::ranges::find(
        store->jobs, number, [](const Ref<Job>& one) { return one->invoiceNumber.value_or(QString()); });
    const auto sale =
        std::ranges::find(store->sales, number, [](const Ref<Sale>& one) { return one->number; });
    const bool isInvoice = job != store->jobs.end(), isReceipt = !isInvoice && sale != store->sales.end();

    const Ref<Customer> customer = store->customer(isInvoice   ? (*job)->customerId
                                                   : isReceipt ? (*sale)->customerId.value_or(QString())
                                                               : QString());
    const Params params{{"number", number}};
    Elements words{nameLine(isInvoice ? tr("Invoice {number}", params) : tr("Receipt {number}", params))};
    if (const QString to = nameAndContact(customer); !to.isEmpty()) words.push_back(aboutLine(to));

    Elements buttons;
    if (isInvoice) buttons.push_back(textButton(tr("Share"), [id = (*job)->id] { return shareInvoice(id); }));
    if (isReceipt)
        buttons.push_back(
            textButton(tr("Print receipt"), [id = (*sale)->id] { return printSaleReceipt(id); }));
    buttons.push_back(iconButton(
        "check_circle_outline", tr("Mark as sent"), [number] { markSent(number); }, theme::good));
    return padded({0, 8, -8, 8},
                  wordsAndButtons(icon(isInvoice ? "description" : "receipt", 22, theme::lavender),
                                  std::move(words), std::move(buttons)))
        .key(number);
}

} // namespace

Element receiptsToSendCard() {
    QStringList numbers = shopLink ? shopLink->view().toSend : QStringList();
    numbers.removeDuplicates();
    if (numbers.isEmpty()) return {};
    return listCard(trn(double(numbers.size()), "1 receipt to send", "{n} receipts to send"), {},
                    each(numbers, documentRow));
}
