#include "ui/kit/tooltip.h"
#include "ui/kit/box.h"
#include "ui/kit/layer.h"
#include "ui/kit/text.h"

static Leave& shown() {
    static Leave tip;
    return tip;
}

void showTip(const QString& words, QWidget& at) {
    hideTip();
    shown() = openLayer(
        [words](Leave) {
            return box(text(words).font(12).maxWidth(320))
                .look({.fill = 0xFF2A2D31, .border = theme::line, .radius = 8})
                .padding(10, 6);
        },
        {.kind = LayerKind::tip, .anchor = &at});
}

void hideTip() {
    shown()();
    shown() = {};
}
