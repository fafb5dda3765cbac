#include "ui/stock/buy_in.h"
#include "data/store.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"
#include "ui/shared/signature.h"
#include "ui/shop/allowed.h"
#include "ui/shop/record_dialog.h"

namespace {

struct Bought {
    QString name, phone, idDocument;
    DeviceType type = DeviceType::phone;
    QString brand, model, serial;
    std::optional<double> price;
    QString method;
    std::optional<double> askingPrice;
};

// A gift card can't pay a seller; credit at the shop can.
QStringList methodsForSellers() {
    QStringList methods = store->settings.paymentMethods;
    methods.removeIf([](const QString& method) { return store->isGiftCardMethod(method); });
    if (std::ranges::none_of(methods, [](const QString& method) { return store->isCreditMethod(method); }))
        methods << store->settings.methodName(store->settings.creditMethod);
    return methods;
}

class BuyInDialog : public View {
public:
    explicit BuyInDialog(LeaveWith<Bought> leave)
        : leave(std::move(leave)) {
        form.submit = [this] { next(); };
        this->leave.ask([this] { return mayLeave(); });
    }

private:
    Element build() override {
        return dialogPanel(
            {.title = tr("Buy in a device"),
             .body = column({part(tr("Seller"), seller()), part(tr("Device"), device()),
                             part(tr("Price"), price())})
                         .gap(26),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(tr("Next: signature"), [this] { next(); }).enabled(isComplete())},
             .width = 460});
    }

    static Element part(const QString& name, Elements fields) {
        fields.insert(fields.begin(), title(name));
        return column(std::move(fields)).gap(14);
    }
    static Element besides(Element first, Element second) {
        return pairOf(std::move(first), std::move(second), {.from = 400, .below = 14});
    }

    Elements seller() {
        return {besides(form.input(tr("Name\4person"), &Bought::name).capitals().autofocus(),
                        form.input(tr("Phone"), &Bought::phone)),
                form.input(tr("ID checked"), &Bought::idDocument)
                    .help(tr("Type and number, e.g. driving licence 12345678"))};
    }
    Elements device() {
        Choices<DeviceType> types;
        for (const DeviceType one : allOf<DeviceType>()) types.push_back({one, labelOf(one)});
        return {
            besides(form.picker(tr("Type"), &Bought::type, types), form.input(tr("Brand"), &Bought::brand)),
            besides(form.input(tr("Model"), &Bought::model),
                    form.input(tr("IMEI or serial number"), &Bought::serial))};
    }
    Elements price() {
        Choices<QString> methods;
        for (const QString& one : methodsForSellers()) methods.push_back({one, one});
        return {besides(form.input(tr("Price paid ({currency})", {{"currency", store->settings.currency}}),
                                   &Bought::price),
                        form.picker(tr("Paid by"), &Bought::method, methods)),
                form.input(tr("Selling price (optional)"), &Bought::askingPrice)};
    }

    bool isComplete() const {
        return !form->name.isEmpty() && !form->idDocument.isEmpty() && !form->model.isEmpty() &&
               form->price.value_or(0) > 0 && !form->method.isEmpty();
    }
    void next() {
        if (isComplete() && form.check()) leave(*form);
    }
    Task<bool> mayLeave() {
        if (!form.hasTyped()) co_return true;
        co_return co_await askToDiscard();
    }

    const LeaveWith<Bought> leave;
    Form<Bought> form{Bought{.method = methodsForSellers().value(0)}, [this] { refresh(); }};
};

// Somebody with this number is known already, however it is written.
Customer sellerOf(const Bought& bought) {
    const QString phone = digitsOf(bought.phone);
    if (!phone.isEmpty())
        for (const Ref<Customer>& known : store->customers)
            if (digitsOf(known->phone) == phone) return *known;
    return {.name = bought.name, .phone = bought.phone};
}

} // namespace

Task<> buyInDevice() {
    if (!mayChangeData()) co_return;
    const auto bought =
        co_await ask<Bought>([](const LeaveWith<Bought>& leave) { return view<BuyInDialog>(leave); });
    if (!bought) co_return;
    const Params price{{"amount", fmtMoney(*bought->price)}};
    const auto signature = co_await captureSignature(
        {tr("Seller signature"), tr("I own this device, may sell it, and accept {amount} for it.", price)});
    if (!signature) co_return;
    const Ref<UsedDevice> used =
        co_await shopKeeper().buyInSigned({.seller = sellerOf(*bought),
                                           .device = {.type = bought->type,
                                                      .brand = bought->brand,
                                                      .model = bought->model,
                                                      .serial = bought->serial},
                                           .idDocument = bought->idDocument,
                                           .method = bought->method,
                                           .price = *bought->price,
                                           .askingPrice = bought->askingPrice.value_or(0)},
                                          *signature);
    const Ref<Device> device = store->device(used->deviceId);
    snack(tr("{device} bought in for {amount}",
             {{"device", device ? device->title() : tr("Used device")}, {"amount", fmtMoney(used->price)}}));
}
