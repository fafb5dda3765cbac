#include "data/store.h"
#include "models/fields.h"
#include "models/format.h"
#include "util/money.h"

#include <cmath>

// A job's parts and labour, and the stock that the parts come from.

// --- Prices ---

double AppStore::priceForJob(Ref<Job> job, double price) const {
    job = storedOrGiven(job);
    const double withTax = 1 + job->taxRate.value_or(settings.taxRate) / 100;
    const bool jobIncludesTax = job->pricesIncludeTax.value_or(settings.pricesIncludeTax);
    if (settings.pricesIncludeTax && !jobIncludesTax) price /= withTax;
    if (!settings.pricesIncludeTax && jobIncludesTax) price *= withTax;
    return roundToCents(price);
}

LineItem AppStore::feeLine(const Ref<Job>& job, const QString& description, double fee, double qty) const {
    return {.description = description, .qty = qty, .unitPrice = priceForJob(job, fee), .isPart = false};
}

bool AppStore::isDiscount(Ref<Job> job, const LineItem& line) const {
    const Ref<PriceItem> listed = item(line.itemId);
    return listed && line.unitPrice < priceForJob(job, listed->price) - moneyTolerance;
}

// --- Lines ---

// The place of the line itself, else of the first that reads the same, else -1: lines have no id.
static qsizetype placeIn(const QList<LineItem>& lines, const LineItem& line) {
    auto found = std::ranges::find_if(lines, [&](const LineItem& own) { return &own == &line; });
    if (found == lines.end())
        found = std::ranges::find_if(lines, [&](const LineItem& own) { return sameRecord(own, line); });
    return found == lines.end() ? -1 : found - lines.begin();
}

bool AppStore::addLine(Ref<Job> job, const LineItem& line) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (job->linesFrozen()) return false;
    Job& own = change(job);
    own.lineItems.append(line);
    touch(own);
    return true;
}

std::optional<LineItem> AppStore::addItemToJob(Ref<Job> job, Ref<PriceItem> item) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (job->linesFrozen()) return {};
    Job& own = change(job);
    item = storedOrGiven(item);
    const LineItem line{.description = item->name,
                        .qty = 1,
                        .unitPrice = priceForJob(job, item->price),
                        .isPart = item->kind == ItemKind::part,
                        .itemId = item->id,
                        .unitCost = item->cost};
    own.lineItems.append(line);
    moveStock(line.itemId, -1);
    touch(own);
    return line;
}

void AppStore::addCallout(Ref<Job> job, bool callout, double distance) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (job->linesFrozen()) return;
    Job& own = change(job);
    if (callout && settings.calloutFee > 0)
        own.lineItems.append(feeLine(job, tr("Call-out fee"), settings.calloutFee));
    if (distance > 0 && settings.mileageRate > 0) {
        const QString unit = settings.miles ? tr("mi") : tr("km");
        const QString travel =
            tr("Travel ({distance} {unit})", {{"distance", fmtNum(distance)}, {"unit", unit}});
        own.lineItems.append(feeLine(job, travel, settings.mileageRate, distance));
    }
    touch(own);
}

void AppStore::removeLine(Ref<Job> job, const LineItem& line) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    const qsizetype place = placeIn(job->lineItems, line);
    if (place < 0 || job->linesFrozen()) return;
    Job& own = change(job);
    const LineItem removed = own.lineItems.takeAt(place);
    moveStock(removed.itemId, removed.qty);
    touch(own);
}

void AppStore::restoreLine(Ref<Job> job, const LineItem& line, int index) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (job->linesFrozen()) return;
    Job& own = change(job);
    own.lineItems.insert(std::clamp<qsizetype>(index, 0, own.lineItems.size()), line);
    moveStock(line.itemId, -line.qty);
    touch(own);
}

void AppStore::changeLine(Ref<Job> job, const LineItem& line, const LineItem& edited) {
    const Edit edit(*this);
    const qsizetype place = placeIn(job->lineItems, line);
    job = storedOrGiven(job);
    if (place < 0 || place >= job->lineItems.size() || job->linesFrozen()) return;
    // Another computer may have changed the lines meanwhile.
    const LineItem before = job->lineItems[place];
    if (before.description != line.description || before.itemId != line.itemId) return;
    Job& own = change(job);
    own.lineItems[place] = edited;
    moveStock(before.itemId, before.qty);
    moveStock(edited.itemId, -edited.qty);
    touch(own);
}

// --- Stock ---

void AppStore::adjustStock(const std::optional<QString>& itemId, double by) {
    const Edit edit(*this);
    moveStock(itemId, by);
}

void AppStore::moveStock(const std::optional<QString>& itemId, double by) {
    const Ref<PriceItem> part = item(itemId);
    if (!part || !part->stocked() || by == 0) return;
    change(part).stock = PriceItem::asStock(part->stock + std::round(by));
}

// What a credit note has put back into stock is there already.
void AppStore::moveStockOfLines(const Job& job, int sign) {
    for (int i = 0; i < job.lineItems.size(); ++i)
        moveStock(job.lineItems[i].itemId, sign * (job.lineItems[i].qty - job.restockedQty(i)));
}

void AppStore::returnStock(Job& job) {
    if (std::exchange(job.stockReturned, true)) return;
    moveStockOfLines(job, +1);
}

void AppStore::takeStock(Job& job) {
    if (!std::exchange(job.stockReturned, false)) return;
    moveStockOfLines(job, -1);
}
