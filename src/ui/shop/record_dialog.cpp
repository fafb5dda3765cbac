#include "ui/shop/record_dialog.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"

Elements cancelAndSave(Action cancel, Action save) {
    return {textButton(tr("Cancel"), std::move(cancel)), filledButton(tr("Save"), std::move(save))};
}

Task<bool> askToDiscard() {
    co_return co_await confirm({.title = tr("Discard what you typed?"),
                                .message = tr("Nothing has been saved yet."),
                                .confirmLabel = tr("Discard"),
                                .destructive = true});
}
