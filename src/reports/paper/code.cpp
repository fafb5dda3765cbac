#include "reports/paper/code.h"

#include "reports/paper/layout.h"
#include "reports/paper/text.h"

#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>
#include <algorithm>
#include <cairo.h>
#include <stdexcept>

namespace paper {
namespace {

// Draws the dark modules as one shape, so that no fine lines show between them.
class Modules : public Block {
public:
    Modules(ZXing::BitMatrix matrix, double width, double height)
        : matrix_(std::move(matrix))
        , width_(width)
        , height_(height) {}
    double width() const override { return width_; }
    double height(double) const override { return height_; }

    void draw(cairo_t* canvas, const Rect& place) const override {
        const double across = (width_ > 0 ? std::min(width_, place.width) : place.width) / matrix_.width();
        const double down = height_ / matrix_.height();
        for (int y = 0; y < matrix_.height(); ++y)
            for (int x = 0, end = 0; x < matrix_.width(); x = end + 1) {
                for (end = x; end < matrix_.width() && matrix_.get(end, y);) ++end;
                if (end > x)
                    cairo_rectangle(canvas, place.x + x * across, place.y + y * down, (end - x) * across,
                                    down);
            }
        setColor(canvas, {0});
        cairo_fill(canvas);
    }

private:
    ZXing::BitMatrix matrix_;
    double width_, height_;
};

ZXing::BitMatrix encode(ZXing::BarcodeFormat format, const QString& data, int correction) {
    ZXing::MultiFormatWriter writer(format);
    writer.setMargin(0).setEncoding(ZXing::CharacterSet::UTF8);
    if (correction >= 0) writer.setEccLevel(correction);
    return writer.encode(data.toStdWString(), 0, 0);
}

// Data that the format has no signs or no room for leaves its place empty; the document is still made.
BlockPtr modules(ZXing::BarcodeFormat format, const QString& data, double width, double height,
                 int correction = -1) {
    try {
        return make<Modules>(encode(format, data, correction), width, height);
    } catch (const std::invalid_argument&) {
        return nullptr;
    }
}

BlockPtr barcode(ZXing::BarcodeFormat format, const QString& data, const BarcodeStyle& style) {
    const BlockPtr bars = modules(format, data, style.width, style.barHeight);
    if (!bars || style.textSize <= 0) return bars;
    return column({bars, text(data, {.size = style.textSize}, {.align = Align::center, .maxLines = 1})});
}

int checkDigit(const QString& twelve) {
    int sum = 0;
    for (int i = 0; i < 12; ++i) sum += twelve[i].digitValue() * (i % 2 == 0 ? 1 : 3);
    return (10 - sum % 10) % 10;
}

// All thirteen digits, or nothing when the data is no such code.
QString ean13(const QString& data) {
    const auto isDigit = [](QChar c) { return c >= '0' && c <= '9'; };
    if ((data.size() != 12 && data.size() != 13) || !std::all_of(data.begin(), data.end(), isDigit))
        return {};
    const QString complete = data.left(12) + QString::number(checkDigit(data));
    return data.size() == 12 || complete == data ? complete : QString();
}

} // namespace

BlockPtr qrCode(const QString& data, double side, Correction correction) {
    const int level = correction == Correction::low ? 1 : 3;
    return modules(ZXing::BarcodeFormat::QRCode, data, side, side, level);
}

BlockPtr code128(const QString& data, const BarcodeStyle& style) {
    return barcode(ZXing::BarcodeFormat::Code128, data, style);
}

BlockPtr articleCode(const QString& data, const BarcodeStyle& style) {
    const QString ean = ean13(data);
    return ean.isEmpty() ? code128(data, style) : barcode(ZXing::BarcodeFormat::EAN13, ean, style);
}

} // namespace paper
