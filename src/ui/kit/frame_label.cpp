#include "ui/kit/frame_label.h"
#include "ui/kit/theme.h"

#include <QFontMetrics>
#include <QPainter>

void paintFrameLabel(QPainter& painter, const QString& wanted, int fieldWidth) {
    painter.setFont(theme::font(11.5));
    const QFontMetrics metrics(painter.font());
    const QString label = metrics.elidedText(wanted, Qt::ElideRight, fieldWidth - 40);
    const QRectF patch(12, 0, metrics.horizontalAdvance(label) + 8, 2 * labelRise);
    painter.setPen(Qt::NoPen);
    painter.setBrush(theme::color(0xFF15171A));
    painter.drawRoundedRect(patch, 4, 4);
    painter.setPen(theme::color(theme::secondary));
    painter.drawText(QPointF(patch.x() + 4, labelRise + metrics.capHeight() / 2.0), label);
}
