#include "ui/kit/frame_label.h"
#include "ui/kit/theme.h"

#include <QFontMetricsF>
#include <QPainter>

void paintFrameLabel(QPainter& painter, const QString& wanted, int fieldWidth) {
    // At twice the size and painted at half of it, as all texts are.
    const QFont font = theme::font(23);
    const QFontMetricsF metrics(font);
    const QString label = metrics.elidedText(wanted, Qt::ElideRight, 2 * (fieldWidth - 40));
    const QRectF patch(12, 0, metrics.horizontalAdvance(label) / 2 + 8, 2 * labelRise);
    painter.setPen(Qt::NoPen);
    painter.setBrush(theme::color(0xFF15171A));
    painter.drawRoundedRect(patch, 4, 4);
    painter.save();
    painter.scale(0.5, 0.5);
    painter.setFont(font);
    painter.setPen(theme::color(theme::secondary));
    painter.drawText(QPointF(2 * patch.x() + 8, 2 * labelRise + metrics.capHeight() / 2), label);
    painter.restore();
}
