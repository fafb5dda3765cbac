#include "ui/frame/lost_data.h"
#include "data/folders.h"
#include "data/store.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/shared/picking.h"

#include <QDir>

namespace {
enum class Way { restore, afresh };

// A file that is missing can't have been kept.
bool unreadableFileIsKept() {
    return !QDir(store->folder()).entryList({"quelmo_data.json.unreadable-*"}, QDir::Files).isEmpty();
}

Task<std::optional<Way>> askWhichWay() {
    const auto content = [](LeaveWith<Way> leave) {
        return dialogPanel({
            .title = tr("The shop's data could not be read"),
            .body = column({when(!store->lastError().isEmpty(), [] { return text(store->lastError()); }),
                            when(unreadableFileIsKept(),
                                 [] {
                                     return text(tr("Restore your latest backup to carry on where it was "
                                                    "made. The unreadable file is kept."))
                                         .color(theme::secondary);
                                 })})
                        .gap(16),
            .actions = {textButton(tr("Start afresh"), [leave] { leave(Way::afresh); }),
                        filledButton(tr("Restore a backup…"), [leave] { leave(Way::restore); })},
        });
    };
    co_return co_await ask<Way>(content, {.escapeLeaves = false});
}

Task<> restoreBackup() {
    const QStringList picked = co_await askForFiles({backupFiles(), backupsFolder()});
    if (picked.isEmpty()) co_return;
    QString problem;
    try {
        co_await shopKeeper().importBackup(picked[0]);
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    if (!problem.isEmpty()) snack(problem);
}
} // namespace

Task<> decideAboutLostData() {
    while (store && store->dataWasLost()) {
        const auto way = co_await askWhichWay();
        if (way == Way::restore) co_await restoreBackup();
        if (way == Way::afresh &&
            co_await confirm({.title = tr("Start afresh?"),
                              .message = unreadableFileIsKept()
                                             ? tr("The shop begins empty. The unreadable file is kept.")
                                             : QString(),
                              .confirmLabel = tr("Start afresh"),
                              .destructive = true}))
            shopKeeper().startAfresh();
    }
}
