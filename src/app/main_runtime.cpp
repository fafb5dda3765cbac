#include "app/main_runtime.h"

#include "app/login_item.h"
#include "l10n/l10n.h"

#include <QCursor>
#include <QDebug>
#include <QIcon>

using namespace std::chrono_literals;

MainRuntime::MainRuntime(Doors doors)
    : doors(std::move(doors)) {
    retry.setInterval(10s); // the desktop may still be starting
    retry.callOnTimeout([this] { apply(); });
}

// A desktop's place for signs may go while the program runs.
bool MainRuntime::outlivesWindow() const { return sign && QSystemTrayIcon::isSystemTrayAvailable(); }

void MainRuntime::follow(const Wanted& now) {
    wanted = now;
    if (wanted.main || wasMain) apply();
}

void MainRuntime::apply() {
    wasMain = wanted.main;
    setLoginItem(wanted.main && wanted.startWithComputer);
    if (!wanted.main) {
        sign.reset();
        return retry.stop();
    }
    stayAwake();
    const bool shown = showSign();
    if (!shown && !std::exchange(failureTold, true)) doors.failed();
    if (shown && loginItem == wanted.startWithComputer)
        retry.stop();
    else if (!retry.isActive())
        retry.start();
}

bool MainRuntime::showSign() {
    const QString label = trn(double(wanted.devices), "Main computer · 1 device connected",
                              "Main computer · {n} devices connected");
    if (sign && sign->icon.toolTip() == label) return true;
    if (!sign) {
        if (!QSystemTrayIcon::isSystemTrayAvailable()) return false;
        sign = std::make_unique<Sign>();
        sign->icon.setIcon(QIcon(":/assets/brand/mark.png"));
        sign->icon.setContextMenu(&sign->menu);
#ifndef Q_OS_MACOS // there the menu opens by itself
        connect(&sign->icon, &QSystemTrayIcon::activated, this,
                [this](QSystemTrayIcon::ActivationReason why) {
                    if (why == QSystemTrayIcon::Trigger) sign->menu.popup(QCursor::pos());
                });
#endif
    }
    sign->menu.clear();
    sign->menu.addAction(label)->setEnabled(false);
    sign->menu.addSeparator();
    sign->menu.addAction(tr("Open Quelmo"), this, doors.open);
    sign->menu.addAction(tr("Quit"), this, doors.quit);
    sign->icon.setToolTip(label);
    sign->icon.show();
    return true;
}

void MainRuntime::setLoginItem(bool on) {
    if (loginItem == on) return;
    try {
        startWithComputer(on);
        loginItem = on;
    } catch (const std::exception& error) {
        qWarning() << "main runtime: start with the computer:" << error.what();
    }
}
