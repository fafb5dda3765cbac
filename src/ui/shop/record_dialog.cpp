#include "ui/shop/record_dialog.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"

Elements cancelAndSave(Action cancel, Action save, bool canSave) {
    return {textButton(tr("Cancel"), std::move(cancel)),
            filledButton(tr("Save"), std::move(save)).enabled(canSave)};
}

Elements withRemoval(const QString& label, Action remove, Elements buttons) {
    const Element words = text(label).weight(theme::semibold).color(theme::error);
    const auto button =
        press(row({words})).look({.radius = 22}).height(44).reach(12).onTap(std::move(remove));
    buttons.insert(buttons.begin(), {button, fill()});
    return buttons;
}

Task<bool> askToDiscard() {
    co_return co_await confirm({.title = tr("Discard what you typed?"),
                                .message = tr("Nothing has been saved yet."),
                                .confirmLabel = tr("Discard"),
                                .destructive = true});
}
