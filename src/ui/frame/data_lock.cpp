#include "ui/frame/data_lock.h"
#include "data/folders.h"
#include "data/store.h"
#include "models/format.h"

#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/veil.h"

static Box banner(const char* symbol, const QString& message, Element button = {}) {
    return box(row({icon(symbol, 20, theme::error), text(message).font(13.5).grow(), std::move(button)}))
        .look({.fill = theme::at(0.18, theme::error)});
}

static Element unsavedBanner() {
    return banner("error_outline",
                  tr("The latest changes are not saved yet. Check that the disk is not full and the "
                     "data folder is still there."))
        .padding(16, 12)
        .name("unsaved-banner");
}

DataLockGuard::DataLockGuard(Element page)
    : page(std::move(page)) {
    follow(*store);
}

Element DataLockGuard::build() {
    const bool readOnly = store->readOnly();
    return column({when(readOnly, [this] { return lockBanner(); }),
                   when(!readOnly && store->savingFails(), unsavedBanner), veil(readOnly, page).grow()});
}

Element DataLockGuard::lockBanner() {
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
    return banner("lock_clock", message, button).padding(16, 4).name("data-lock-banner");
}

Task<> DataLockGuard::reload() {
    const auto kept = co_await shown(shopKeeper().reload(backupsFolder()));
    if (kept) snack(tr("What was not saved here is kept in {file}.", {{"file", kept->section('/', -1)}}));
}
