#include "ui/frame/lost_data.h"
#include "data/folders.h"
#include "data/lost_file.h"
#include "data/store.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/shared/picking.h"

namespace {
enum class Way { restore, afresh };

Task<std::optional<Way>> askWhichWay() {
    const bool missing = dataFileWasMissing(*store);
    // A later start finds the same loss without its error.
    const QString reason = missing ? QString() : store->lastError();
    const auto content = [missing, reason](LeaveWith<Way> leave) {
        return dialogPanel({
            .title =
                missing ? tr("The shop's data file is missing") : tr("The shop's data could not be read"),
            .body = column({when(!reason.isEmpty(), [&] { return text(reason); }),
                            text(missing ? tr("Restore your latest backup to carry on where it was made.")
                                         : tr("Restore your latest backup to carry on where it was made. The "
                                              "unreadable file is kept."))
                                .color(theme::secondary)})
                        .gap(16),
            .actions = {textButton(tr("Start afresh"), [leave] { leave(Way::afresh); }),
                        filledButton(tr("Restore a backup…"), [leave] { leave(Way::restore); })},
        });
    };
    co_return co_await ask<Way>(content, {.escapeLeaves = false});
}

Task<> restoreBackup() {
    QString problem;
    try {
        const QStringList picked = co_await askForFiles({backupFiles(), backupsFolder()});
        if (picked.isEmpty()) co_return;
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
                              .message = dataFileWasMissing(*store)
                                             ? tr("The shop begins empty.")
                                             : tr("The shop begins empty. The unreadable file is kept."),
                              .confirmLabel = tr("Start afresh"),
                              .destructive = true}))
            shopKeeper().startAfresh();
    }
}
