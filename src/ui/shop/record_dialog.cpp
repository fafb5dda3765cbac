#include "ui/shop/record_dialog.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"

RecordDialog::RecordDialog(LeaveWith<QString> leave)
    : leave(std::move(leave)) {
    this->leave.ask([this] { return mayLeave(); });
}

Field RecordDialog::input(const QString& label, const EditedText& text) {
    return field(label, text.now)
        .onChange([this, &text](const QString&) { typed = typed || text.isEdited(); })
        .onSubmit([this] { start(save()); });
}

Elements RecordDialog::buttons() {
    return {textButton(tr("Cancel"), [this] { leave(); }),
            filledButton(tr("Save"), [this] { start(save()); })};
}

Task<bool> RecordDialog::mayLeave() {
    if (!typed) co_return true;
    co_return co_await confirm({.title = tr("Discard what you typed?"),
                                .message = tr("Nothing has been saved yet."),
                                .confirmLabel = tr("Discard"),
                                .destructive = true});
}
