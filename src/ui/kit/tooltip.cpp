#include "ui/kit/tooltip.h"
#include "ui/kit/box.h"
#include "ui/kit/layer.h"
#include "ui/kit/text.h"

namespace {
struct {
    Leave leave;
    QPointer<QWidget> at;
} shown;
} // namespace

void showTip(const QString& words, QWidget& at) {
    hideTip();
    shown.at = &at;
    shown.leave = openLayer(
        [words](Leave) {
            return box(text(words).font(12).maxWidth(320))
                .look({.fill = 0xFF2A2D31, .border = theme::line, .radius = 8})
                .padding(10, 6);
        },
        {.kind = LayerKind::tip, .anchor = &at});
}

void hideTip(const QWidget* at) {
    if (at && shown.at != at) return;
    shown.leave();
    shown = {};
}
