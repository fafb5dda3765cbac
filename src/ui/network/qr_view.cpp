#include "ui/network/qr_view.h"
#include "models/code_dots.h"
#include "ui/kit/box.h"
#include "ui/kit/drawing.h"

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
    const CodeDots dots = codeDots(CodeKind::qr, text);
    QImage code(dots.width, dots.height, QImage::Format_RGB32);
    for (int y = 0; y < dots.height; ++y)
        for (int x = 0; x < dots.width; ++x)
            code.setPixel(x, y, dots.isDark(x, y) ? theme::black : theme::white);
    return code;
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
