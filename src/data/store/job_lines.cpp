#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

#include <cmath>
#include <limits>

// A job's parts and labour, and the stock that the parts come from.

// --- Prices ---

double AppStore::priceForJob(Ref<Job> job, double price) const {
    job = live(job);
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

bool AppStore::addLine(Ref<Job> job, const LineItem& line) {
    job = live(job);
    if (job->linesFrozen()) return false;
    job->lineItems.append(line);
    touch(job);
    return true;
}

std::optional<LineItem> AppStore::addItemToJob(Ref<Job> job, Ref<PriceItem> item) {
    job = live(job);
    if (job->linesFrozen()) return {};
    item = storedOrGiven(items, item);
    const LineItem line{.description = item->name,
                        .qty = 1,
                        .unitPrice = priceForJob(job, item->price),
                        .isPart = item->kind == ItemKind::part,
                        .itemId = item->id,
                        .unitCost = item->cost};
    job->lineItems.append(line);
    moveStock(line.itemId, -1);
    touch(job);
    return line;
}

void AppStore::addCallout(Ref<Job> job, bool callout, double distance) {
    job = live(job);
    if (job->linesFrozen()) return;
    if (callout && settings.calloutFee > 0)
        job->lineItems.append(feeLine(job, tr("Call-out fee"), settings.calloutFee));
    if (distance > 0 && settings.mileageRate > 0) {
        const QString unit = settings.miles ? tr("mi") : tr("km");
        const QString travel =
            tr("Travel ({distance} {unit})", {{"distance", fmtNum(distance)}, {"unit", unit}});
        job->lineItems.append(feeLine(job, travel, settings.mileageRate, distance));
    }
    touch(job);
}

void AppStore::removeLine(Ref<Job> job, const LineItem& line) {
    job = live(job);
    const int place = placeOf(job->lineItems, line);
    if (place < 0 || job->linesFrozen()) return;
    const LineItem removed = job->lineItems.takeAt(place);
    moveStock(removed.itemId, removed.qty);
    touch(job);
}

void AppStore::restoreLine(Ref<Job> job, const LineItem& line, int index) {
    job = live(job);
    if (job->linesFrozen()) return;
    job->lineItems.insert(std::clamp<qsizetype>(index, 0, job->lineItems.size()), line);
    moveStock(line.itemId, -line.qty);
    touch(job);
}

void AppStore::lineQtyChanged(Ref<Job> job, const LineItem& line, double oldQty) {
    const Ref<Job> own = live(job);
    if (own->linesFrozen()) return;
    if (own != job) {
        // The change was made in a copy: it goes to the same line of the stored job, if that is still there.
        const int place = placeOf(job->lineItems, line);
        if (place < 0 || place >= own->lineItems.size()) return;
        LineItem& kept = own->lineItems[place];
        if (kept.description != line.description || kept.itemId != line.itemId) return;
        oldQty = std::exchange(kept.qty, line.qty);
    }
    moveStock(line.itemId, oldQty - line.qty);
    touch(own);
}

// --- Stock ---

void AppStore::adjustStock(const std::optional<QString>& itemId, double by) {
    if (moveStock(itemId, by)) changed();
}

bool AppStore::moveStock(const std::optional<QString>& itemId, double by) {
    const Ref<PriceItem> part = item(itemId);
    if (!part || !part->stocked() || by == 0) return false;
    using Stock = std::numeric_limits<int>; // a barcode scanned into the quantity field goes far beyond
    part->stock = int(std::clamp<double>(part->stock + std::round(by), Stock::min(), Stock::max()));
    return true;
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
