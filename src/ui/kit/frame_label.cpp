#include "ui/kit/frame_label.h"
#include "ui/kit/drawn_text.h"
#include "ui/kit/text.h"

#include <QFontMetricsF>
#include <QPainter>

int labelRise() { return std::max(8, theme::scaled(8)); }
int frameHeight() { return std::max(48, int(14 * 1.45 * theme::textScale()) + 28); }

void paintLine(QPainter& painter, const QRectF& in, const QString& text, double size, QRgb color) {
    const QFont font = drawnFont();
    const double share = drawnShare(size);
    const QString shown = QFontMetricsF(font).elidedText(text, Qt::ElideRight, in.width() / share);
    painter.save();
    painter.scale(share, share);
    painter.setFont(font);
    painter.setPen(theme::color(color));
    painter.drawText(QRectF(in.topLeft() / share, in.size() / share),
                     Qt::AlignVCenter | Qt::AlignLeft | Qt::TextSingleLine, shown);
    painter.restore();
}

void paintFrameLabel(QPainter& painter, const QString& label, int fieldWidth) {
    constexpr double size = 11.5;
    const double room = fieldWidth - 40;
    const double width = std::min<double>(room, widthOf(label, size));
    painter.setPen(Qt::NoPen);
    painter.setBrush(theme::color(0xFF15171A));
    painter.drawRoundedRect(QRectF(12, 0, width + 8, 2 * labelRise()), 4, 4);
    paintLine(painter, QRectF(16, 0, width + 1, 2 * labelRise()), label, size, theme::secondary);
}
