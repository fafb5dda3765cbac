#include "ui/network/qr_view.h"
#include "ui/kit/box.h"
#include "ui/kit/drawing.h"

#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>

namespace {

struct Squares {
    QString text;
    QImage code; // one pixel for each square
    bool operator==(const Squares& other) const { return text == other.text; }
    // Each square takes whole pixels, so that its edges are sharp.
    void paint(QPainter& painter, const QRectF& in) const {
        QRectF place(QPointF(), QSizeF(code.size()) * std::floor(in.width() / code.width()));
        place.moveCenter(in.center().toPoint());
        painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
        painter.drawImage(place, code);
    }
};

QImage encoded(const QString& text) {
    ZXing::MultiFormatWriter writer(ZXing::BarcodeFormat::QRCode);
    writer.setMargin(0).setEccLevel(3); // medium
    try {
        const auto matrix = writer.encode(text.toStdWString(), 0, 0);
        QImage code(matrix.width(), matrix.height(), QImage::Format_RGB32);
        for (int y = 0; y < code.height(); ++y)
            for (int x = 0; x < code.width(); ++x)
                code.setPixel(x, y, matrix.get(x, y) ? theme::black : theme::white);
        return code;
    } catch (const std::invalid_argument&) {
        return {};
    }
}

} // namespace

Element qrView(const QString& text, int side) {
    const QImage code = encoded(text);
    if (code.isNull()) return {};
    return box(drawing(Squares{text, code}))
        .look({.fill = theme::white, .radius = 12})
        .padding(12)
        .size(side, side);
}
