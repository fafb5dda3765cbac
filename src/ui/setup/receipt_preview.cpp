#include "ui/setup/receipt_preview.h"
#include "l10n/l10n.h"
#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

Element receiptPreview(ReceiptPreview shown) {
    constexpr QRgb ink = 0xFF1A1C1F, grey = 0xFF666E76;
    Elements all{text(tr("PREVIEW")).font(10, theme::semibold, 1.2).color(grey), space(6),
                 text(shown.name.isEmpty() ? tr("Your business name") : shown.name)
                     .font(20, theme::bold, -0.3)
                     .lineHeight(1.25)
                     .color(ink)};
    // An empty text equals QString() and goes too, while a line of blanks stays. The parameter is
    // a copy, so the caller's list is untouched.
    shown.lines.removeAll(QString());
    for (const QString& line : shown.lines) all.push_back(text(line).font(13).color(ink));
    all.insert(all.end(), {space(12), box({}).look({.fill = 0xFFDFE2E6}).height(1), space(10),
                           text(tr("Repair receipt")).weight(theme::semibold).color(ink)});
    return box(column(std::move(all)))
        .look({.fill = theme::white, .radius = 12})
        .padding(20, 18)
        .name("receipt-preview");
}
