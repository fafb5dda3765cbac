#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

// Second-hand devices: bought from customers, sold over the counter.

static LineItem lineFor(const QString& title, const QString& serial, double price) {
    return {.description = serial.isEmpty() ? title : title + " · " + serial, .qty = 1, .unitPrice = price};
}

Ref<UsedDevice> AppStore::buyInDevice(Ref<Device> device, const QString& idDocument, const QString& method,
                                      Ref<Customer> seller, double askingPrice, double price) {
    const Edit edit(*this);
    price = roundToCents(price);
    if (!(price > 0)) throw Refusal(tr("A buy-in needs a price"));
    if (idDocument.trimmed().isEmpty()) throw Refusal(tr("Check the seller's ID first"));
    device = storedOrGiven(device);
    seller = storedOrGiven(seller);

    const Ref<Purchase> purchase = savePurchase({.supplier = seller->name,
                                                 .reference = tr("Buy-in"),
                                                 .lines = {lineFor(device->title(), device->serial, price)},
                                                 .currency = settings.currency,
                                                 .method = method});
    if (isCreditMethod(method)) addCredit(seller, price);

    const Ref<UsedDevice> used = add(UsedDevice{.sellerId = seller->id,
                                                .deviceId = device->id,
                                                .price = price,
                                                .method = method,
                                                .idDocument = idDocument.trimmed(),
                                                .purchaseId = purchase->id,
                                                .askingPrice = askingPrice,
                                                .by = actor()});
    log(tr("Bought in {device} from {name}: {amount}",
           {{"device", device->title()}, {"name", seller->name}, {"amount", fmtMoney(price)}}));
    return used;
}

Task<Ref<UsedDevice>> AppStore::buyInSigned(BuyIn bought, QByteArray signature) {
    const QString name = co_await saveMedia(signature, bought.device.id + "_sig", "png");
    try {
        const Edit edit(*this);
        const Ref<Customer> known = customer(bought.seller.id);
        const Ref<Customer> seller = known ? known : upsertCustomer(bought.seller);
        bought.device.customerId = seller->id;
        const Ref<UsedDevice> used = buyInDevice(upsertDevice(bought.device), bought.idDocument,
                                                 bought.method, seller, bought.askingPrice, bought.price);
        change(used).signature = name;
        co_return stored(used);
    } catch (...) {
        discard(name);
        throw;
    }
}

Ref<Sale> AppStore::sellUsedDevice(Ref<UsedDevice> used, const QString& method, double price) {
    const Edit edit(*this);
    used = storedOrGiven(used);
    if (used->isSold()) throw Refusal(tr("This device is already sold"));
    const Ref<Device> known = device(used->deviceId);
    UsedDevice& own = change(used);
    const LineItem line =
        known ? lineFor(known->title(), known->serial, price) : lineFor(tr("Used device"), {}, price);
    const Ref<Sale> sale = createSale({line}, method, {.marginScheme = true});
    own.saleId = sale->id;
    own.soldPrice = sale->totals().gross;
    own.soldAt = sale->at;
    return sale;
}

void AppStore::takeBackUsedDevice(const Sale& sale) {
    const auto sold = std::ranges::find(usedDevices, sale.id, [](const auto& used) { return used->saleId; });
    if (sold == usedDevices.end()) return;
    UsedDevice& own = change(*sold);
    own.returnedSales << sale.id;
    own.saleId.reset();
    own.soldAt.reset();
    own.soldPrice = 0;
}
