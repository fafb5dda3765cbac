#include "ui/stock/used_devices.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/kit/view.h"
#include "ui/shared/looks.h"
#include "ui/shop/money_methods.h"
#include "ui/shop/open.h"
#include "ui/stock/buy_in.h"

namespace {

class SellUsedDialog : public View {
public:
    SellUsedDialog(LeaveWith<QString> leave, const UsedDevice& used)
        : leave(std::move(leave))
        , id(used.id)
        , bought(used.price)
        , price(used.askingPrice > 0 ? fmtNum(used.askingPrice) : QString()) {
        price.focus(true); // another price takes its place
    }

private:
    Element build() override {
        Choices<QString> ways;
        for (const QString& one : methods) ways.push_back({one, one});
        return dialogPanel(
            {.title = tr("Sell used device"),
             .body = column({field(tr("Price ({currency})", {{"currency", store->settings.currency}}), price)
                                 .help(tr("Bought for {amount}", {{"amount", fmtMoney(bought)}}))
                                 .autofocus()
                                 .onChange([this](const QString&) { refresh(); })
                                 .onSubmit([this] { sell(); }),
                             picker(tr("Paid by"), method, ways,
                                    [this](const QString& chosen) {
                                        method = chosen;
                                        refresh();
                                    })})
                         .gap(14),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(tr("Sell"), [this] { sell(); }).enabled(isComplete())},
             .width = 380});
    }

    bool isComplete() const { return parseNum(price.text()) > 0 && !method.isEmpty(); }

    void sell() {
        if (!isComplete()) return;
        const Ref<UsedDevice> used = store->find<UsedDevice>(id);
        if (!used) return leave(); // deleted elsewhere meanwhile
        const Ref<Sale> sale =
            edit([&](AppStore& shop) { return shop.sellUsedDevice(used, method, parseNum(price.text())); });
        leave(sale->id);
    }

    const LeaveWith<QString> leave;
    const QString id;
    const double bought;
    FieldText price;
    const QStringList methods = moneyMethods();
    QString method = methods.value(0);
};

Task<> sell(QString usedId) {
    const Ref<UsedDevice> used = store->find<UsedDevice>(usedId);
    if (!used) co_return;
    const auto saleId = co_await ask<QString>(
        [used](const LeaveWith<QString>& leave) { return view<SellUsedDialog>(leave, *used); });
    if (saleId) co_await showSaleDone(*saleId);
}

Element usedRow(const UsedDevice& used) {
    const Ref<Device> device = store->device(used.deviceId);
    const Ref<Customer> seller = store->customer(used.sellerId);
    QString name = device ? device->title() : tr("Used device");
    if (device && !device->serial.isEmpty()) name += " · " + device->serial;
    Elements words{
        text(name).weight(theme::semibold).cut(),
        caption(tr("Bought {date} from {name} for {amount}", {{"date", fmtDate(used.boughtAt)},
                                                              {"name", seller ? seller->name : QString()},
                                                              {"amount", fmtMoney(used.price)}}))
            .cut()};
    if (used.isSold())
        words.push_back(
            caption(tr("Sold {date} for {amount}", {{"date", fmtDate(used.soldAt.value_or(used.boughtAt))},
                                                    {"amount", fmtMoney(used.soldPrice)}}))
                .cut());
    const Element what =
        row({iconBadge(deviceIcon(device ? device->type : DeviceType::phone), theme::lavender, 34),
             column(std::move(words)).grow()});
    Elements all{device ? Element(press(what)
                                      .looks({.radius = 12}, {.fill = 0x08FFFFFF, .radius = 12})
                                      .padding(0, 6)
                                      .reach(10)
                                      .grow()
                                      .onTap([id = device->id] { return openDevice(id); }))
                        : Element(column({what}).padding(0, 6).grow())};
    if (!used.isSold()) all.push_back(softButton(tr("Sell"), [id = used.id] { return sell(id); }));
    return row(std::move(all)).gap(20).minHeight(56).key(used.id);
}

class UsedDevices : public View {
public:
    UsedDevices() { follow(*store); }

private:
    Element build() override {
        constexpr size_t soldShown = 30;
        Records<UsedDevice> inStock, sold;
        for (auto used = store->usedDevices.rbegin(); used != store->usedDevices.rend(); ++used)
            if (!(*used)->isSold())
                inStock.push_back(*used);
            else if (sold.size() < soldShown)
                sold.push_back(*used);

        Elements all{row({filledButton(
                         tr("Buy in a device"), [] { return buyInDevice(); }, "add")}),
                     group(tr("In stock ({n})", {{"n", int(inStock.size())}}), inStock)};
        if (!sold.empty()) all.push_back(group(tr("Sold"), sold));
        all.push_back(
            text(tr("Sold under the margin scheme for second-hand goods: the receipt shows no {tax}, and "
                    "{tax} is paid on the profit. Run a USB check from the device to attach a "
                    "verification report.",
                    {{"tax", tr(store->settings.taxName)}}))
                .font(12)
                .color(theme::secondary));
        return column(std::move(all)).gap(16);
    }

    static Element group(const QString& name, const Records<UsedDevice>& devices) {
        Elements all{title(name), space(6)};
        for (const Ref<UsedDevice>& used : devices) all.push_back(usedRow(*used));
        if (devices.empty()) all.push_back(padded({0, 4, 0, 8}, caption(tr("No used devices in stock."))));
        return panel(column(std::move(all))).padding({22, 20, 22, 12});
    }
};

} // namespace

Element usedDevicesView() { return view<UsedDevices>(); }
