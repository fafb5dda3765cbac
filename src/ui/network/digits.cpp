#include "ui/network/digits.h"
#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

Element digitsToCompare(const QString& words, const QString& digits) {
    return box(column({text(words).font(16, theme::semibold).align(Qt::AlignHCenter),
                       text(digits).font(54, theme::bold, 10).lineHeight(1.2).align(Qt::AlignHCenter)}))
        .look({.fill = theme::field, .border = theme::line, .radius = 18})
        .padding(16, 14);
}
