#include "ui/frame/data_lock.h"
#include "data/folders.h"
#include "data/store.h"
#include "models/format.h"

#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/veil.h"

DataLockGuard::DataLockGuard(Element page)
    : page(std::move(page)) {
    follow(*store);
}

Element DataLockGuard::build() {
    return column(
        {when(store->readOnly(), [this] { return banner(); }), veil(store->readOnly(), page).grow()});
}

Element DataLockGuard::banner() {
    QString message;
    Element button;
    if (store->changedElsewhere()) {
        message = tr("The data was changed on another computer. Reload to carry on; what was not saved here "
                     "is kept in a "
                     "backup file.");
        button = textButton(tr("Reload"), [this] { start(reload()); });
    } else {
        const auto holder = store->lockHolder();
        const QString device = holder ? holder->device : QString();
        const Params params{{"device", device}, {"time", holder ? fmtDateTime(holder->since) : QString()}};
        message = device.isEmpty()
                      ? tr("Open on another computer since {time}. Nothing can be changed here.", params)
                      : tr("Open on {device} since {time}. Nothing can be changed here.", params);
        button = textButton(tr("Work here instead"), [] { return shopKeeper().takeOver(); });
    }
    return box(row({icon("lock_clock", 20, theme::error), text(message).font(13.5).grow(), button}))
        .look({.fill = theme::at(0.18, theme::error)})
        .padding(16, 4)
        .name("data-lock-banner");
}

Task<> DataLockGuard::reload() {
    const auto kept = co_await shown(shopKeeper().reload(backupsFolder()));
    if (kept) snack(tr("What was not saved here is kept in {file}.", {{"file", kept->section('/', -1)}}));
}
