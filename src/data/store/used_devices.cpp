#include "data/records.h"
#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

// Second-hand devices: bought from customers, sold over the counter.

static LineItem lineFor(const QString& title, const QString& serial, double price) {
    return {.description = serial.isEmpty() ? title : title + " · " + serial, .qty = 1, .unitPrice = price};
}

Records<UsedDevice> AppStore::usedInStock() const {
    return recordsWhere(usedDevices, [](const UsedDevice& used) { return !used.isSold(); });
}

Ref<UsedDevice> AppStore::buyInDevice(Ref<Device> device, const QString& idDocument, const QString& method,
                                      Ref<Customer> seller, double askingPrice, double price) {
    price = roundToCents(price);
    if (!(price > 0)) throw Refusal(tr("A buy-in needs a price"));
    if (idDocument.trimmed().isEmpty()) throw Refusal(tr("Check the seller's ID first"));
    device = storedOrGiven(devices, device);
    seller = storedOrGiven(customers, seller);

    const auto purchase =
        std::make_shared<Purchase>(Purchase{.supplier = seller->name,
                                            .reference = tr("Buy-in"),
                                            .lines = {lineFor(device->title(), device->serial, price)},
                                            .currency = settings.currency,
                                            .method = method});
    const OneOperation whole(*this);
    savePurchase(purchase);
    if (isCreditMethod(method)) seller->credit = roundToCents(seller->credit + price);

    const auto used = std::make_shared<UsedDevice>(UsedDevice{.sellerId = seller->id,
                                                              .deviceId = device->id,
                                                              .price = price,
                                                              .method = method,
                                                              .idDocument = idDocument.trimmed(),
                                                              .purchaseId = purchase->id,
                                                              .askingPrice = askingPrice,
                                                              .by = actor()});
    usedDevices.push_back(used);
    log(tr("Bought in {device} from {name}: {amount}",
           {{"device", device->title()}, {"name", seller->name}, {"amount", fmtMoney(price)}}));
    changed();
    return used;
}

Task<> AppStore::setUsedSignature(Ref<UsedDevice> used, QByteArray png) {
    const QString name = co_await saveMedia(png, used->id + "_sig", "png");
    used = storedOrGiven(usedDevices, used);
    if (used->signature) deleteMedia({*used->signature});
    used->signature = name;
    changed();
}

Ref<Sale> AppStore::sellUsedDevice(Ref<UsedDevice> used, const QString& method, double price) {
    used = storedOrGiven(usedDevices, used);
    if (used->isSold()) throw Refusal(tr("This device is already sold"));
    const Ref<Device> known = device(used->deviceId);
    const LineItem line =
        known ? lineFor(known->title(), known->serial, price) : lineFor(tr("Used device"), {}, price);
    const OneOperation whole(*this);
    const Ref<Sale> sale = createSale({line}, method, {.marginScheme = true});
    used->saleId = sale->id;
    used->soldPrice = sale->totals().gross;
    used->soldAt = sale->at;
    changed();
    return sale;
}
