#include "ui/kit/frame_label.h"
#include "ui/kit/theme.h"

#include <QFontMetricsF>
#include <QPainter>

int labelRise() { return std::max(8, theme::scaled(8)); }
int frameHeight() { return std::max(48, int(14 * 1.45 * theme::textScale()) + 28); }

// At twice the size and painted at half of it, as all texts are.
void paintLine(QPainter& painter, const QRectF& in, const QString& text, double size, QRgb color) {
    const QFont font = theme::font(2 * size);
    const QString shown = QFontMetricsF(font).elidedText(text, Qt::ElideRight, 2 * in.width());
    painter.save();
    painter.scale(0.5, 0.5);
    painter.setFont(font);
    painter.setPen(theme::color(color));
    painter.drawText(QRectF(2 * in.topLeft(), 2 * in.size()),
                     Qt::AlignVCenter | Qt::AlignLeft | Qt::TextSingleLine, shown);
    painter.restore();
}

void paintFrameLabel(QPainter& painter, const QString& label, int fieldWidth) {
    constexpr double size = 11.5;
    const double room = fieldWidth - 40;
    const double width = std::min(room, QFontMetricsF(theme::font(2 * size)).horizontalAdvance(label) / 2);
    painter.setPen(Qt::NoPen);
    painter.setBrush(theme::color(0xFF15171A));
    painter.drawRoundedRect(QRectF(12, 0, width + 8, 2 * labelRise()), 4, 4);
    paintLine(painter, QRectF(16, 0, width + 1, 2 * labelRise()), label, size, theme::secondary);
}
