#include "ui/network/network_panel.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/switches.h"
#include "ui/kit/view.h"
#include "ui/network/add_device.h"
#include "ui/network/customer_screens.h"
#include "ui/network/join_page.h"
#include "ui/network/leave_shop.h"
#include "ui/network/link_dot.h"
#include "ui/shop/card.h"

namespace {

QString nameOf(const DeviceEntry& device) {
    return device.name.empty() ? tr("Device") : QString::fromStdString(device.name);
}

Task<> removeDevice(QString id, QString name) {
    const bool sure =
        co_await confirm({.title = tr("Remove {name}?", {{"name", name}}),
                          .message = tr("It can no longer see or change the shop's data. Its copy is cleared "
                                        "the next time it connects."),
                          .confirmLabel = tr("Remove"),
                          .destructive = true});
    if (sure && shopLink) co_await shopLink->removeDevice(id);
}

class NetworkPanel : public View {
public:
    NetworkPanel() {
        if (shopLink) follow(*shopLink);
        follow(*store);
    }

private:
    Element build() override {
        if (!shopLink) return {};
        const LinkView& now = shopLink->view();
        const bool main = now.role == LinkRole::main;
        Elements all{row({title(tr("Shop network")).grow(),
                          when(main, [] { return pill(tr("Main computer"), theme::good, theme::mint); })})};
        if (const auto dot = linkDot(now))
            all.push_back(
                row({dotOf(dot->color, 10), text(dot->text).weight(theme::semibold).grow()}).gap(10));
        const Elements rows = main                           ? mainRows()
                              : now.role == LinkRole::member ? memberRows(now.mainName)
                                                             : soloRows();
        all.insert(all.end(), rows.begin(), rows.end());
        return panel(column(std::move(all)).gap(16));
    }

    static Text about(const QString& words) { return text(words).color(theme::secondary); }
    static Element addButton() {
        return filledButton(tr("Add a device"), addDevice, "link").name("add-device");
    }

    static Elements soloRows() {
        return {about(tr("Let your other computers, tablets and phones work on the same data, over your own "
                         "Wi-Fi. No internet needed.")),
                wrap({addButton(), outlinedButton(tr("Join my shop"), showJoinPage, "qr_code_scanner")})};
    }
    static Elements memberRows(const QString& mainName) {
        Elements all{infoRow(tr("Main computer"), mainName),
                     about(tr("This device works on the shop's data from the main computer."))};
        if (auto leave = leaveShopButton()) all.push_back(row({std::move(*leave)}));
        return all;
    }
    static Elements mainRows() {
        Elements all{about(tr("This is the main computer. It keeps the shop's records and gives out the "
                              "numbers. Keep it on while the shop is open.")),
                     row({addButton()}),
                     hairline(),
                     startSwitch(),
                     hairline(),
                     text(tr("Devices")).weight(theme::semibold)};
        const auto devices = shopLink->devices();
        for (const DeviceEntry& device : devices) all.push_back(deviceRow(device));
        if (devices.empty()) all.push_back(about(tr("No devices yet.")));
        all.push_back(hairline());
        all.push_back(wordsAndButtons(
            {},
            {text(tr("Screens for customers")).weight(theme::semibold),
             caption(tr("Open these in the browser of any screen or tablet on the shop Wi-Fi: the pickup "
                        "board, the counter screen and self check-in. Nothing to install."))},
            {outlinedButton(tr("Show the addresses"), showCustomerScreens)}));
        return all;
    }
    static Element startSwitch() {
        const auto change = [](bool on) {
            edit([on](AppStore& shop) { shop.settings.startWithComputer = on; });
        };
        return switchRow(tr("Start with the computer"),
                         tr("Opens Quelmo when the computer starts, so the other devices can connect."),
                         store->settings.startWithComputer, change);
    }
    static Element deviceRow(const DeviceEntry& device) {
        const QString id = QString::fromStdString(device.id), name = nameOf(device);
        const bool phone = device.platform == "android" || device.platform == "ios";
        QStringList about{platformName(QString::fromStdString(device.platform)),
                          tr("Joined {when}", {{"when", fmtDateTime(device.joinedAt)}}),
                          device.lastSeen ? tr("Last seen {when}", {{"when", fmtDateTime(*device.lastSeen)}})
                                          : tr("Not connected yet")};
        about.removeAll({});
        return row({iconBadge(phone ? "smartphone" : "computer", theme::lavender),
                    column({text(name).weight(theme::semibold).cut(), caption(about.join(" · ")).cut()})
                        .grow(),
                    iconButton(
                        "link_off", tr("Remove"), [id, name] { return removeDevice(id, name); },
                        theme::error)})
            .key(id);
    }
};

} // namespace

QString platformName(const QString& platform) {
    static const QHash<QString, QString> names{{"windows", "Windows"},
                                               {"macos", "macOS"},
                                               {"linux", "Linux"},
                                               {"android", "Android"},
                                               {"ios", "iOS"}};
    return names.value(platform, platform);
}

Element networkPanel() { return view<NetworkPanel>(); }
